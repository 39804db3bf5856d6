#include <algorithm>

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/draw/TextLayout.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/FriendUtils.h"
#include "game/map/BehaviourTable.h"
#include "game/map/BuildingBehaviour.h"
#include "game/seasons/Seasons.h"
#include "game/shop/InfoShortcut.h"
#include "game/shop/ShopItem.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/Scrollers.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/PlayerIds.h"
#include "rules/Seasons.h"

namespace {

using Net::Static::BuildData;

std::string NameOf(const BuildData& kind) { return LocalizeManager::Get("builds." + kind.Id); }
std::string FriendName() {
    const auto& owner = FarmOnScreen().player;
    return EscapeTags(ProjectUtils::GetUserName(owner.ShortUid, owner.Name));
}

}  // namespace

// Asks the player to confirm a gift and its price. The back key means no.
class DialogShopFriendConfirm final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonOk", [this] { Answer(true); });
        OnClick("ButtonCancel", [this] { Answer(false); });
    }
    void Activate(const BuildData& kind, const Consum& price, Callback<bool> result) {
        _callbackResult = std::move(result);
        SetText("Text", [&kind] {
            return LocalizeManager::Get("friends.buyBuild.confirm", {{"friend", FriendName()}, {"building", NameOf(kind)}});
        });
        Need<Image>("Icon").SetSprite(Objects::Factory::Instance().GetShopIcon(kind.Id));
        UIUtils::ShowPrice(Need("ButtonOk"), price);
        Open();
    }
    bool CanBackClose() override {
        Answer(false);
        return false;
    }

 private:
    void Answer(bool yes) {
        if (IsProcessing()) return;
        const auto result = std::exchange(_callbackResult, {});
        Close();
        result(yes);
    }
    Callback<bool> _callbackResult;
};

// The card of one gift. Its price and limit depend on the friend's farm, and the player pays.
class ShopItemFriend final : public BaseElement {
 public:
    void Init(const BuildData& kind) {
        _data = &kind;
        _static = Session::Config();
        Host().Name = kind.Id;  // so that it can be found by name
        ItemUpdate();
    }
    void ItemUpdate();
    const BuildData* InitedBuild() const { return _data; }

    void OnShortTap() override {
        if (_locked || !_data) return;
        if (auto* panel = PanelSystem::Get<PanelProductDescription>()) panel->OpenWithDescription(*Host().Rect, *_data);
        _isShowTooltip = true;
    }

 private:
    enum class Deal { None, Price, Discount, Season };
    void InitOnCreate() override {
        BaseElement::InitOnCreate();
        AnimateIconWithTooltipSetActive(false);
        Host().Need<Button>("BuyButton").OnClick.Listen(*this, [this] { ButtonBuyItemClick(); });
    }
    void Show(Deal deal, std::string_view count, std::string_view info);
    void ButtonBuyItemClick();
    bool IsSeasonGift() const { return !_data->SeasonId.empty() && !_data->Salable; }

    const BuildData* _data = nullptr;
    std::shared_ptr<const Net::Static::Static> _static;  // keeps _data alive
    bool _isShowTooltip = false, _locked = false;
};

void ShopItemFriend::Show(Deal deal, std::string_view count, std::string_view info) {
    Host().Need("BuyButton").SetActive(deal != Deal::None);
    Host().Need("MainPriceBase").SetActive(deal == Deal::Price);
    Host().Need("MainPriceDiscount").SetActive(deal == Deal::Discount);
    Host().Need("SeasonContent").SetActive(deal == Deal::Season);
    Host().Need("Footer").SetActive(!info.empty());
    Host().Need<Label>("Info").SetText(info);
    TextCount->SetText(count);
    Host().Need("LockObject").SetActive(_locked);
    Host().SetActive(true);
}

