#include "records/requests/Sea.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::ExpeditionAxelerate>, Does<Requests::ExpeditionComeback>,
    Does<Requests::ExpeditionComplete>,  Does<Requests::ExpeditionFill>,
    Does<Requests::ExpeditionStart>,     On<Perform<Requests::ExpeditionAdmin>, Access::Developers>,
};

}  // namespace

std::span<const Handler> ExpeditionHandlers() { return kHandlers; }

}  // namespace Server
