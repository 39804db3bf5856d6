#include "records/Social.h"
#include "records/requests/Social.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

constexpr Handler kHandlers[] = {
    Does<Requests::BotStoreBuyNyConsum>,
    Does<Requests::BotStoreRubyRefreshBotStore>,
    Does<Requests::BotStoreTimerRefreshBotStore>,
};

}  // namespace

std::span<const Handler> BotStoreHandlers() { return kHandlers; }

}  // namespace Server
