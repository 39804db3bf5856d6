#include "records/requests/Progress.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::SeasonUpdateSeasons>, Does<Requests::SeasonGetReward>,         Does<Requests::SeasonGetRewards>,
    Does<Requests::SeasonSkipTask>,      Does<Requests::SeasonBuySeasonByTicket>,
};

}  // namespace

std::span<const Handler> SeasonHandlers() { return kHandlers; }

}  // namespace Server
