#include "records/requests/Sea.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

// The order changes with the truck's return, never for the asking.
Refusal Recreate(Call&, const Requests::LighthouseRecreate&) { return {}; }

constexpr Handler kHandlers[] = {
    Does<Requests::LighthouseAxelerate>, Does<Requests::LighthouseComplete>, Does<Requests::LighthouseFill>,
    Does<Requests::LighthouseStart>,     On<Recreate, Access::Reads>,
};

}  // namespace

std::span<const Handler> LighthouseHandlers() { return kHandlers; }

}  // namespace Server
