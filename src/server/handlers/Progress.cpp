#include "records/requests/Progress.h"

#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::AchievsComplete>,
    Does<Requests::ChainTasksGetReward>,
};

}  // namespace

std::span<const Handler> ProgressHandlers() { return kHandlers; }

}  // namespace Server
