#include "game/shop/DialogShop.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/ui/Button.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/shop/InfoShortcut.h"
#include "game/shop/ShopItem.h"
#include "game/ui/Scrollers.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "rules/Seasons.h"

namespace {

constexpr const char* kTabs[] = {"TabBuildings", "TabPlants", "TabFlags", "TabDecors", "TabSeason"};
constexpr int kSections = 5, kSeasonTab = int(ShopSection::SEASON_DECORS);
constexpr std::int64_t kTellsFrom = 5;  // the level from which the tabs of flags and decorations show a badge for new ones

bool IsSeason() { return SeasonUtils::IsPlayerSeasonActive(MyFarm()); }

}  // namespace

void DialogShop::Awake() {
    _horizontalScroller = Need<HorizontalScroller>("Shelf");
    Need<Tabs>("TabBar").OnSelect.Listen(*this, [this](int tab) {
        if (tab != int(_activeSection)) TabSection_Click(ShopSection(tab));
    });
    OnShow.Listen(*this, [this] { Showed(); });
    LocalizeManager::Instance().OnLanguageChange.Listen(*this, [this](ELanguage) {
        for (ShopItem* card : GetShopItems()) card->Redraw();
    });
}

void DialogShop::Activate(const Net::Static::BuildData* buildItem) {
    _gotoBuildItem = buildItem;
    if (Host().Active()) UpdateInfoShortcut(), UpdateTabs();  // otherwise OnEnable does it
    Open();
}

void DialogShop::OnEnable() {
    EventManager::AddListener<E_SeasonUpdate, &DialogShop::OnSeasonUpdate>(this, WhileShown);
    EventManager::AddListener<E_SeasonTimerFinished, &DialogShop::OnSeasonUpdate>(this, WhileShown);
    EventManager::AddListener<E_ChangeMainCoins, &DialogShop::OnMoney>(this, WhileShown);
    EventManager::AddListener<E_ChangeMainRuby, &DialogShop::OnMoney>(this, WhileShown);
    EventManager::AddListener<&DialogShop::OnChangeTotalConsum>(this, WhileShown);
    if (!IsSeason() && _activeSection == ShopSection::SEASON_DECORS) _activeSection = ShopSection::BUILDINGS;
    const Ref<TutorialBase> guide = Global::Instance()->Tutorial;
    if (!_gotoBuildItem && guide) _gotoBuildItem = BuildingUtils::GetBuildData(guide->NextToBuy());
    ShowSeason();
    UpdateInfoShortcut();
    UpdateTabs();
    StartRoutine(*this, MakeCardsAhead());
}

void DialogShop::OnDisable() {
    DataStoreManager::Instance().DataSave();  // saves which kinds the player has seen
    _gotoBuildItem = nullptr;
    ::UpdateInfoShortcut();
}

void DialogShop::Showed() {
    if (!_gotoBuildItem) return;
    for (ShopSection section : {ShopSection::PLANTS, ShopSection::BUILDINGS, ShopSection::DECORS}) {
        const auto kinds = ShopRules::Content(section);
        if (section != _activeSection && Contains(kinds, _gotoBuildItem)) return TabSection_Click(section);
    }
}

void DialogShop::TabSection_Click(ShopSection section) {
    _activeSection = section;
    UpdateInfoShortcut();
    UpdateTabs();
    EventManager::TriggerEvent(E_DialogShopTabSelected{int(section)});
}

// ---- the season --------------------------------------------------------------------------------------------

void DialogShop::ShowSeason() {
    SetActive(kTabs[kSeasonTab], IsSeason());
    if (IsSeason())
        Need<Image>("SeasonLogo")
            .SetSprite(
                Objects::Factory::Instance().GetSeasonLogo(SeasonUtils::GetActiveSeasonData(MyFarm())->DesignId + "_shop"));
}

void DialogShop::OnSeasonUpdate() {
    if (!IsSeason() && _activeSection == ShopSection::SEASON_DECORS) TabSection_Click(ShopSection::DECORS);
    ShowSeason();
}

// ---- tabs and cards -------------------------------------------------------------------------------------------

void DialogShop::UpdateInfoShortcut() {
    for (int i = 0; i < kSections; ++i) _new[i] = ShopRules::CountNew(ShopSection(i));
}

std::vector<ShopItem*> DialogShop::GetShopItems() const {
    std::vector<ShopItem*> shown;
    for (ShopItem* card : _tabElements)
        if (card->Host().ActiveSelf()) shown.push_back(card);
    return shown;
}

void DialogShop::MakeCards(std::size_t count) {
    Object& shelf = Need("Shelf").Need("Content");
    while (_tabElements.size() < count) {
        _tabElements.push_back(Templates::Make("ShopCard", &shelf)->Get<ShopItem>());
        _tabElements.back()->Host().SetActive(false);
    }
}

Routine DialogShop::MakeCardsAhead() {
    std::size_t most = 0;
    for (int i = 0; i < kSections; ++i) most = std::max(most, ShopRules::Content(ShopSection(i)).size());
    while (_tabElements.size() < most) {
        co_await NextFrame();
        constexpr std::size_t kAFrame = 20;
        MakeCards(std::min(most, _tabElements.size() + kAFrame));
    }
}

void DialogShop::UpdateTabs() {
    const bool tells = MyFarm().player.Level >= kTellsFrom;
    for (int i = 0; i < kSections; ++i) {
        const bool counts = i <= int(ShopSection::PLANTS);
        Object& badge = Need(kTabs[i]).Need("Badge");
        badge.SetActive(_new[i] > 0 && (counts || (tells && i != int(_activeSection))));
        badge.Need<Label>("BadgeText").SetText(counts ? std::to_string(_new[i]) : "!");
    }
    Need<Tabs>("TabBar").Select(int(_activeSection), false);

    const auto kinds = ShopRules::Content(_activeSection);
    MakeCards(kinds.size());
    ShopItem *target = nullptr, *buyable = nullptr;
    for (std::size_t i = 0; i < _tabElements.size(); ++i) {
        ShopItem& card = *_tabElements[i];
        card.Host().SetActive(i < kinds.size());
        if (i >= kinds.size()) continue;
        card.Host().Name = kinds[i]->Id;  // so that it can be found by name
        if (card.Init(*kinds[i])) buyable = &card;
        if (kinds[i] == _gotoBuildItem) target = &card;
    }
    UpdateLayout(Host());
    if (target) {
        _horizontalScroller->ScrollToObject(*target->Host().Rect, false);
        target->RotateBlink(0.3f);
    } else if (buyable && !_gotoBuildItem && _activeSection == ShopSection::BUILDINGS) {
        _horizontalScroller->ScrollToObject(*buyable->Host().Rect, false);
    } else {
        _horizontalScroller->ScrollToStart(false);
    }
    _horizontalScroller->UpdateControlButtons();
}

void DialogShop::OnMoney() {
    for (ShopItem* card : GetShopItems()) card->ShowPriceColor();
}
void DialogShop::OnChangeTotalConsum(const E_ChangeTotalConsum& change) {
    for (ShopItem* card : GetShopItems())
        if (card->InitedBuild()->Id == change.Consum.Type) card->Redraw();
}

template Component& AddNamed<DialogShop>(Object&);
