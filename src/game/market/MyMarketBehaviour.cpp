#include "game/market/MyMarketBehaviour.h"

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ServerEvents.h"
#include "game/market/DialogMyMarket.h"
#include "game/ui/DialogSystem.h"
#include "records/Player.h"
#include "records/Social.h"
#include "rules/Trades.h"

void MyMarketBehaviour::Start() {
    EventManager::AddListener<SE_MarketBuy, &MyMarketBehaviour::OnMarketBuy>(this);
    _sign.emplace(Building, "icons/coins", Alive(this, [this] { Activate(); }));
    CheckIfSellAny();
}

void MyMarketBehaviour::CheckIfSellAny() {
    const Farm farm = FarmOnScreen();
    const auto isSold = [now = farm.now](const auto& slot) { return TradeUtils::IsSold(TradeUtils::GetState(*slot, now)); };
    const bool any = std::ranges::any_of(farm.player.Market, isSold) || std::ranges::any_of(farm.player.FriendsMarket, isSold);
    if (_sign) _sign->Show(any, false);
}

void MyMarketBehaviour::OnMarketBuy() {
    CheckIfSellAny();
    if (DialogSystem::Has<DialogMyMarket>()) DialogSystem::Get<DialogMyMarket>()->RedrawMarkets();
}

void MyMarketBehaviour::Activate() {
    Deselect();
    if (auto* dialog = DialogSystem::Get<DialogMyMarket>()) dialog->Activate(FarmOnScreen().player.ShortUid);
}