void ShopItemFriend::ItemUpdate() {
    if (!_data) return;
    const Farm theirs = FarmOnScreen();
    ShopItem::ShowInMiddle(*Icon, Objects::Factory::Instance().GetShopIcon(_data->Id));
    const auto caption = [this](const std::string& text) { Host().Need<Label>("Caption").SetText(text); };
    _locked = false;
    if (IsUpcoming(*_data)) return Host().SetActive(false);
    if (IsSeasonGift()) {  // only for friends who can still get the season pass
        if (!SeasonUtils::IsPassOnOfferFor(theirs)) return Host().SetActive(false);
        caption(NameOf(*_data));
        return Show(Deal::Season, {}, {});
    }
    const auto* row = FriendUtils::GetGiftRow(theirs, *_data);
    const bool isBeforeSeasons =
        FriendUtils::MayGiveBuilding(theirs, *_data).Code == ErrorConsts::Builds::BUILDING_NOT_SALABLE_OUTSIDE_SEASON;
    if (!row || isBeforeSeasons) {
        _locked = true;
        caption(LocalizeManager::Get("builds.blocked", {{"name", NameOf(*_data)}}));
        const std::int64_t level =
            isBeforeSeasons ? ProjectUtils::GetConstLong("seasonMinLevel") : Buildings::NeededLevel(*_data);
        return Show(Deal::None, {}, LocalizeManager::Get("shop.needLevel", {{"level", std::to_string(level)}}));
    }
    const std::int64_t count = Buildings::Count(theirs.player, _data->Id),
                       limit = ProjectUtils::GetBuildingLimitMax(theirs, *_data);
    if (limit >= 1 && count >= limit) {
        caption(NameOf(*_data));
        return Show(Deal::None, {}, LocalizeManager::Get("shop.limit"));
    }
    caption(NameOf(*_data));
    const Consum& price = FriendUtils::GetGiftPrice(*row);
    const bool discount = &price == &row->Gift && price.Type == row->Price.Type;
    Object& place = Host().Need(discount ? "MainPriceDiscount" : "MainPriceBase");
    place.Need<Image>("CurrencyIco").SetSprite(ProjectUtils::GetProductIconById(price.Type));
    place.Need<Label>("TextPrice").SetText(StringUtils::PrettyBigNumber(price.Amount));
    place.Need<Label>("TextPrice").SetColors(ProjectUtils::IsEnough(price.Type, price.Amount) ? "priceOk" : "priceBad");
    if (discount) place.Need<Label>("TextOldPrice").SetText(StringUtils::PrettyBigNumber(row->Price.Amount));
    Show(discount ? Deal::Discount : Deal::Price, limit >= 1 ? std::to_string(count) + "/" + std::to_string(limit) : "", {});
}

void ShopItemFriend::ButtonBuyItemClick() {
    if (!_data || IsUpcoming(*_data)) return;
    if (std::exchange(_isShowTooltip, false) && ByTouch()) return;
    if (IsSeasonGift()) return GoTo::SeasonReward(_data->Id);
    const Farm theirs = FarmOnScreen();
    if (FriendUtils::MayGiveBuilding(theirs, *_data)) return;
    const Consum price = FriendUtils::GetGiftPrice(*FriendUtils::GetGiftRow(theirs, *_data));
    if (!ProjectUtils::IsEnough(price.Type, price.Amount)) {
        if (auto* dialog = DialogSystem::Get<DialogInfo>()) dialog->Activate("errors.50", "confirm.ok");
        return;
    }
    const auto tell = Alive(this, [this, kind = _data, held = _static] {
        auto* dialog = Host().Active() ? DialogSystem::Get<DialogInfo>() : nullptr;
        const std::string text =
            LocalizeManager::Get("friends.buyBuild.info", {{"friend", FriendName()}, {"building", NameOf(*kind)}});
        if (dialog) dialog->Activate(text, "friends.buyBuild.info.ok");
    });
    if (auto* dialog = DialogSystem::Get<DialogShopFriendConfirm>())
        // By now this card may show another gift: a season can end while the player decides.
        dialog->Activate(*_data, price, Alive(this, [this, tell, kind = _data, held = _static](bool yes) {
            if (yes)
                FriendUtils::BuyForFriend(FarmOnScreen().player.ShortUid, *kind, Vec3{Host().Rect->OnScreen().Center(), 0}, tell);
        }));
}

// The shop for gifts to the friend whose farm is on the screen: flags, decorations, and those of the season.
class DialogShopFriend final : public Dialog {
 public:
    enum class ShopSection { FLAGS = 1, DECORS, SEASON_DECORS };

