#include "game/shop/ShopItem.h"

#include <algorithm>

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/DataStoreManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/map/BehaviourTable.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/map/GoToRules.h"
#include "game/shop/ShopRules.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Kinds.h"
#include "rules/Placing.h"

// Scales the picture to fill its place on the card, but enlarges small pictures only a little, as they would blur.
void ShopItem::ShowInMiddle(Image& icon, Sprite sprite) {
    icon.SetSprite(sprite);
    constexpr float kLargest = 1.35f;
    constexpr Vec2 kMiddle{0.5f, 0.5f};
    const Vec2 room = icon.Rect().Parent()->Size(), size = sprite.Size();
    const float scale = std::min({room.x / std::max(1.0f, size.x), room.y / std::max(1.0f, size.y), kLargest});
    icon.Rect().Set(kMiddle, kMiddle, kMiddle, {}, size * scale);
}

void ShopItem::InitOnCreate() {
    BaseElement::InitOnCreate();
    AnimateIconWithTooltipSetActive(false);
    Host().Need<Button>("BuyButton").OnClick.Listen(*this, [this] { ButtonBuyItem_Click(); });
    Host().Need<Button>("ButtonSearch").OnClick.Listen(*this, [this] { ButtonGoToBuilding_Click(); });
}

bool ShopItem::Init(const Net::Static::BuildData& kind) {
    _data = &kind;
    _static = Session::Config();
    _isNew = false;
    const bool buyable = Redraw();
    auto* seen = DataStoreManager::Instance().Data();
    if (_isNew && seen) seen->NewItemViewed.push_back(kind.Id);
    return buyable;
}

// ---- looks ----------------------------------------------------------------------------------------------

void ShopItem::SetLocked(bool locked) {
    for (const char* part : {"Background", "Icon", "Header"}) Host().Need<UIEffect>(part).Factor = locked ? 1 : 0;
    Host().Need("LockObject").SetActive(locked);
    _locked = locked;
}

void ShopItem::Show(Deal deal, std::string_view count, std::string_view info) {
    Host().Need("BuyButton").SetActive(deal != Deal::None);
    Host().Need("MainPriceContent").SetActive(deal == Deal::Price);
    Host().Need("StorableContent").SetActive(deal == Deal::Stored);
    Host().Need("SeasonContent").SetActive(deal == Deal::Season);
    Host().Need("Footer").SetActive(!info.empty());
    Host().Need<Label>("Info").SetText(info);
    TextCount->SetText(count);
}

void ShopItem::ShowSitePrices(const Consums& prices) {
    Object& row = Host().Need("SitePrices");
    while (row.Children().size() < prices.size()) Templates::Make("ShopNeed", &row);
    for (std::size_t i = 0; i < row.Children().size(); ++i) {
        row.Children()[i]->SetActive(i < prices.size());
        if (i >= prices.size()) continue;
        UIUtils::ShowConsum(*row.Children()[i], prices[i]);
        row.Children()[i]->GetInChildren<Label>()->SetColors(ProjectUtils::CheckIsCanBuy(prices[i]) ? "amount" : "amountBad");
    }
}

void ShopItem::ShowPriceColor() {
    if (!_data || _currency.empty()) return;
    const bool enough = ProjectUtils::IsEnough(_currency, _price);
    Host().Need<Label>("TextPrice").SetColors(enough ? "priceOk" : "priceBad");
}

