#include "game/net/ServerEventManager.h"

#include <algorithm>

#include "base/Json.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Session.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/ServerEvents.h"
#include "records/Bounds.h"
#include "records/FarmReplies.h"
#include "records/Player.h"
#include "records/Replies.h"
#include "records/Social.h"
#include "rules/Greenhouse.h"
#include "rules/Trades.h"

namespace {

// Reads the event's data into a new record. Invalid data only causes a warning.
template <class Record, class Raise>
void Read(const E_ServerEvent& event, Raise raise) {
    auto record = std::make_shared<Record>();
    if (const std::string data = event.Data.Bare(); data.starts_with('{') && FromJson(data, *record)) {
        Bounds::Keep(*record, event.Type);
        raise(record);
    } else {
        DebugX::LogWarning("ServerEvent data for '" + event.Type + "' is not valid!!!");
    }
}

// For events whose data is just a player's number.
template <class Raise>
void ReadPlayer(const E_ServerEvent& event, Raise raise) {
    if (std::int64_t seq = 0; FromJson(event.Data.Bare(), seq))
        raise(seq);
    else
        DebugX::LogWarning("ServerEvent data for '" + event.Type + "' is not valid!!!");
}

struct Handler {
    std::string_view type;
    void (*handle)(const E_ServerEvent& event);
};
constexpr Handler kHandlers[] = {
    {"incomingFriendRequest", [](auto&) { EventManager::TriggerEvent(SE_IncomingFriendRequest{}); }},
    {"friendAdded",
     [](auto& event) { ReadPlayer(event, [](std::int64_t seq) { EventManager::TriggerEvent(SE_FriendAdded{seq}); }); }},
    {"friendRemoved",
     [](auto& event) { ReadPlayer(event, [](std::int64_t seq) { EventManager::TriggerEvent(SE_FriendRemoved{seq}); }); }},
    {"incomingChatMessages",
     [](auto& event) {
         Read<Net::ChatMessage::ChatMessage>(event,
                                             [](auto& message) { EventManager::TriggerEvent(SE_IncomingChatMessages{message}); });
     }},
    {"chatRequestDone",
     [](auto& event) {
         Read<Net::ChatMessage::ChatMessage>(event,
                                             [](auto& message) { EventManager::TriggerEvent(SE_ChatRequestDone{message}); });
     }},
    {"serverRestart",
     [](auto& event) {
         Read<Requests::ServerRestartData>(event, [](auto& restart) {
             const std::int32_t duration = std::max(0, restart->TimeUntilRestart - 5);
             Global::Instance()->ServerRestartsAt = GameClock::Now() + duration;
             EventManager::TriggerEvent(SE_ServerRestart{EClientRestartReason::ServerRestart, duration});
         });
     }},
    {"marketBuy",
     [](auto& event) {
         Read<Net::AuthResponse::Market>(event, [](auto& market) {
             TradeUtils::NoteSale(MyFarm().player, *market);
             EventManager::TriggerEvent(SE_MarketBuy{market});
         });
     }},
    {"vegetablesFriendHelp",
     [](auto& event) {
         Read<Net::AuthResponse::ReciveDataVegetableFriendHelp>(event, [](auto& help) {
             const auto greenhouse = GreenhouseUtils::Find(MyFarm().player, help->Bid);
             if (greenhouse && GreenhouseUtils::NoteHelp(*greenhouse, help->WeightInc, help->Log))
                 EventManager::TriggerEvent(SE_VegetableFriendHelp{help});
         });
     }},
};

}  // namespace

void ServerEventManager::Init() { EventManager::AddListener<&ServerEventManager::OnServerEvent>(this); }

// These events concern the player's own record, even while a friend's farm is on the screen.
void ServerEventManager::OnServerEvent(const E_ServerEvent& event) {
    if (!Session::Mine()) return;
    for (const Handler& handler : kHandlers)
        if (handler.type == event.Type) handler.handle(event);
}