    void Awake() override {
        Need<Tabs>("TabBar").OnSelect.Listen(*this, [this](int tab) { TabSection_Click(ShopSection(tab + 1)); });
    }
    void OnEnable() override {
        EventManager::AddListener<E_SeasonUpdate, &DialogShopFriend::OnSeasonUpdate>(this, WhileShown);
        EventManager::AddListener<E_SeasonTimerFinished, &DialogShopFriend::OnSeasonUpdate>(this, WhileShown);
        EventManager::AddListener<E_FriendsUpdate, &DialogShopFriend::UpdateCards>(this, WhileShown);
        EventManager::AddListener<E_ChangeMainCoins, &DialogShopFriend::UpdateCards>(this, WhileShown);
        EventManager::AddListener<E_ChangeMainRuby, &DialogShopFriend::UpdateCards>(this, WhileShown);
        OnSeasonUpdate();
    }
    void OnDisable() override { UpdateInfoShortcut(); }

 private:
    void TabSection_Click(ShopSection section) {
        _activeSection = section;
        UpdateTabs();
    }

    void OnSeasonUpdate() {
        const auto* season = SeasonUtils::IsPlayerSeasonActive(MyFarm()) ? SeasonUtils::GetActiveSeasonData(MyFarm()) : nullptr;
        SetActive("TabSeason", season);
        if (season)
            Need<Image>("SeasonLogo").SetSprite(Objects::Factory::Instance().GetSeasonLogo(season->DesignId + "_shop"));
        else if (_activeSection == ShopSection::SEASON_DECORS)
            _activeSection = ShopSection::DECORS;
        UpdateTabs();
    }

    std::vector<const BuildData*> Kinds() const {
        std::vector<const BuildData*> kinds;
        const Farm farm = MyFarm();
        const auto* season = SeasonUtils::IsPlayerSeasonActive(farm) ? SeasonUtils::GetActiveSeasonData(farm) : nullptr;
        const auto& flags = Global::Instance()->AllFlagsBuildIDs();
        const auto& decor = Global::Instance()->AllDecorBuildIDs();
        for (const auto& kind : farm.config.BuildDatas) {
            const bool fits = _activeSection == ShopSection::FLAGS    ? Contains(flags, kind.Id)
                              : _activeSection == ShopSection::DECORS ? kind.Salable && Contains(decor, kind.Id)
                                                                      : season && kind.SeasonId == season->Id;
            if (fits && kind.Giftable && !kind.Prices.empty()) kinds.push_back(&kind);
        }
        if (_activeSection != ShopSection::FLAGS)
            std::sort(kinds.begin(), kinds.end(), [](const BuildData* a, const BuildData* b) {
                const auto levelA = FirstOf(a->Prices).Level, levelB = FirstOf(b->Prices).Level;
                return levelA != levelB ? levelA < levelB : a->Id < b->Id;
            });
        return kinds;
    }

    void UpdateTabs() {
        Need<Tabs>("TabBar").Select(int(_activeSection) - 1, false);
        const auto kinds = Kinds();
        Object& shelf = Need("Shelf").Need("Content");
        while (_tabElements.size() < kinds.size())
            _tabElements.push_back(Templates::Make("GiftCard", &shelf)->Get<ShopItemFriend>());
        for (std::size_t i = 0; i < _tabElements.size(); ++i) {
            _tabElements[i]->Host().SetActive(i < kinds.size());
            if (i < kinds.size()) _tabElements[i]->Init(*kinds[i]);
        }
        UpdateLayout(Host());
        Need<HorizontalScroller>("Shelf").ScrollToStart(false);
        Need<HorizontalScroller>("Shelf").UpdateControlButtons();
    }
    void UpdateCards() {
        for (ShopItemFriend* card : _tabElements)
            if (card->Host().ActiveSelf()) card->ItemUpdate();
    }

    ShopSection _activeSection = ShopSection::DECORS;
    std::vector<ShopItemFriend*> _tabElements;  // all cards; each tab reuses them
};

template Component& AddNamed<DialogShopFriend>(Object&);
template Component& AddNamed<DialogShopFriendConfirm>(Object&);
template Component& AddNamed<ShopItemFriend>(Object&);
