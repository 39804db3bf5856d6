#include "game/shop/MultiStoreManager.h"

#include "base/Lookup.h"
#include "engine/App.h"
#include "engine/World.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TaskUtils.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/BuildingMover.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/Resources.h"
#include "game/shop/PhoneStore.h"
#include "game/ui/UiInfoText.h"
#include "platform/AppStoreClient.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/LuckyCoin.h"
#include "rules/Purchases.h"

void TellOfPurchase(std::string_view key) {
    const GameUI* screen = GameUI::Here();
    if (screen && screen->UiInfoText)
        screen->UiInfoText->Init({float(App::Width()) / 2, float(App::Height()) / 2}, LocalizeManager::Get(key), 90, 5);
}

std::string_view MultiStoreManager::WhyClosed() { return AppStoreClient::IsThere() ? "store.silent" : "store.none"; }

void MultiStoreManager::SellBy(std::unique_ptr<BaseStore> store) {
    _storeCore = std::move(store);
    _inited = false;
    _storeCore->OnPuchaseFailed = [this](const std::string& id) { PurchaseFailed(id); };
    _storeCore->OnPuchaseComplete = [this](const std::string& id, bool withCoin) { PuchaseComplete(id, withCoin); };
    _storeCore->OnInited = [this](bool inited) {
        _inited = inited;
        DebugX::Log(inited ? "IAP Initialize: True" : "IAP Initialize: False");
        EventManager::TriggerEvent(E_IAPInitialized{inited});
    };
}

void MultiStoreManager::Init() {
    if (!_storeCore) SellBy(std::make_unique<PhoneStore>());
    BlockedContent.clear();  // purchases of an earlier login
    _storeCore->Init("");
}

std::string MultiStoreManager::GetPrice(const std::string& productId) const {
    return _inited ? _storeCore->GetPrice(productId) : "";
}
const BaseStore::MultiPrice* MultiStoreManager::GetSeparatePrice(const std::string& productId) const {
    return _inited ? _storeCore->GetSeparatePrice(productId) : nullptr;
}

void MultiStoreManager::TryBuy(const std::string& productId, Vec3 rewardPosition) {
    if (!_inited) return;
    if (Contains(BlockedContent, productId)) return DebugX::Log("BlockedContent contain: '" + productId + "'... returned.");
    _rewardPosition = rewardPosition;
    if (!_storeCore->TryBuy(productId)) return;
    BlockedContent.push_back(productId);
    EventManager::TriggerEvent(E_IAPPurchaseBlock{productId});
}

namespace {

void Report(const std::string& productId, const Consums& goods, const Net::AuthResponse::LuckyCoin* coin) {
    if (productId.starts_with("piggybank")) return ReportGained(ActionGroup::pig_bank, ActionName::pig_bank, goods);
    ActionName name = productId.find("coins") == productId.npos ? ActionName::diamond_store : ActionName::coin_store;
    if (coin) name = ActionName::coin_of_luck;
    if (const auto* sale = AnalyticsManager::SaleInStore(productId)) {
        name = ActionName::sale_store;
        AnalyticsManager::Events_Sales(sale, AnalyticSaleStatus::bought);
    }
    ReportGained(ActionGroup::in__app, name, goods, {.Name = productId, .LuckyCoin = coin});
    if (name != ActionName::sale_store) ReportGained(ActionGroup::bank, ActionName::reward, goods);
}

}  // namespace

// Gives the player what the server has given by the same rule, Purchases::Deliver.
void MultiStoreManager::PuchaseComplete(const std::string& productId, bool withCoin) {
    using namespace LuckyCoinUtils;
    OwnFarm farm = MyFarm();
    const bool hasPaid = farm.player.Paying;
    const auto coin = CoinOf(farm);
    const LuckyCoinState before = StateOf(farm);
    const Outcome outcome = Purchases::Deliver(farm, productId, withCoin);
    if (!Contains(BlockedContent, productId)) {  // paid in an earlier run of the game
        _rewardPosition = {float(App::Width()) / 2, float(App::Height()) / 2, 0};
        TellOfPurchase("store.arrived");
    }
    AnimateReward(outcome.Gained, _rewardPosition, true);
    TaskUtils::Place = {_rewardPosition, true};
    Actions::Count(farm, {}, outcome);
    Report(productId, outcome.Gained, withCoin ? &coin : nullptr);

    if (const LuckyCoinState now = StateOf(farm); now != before) EventManager::TriggerEvent(E_LuckyCoinChangeState{now, before});
    if (productId.starts_with("pack")) EventManager::TriggerEvent(E_BankUpdate{});
    if (productId.starts_with("season")) EventManager::TriggerEvent(E_SeasonPassBuy{productId});
    if (productId.starts_with("sale")) {
        if (const Ref<Game> game = Game::Here(); game && game->Mover) game->Mover->AddBuildingToBuildList(outcome.Gained);
        EventManager::TriggerEvent(E_SalesUpdate{});
    }
    if (!hasPaid) EventManager::TriggerEvent(E_PlayerSetPaying{});
    DataStoreManager::Remember([](auto& data) { data.Payable = true; });
    End(productId, true);
}

void MultiStoreManager::PurchaseFailed(const std::string& productId) {
    DebugX::Log("<b>Failed purchase: Id = (" + productId + ")</b>");
    End(productId, false);
}

void MultiStoreManager::End(const std::string& productId, bool isComplete) {
    std::erase(BlockedContent, productId);
    if (isComplete)
        EventManager::TriggerEvent(E_IAPPurchaseComplete{productId});
    else
        EventManager::TriggerEvent(E_IAPPurchaseFailed{productId});
    if (Scenes::ActiveName() == "Main") EventManager::TriggerEvent(E_IAPPurchaseUnblock{productId, isComplete});
}