bool ShopItem::Redraw() {
    if (!_data) return false;
    const std::string name = LocalizeManager::Get("builds." + _data->Id);
    const auto caption = [this](const std::string& text) { Host().Need<Label>("Caption").SetText(text); };
    ShowInMiddle(*Icon, Objects::Factory::Instance().GetShopIcon(_data->Id));
    _currency.clear();
    SetLocked(false);
    ShowSitePrices({});
    const std::int64_t owned = ShopRules::Owned(_data->Id);
    Host().Need("ButtonSearch").SetActive(owned > 0);
    NewFlagUpdate();

    if (IsUpcoming(*_data)) {
        Host().Need("ButtonSearch").SetActive(false);
        caption(LocalizeManager::Get("builds.blocked", {{"name", name}}));
        Show(Deal::None, {}, LocalizeManager::Get("content.upcoming"));
        return false;
    }
    if (const std::int64_t stored = ProjectUtils::GetTotalConsumAmount(_data->Id); stored > 0 && Kinds::Of(*_data).CanBeStored) {
        caption(name);
        Host().Need<Label>("StorableText").SetText(LocalizeManager::Get("shop.stored") + " " + std::to_string(stored));
        Show(Deal::Stored);
        return false;
    }
    if (!_data->SeasonId.empty() && !_data->Salable) {
        caption(name);
        Show(Deal::Season);
        return false;
    }
    const auto* price = ProjectUtils::GetNewBuildingPrice(*_data);
    const bool more = price;
    if (!price) price = ProjectUtils::GetLastBuildingPrice(*_data);
    const std::int64_t most = ProjectUtils::GetBuildingLimitMax(*_data);
    const std::int64_t last = _data->Prices.empty() ? 0 : _data->Prices.back().Limit;
    if (more && (most < 1 || owned < most)) {
        caption(name);
        const bool counts = most >= 1 && MyFarm().player.Level >= price->Level;
        _currency = price->Price.Type, _price = price->Price.Amount;
        Host().Need<Image>("CurrencyIco").SetSprite(ProjectUtils::GetProductIconById(_currency));
        Host().Need<Label>("TextPrice").SetText(StringUtils::PrettyBigNumber(_price));
        ShowPriceColor();
        if (price->Duration > 0) ShowSitePrices(BuildingUtils::GetSitePrices(_data->Id));
        Show(Deal::Price, counts ? std::to_string(owned) + "/" + std::to_string(most) : "");
        return true;
    }
    if (price || (last >= 1 && owned >= last)) {
        caption(name);
        const auto withered = std::ssize(ShopRules::Withered(_data->Id));
        const bool clears = withered > 0 && owned - withered < most;  // removing the withered ones makes room for another
        const auto next =
            std::ranges::find_if(_data->Prices, [&](const auto& row) { return row.Limit < 0 || row.Limit > owned; });
        Show(Deal::None, {},
             clears                        ? LocalizeManager::Get("shop.withered")
             : next == _data->Prices.end() ? LocalizeManager::Get("shop.limit")
                                           : LocalizeManager::Get("shop.moreAtLevel", {{"level", std::to_string(next->Level)}}));
        return false;
    }
    caption(LocalizeManager::Get("builds.blocked", {{"name", name}}));
    SetLocked(true);
    Show(Deal::None, {}, LocalizeManager::Get("shop.needLevel", {{"level", std::to_string(Buildings::NeededLevel(*_data))}}));
    return false;
}

void ShopItem::NewFlagUpdate() {
    const auto* price = ProjectUtils::GetNewBuildingPrice(*_data);
    const bool reached = price && !IsUpcoming(*_data) && MyFarm().player.Level >= price->Level;
    const auto* seen = DataStoreManager::Instance().Data();
    const bool decoration = ShopRules::IsDecoration(*_data);
    _isNew = decoration && reached && seen && !Contains(seen->NewItemViewed, _data->Id);
    Host().Need("NewFlag").SetActive(decoration ? _isNew : reached && ShopRules::Owned(_data->Id) < price->Limit);
}

// ---- taps ----------------------------------------------------------------------------------------------------

void ShopItem::OnShortTap() {
    if (_locked || !_data) return;
    if (auto* panel = PanelSystem::Get<PanelProductDescription>()) panel->OpenWithDescription(*Host().Rect, *_data);
    _isShowTooltip = true;
}

void ShopItem::ButtonBuyItem_Click() {
    if (!_data || IsUpcoming(*_data)) return;
    if (std::exchange(_isShowTooltip, false) && ByTouch()) return;
    const Ref<Game> game = Game::Here();
    if (!_data->SeasonId.empty() && !_data->Salable && !ProjectUtils::IsEnough(_data->Id, 1)) {
        GoTo::SeasonReward(_data->Id);
    } else if (game && game->Mover) {
        Placing::Offer offer;
        if (const Refusal refusal = Placing::MayBuy(MyFarm(), *_data, offer))
            // For example, the building is in storage, but the player's level is too low.
            Show(Deal::None, {}, LocalizeManager::Get("errors." + std::to_string(refusal.Code)));
        else
            game->Mover->TryBuyBuilding(*_data);
    }
}
void ShopItem::ButtonGoToBuilding_Click() {
    if (!_data) return;
    const auto withered = ShopRules::Withered(_data->Id);
    const Building* building = withered.empty() ? nullptr : BuildingUtils::GetBuildingById(withered.front()->Id);
    if (!building || !building->Behavior) return void(ProjectUtils::CanGoToBuildingWithBuildingId(_data->Id));
    building->Behavior->Activate();  // opens the tool that removes it
    building->Behavior->CenterCamOnMe();
}

template Component& AddNamed<ShopItem>(Object&);
