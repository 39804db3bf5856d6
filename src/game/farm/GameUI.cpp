#include "game/map/GameUI.h"

#include <unordered_map>

#include "base/Lookup.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/bank/Bank.h"
#include "game/bank/Sales.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/MineEvents.h"
#include "game/greenhouse/Greenhouses.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/map/MainGUI.h"
#include "game/map/UiIndicator.h"
#include "game/orders/BoatRentalBehaviour.h"
#include "game/progress/DailyBonusManager.h"
#include "game/seasons/Seasons.h"
#include "game/shop/ShopRules.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/GetterController.h"
#include "game/ui/UiInfoText.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Chests.h"
#include "rules/Slots.h"

namespace {

// What may show itself when the farm opens. Each step decides by itself and puts its window into the queue of dialogs, whose
// orders settle what the player sees first.
using OnStart = void (*)();
constexpr OnStart kOnStart[] = {
    ShowSalesOnStart,        ShowPiggyBankOnStart,
    ShowLuckyCoinOnStart,    DailyBonusManager::ShowOnStart,
    CheckSeasonOnStart,      BoatRentalBehaviour::ShowOnStart,
    CheckGreenhousesOnStart,
};

}  // namespace

GameUI* GameUI::Here() {
    const Global* global = Global::Existing();
    return global && global->Game ? global->Game->GameUI.Get() : nullptr;
}

void GameUI::Tell(Vec2 at, std::string_view text) {
    if (GameUI* screen = Here()) screen->UiInfoText->Init(at, text, 100, 1);
}

void GameUI::Awake() {
    MainGUI = Host().Need<::MainGUI>("MainGUI");
    IndicatorField = Host().Need<::IndicatorField>("IndicatorField");
    UiInfoText = Host().Need<::UiInfoText>("UiInfoText");
    TopPanel = Host().Need("TopPanel");
    // What a window gives and says goes over it, and over the description of what was tapped.
    Object& top = Canvas::Make("Top", CanvasOrder::kPanelsTop + 1).Host();
    for (Object* above : {TopPanel.Get(), &UiInfoText->Host()}) above->SetParent(&top);
    Indicators = Host().Need("Indicators");
}

void GameUI::Start() {
    EventManager::AddListener<E_ChestUnlockComplete, &GameUI::UpdateChestIndicators>(this);
    InitDroppedItemGetter();
    UpdateInfoShortcut();
    UpdateChestIndicators();
}

void GameUI::InitDroppedItemGetter() {
    constexpr const char* kPoints[][2] = {{"storable", "ShopIcon"}, {"coins", "CoinsIcon"}, {"xp", "ExpIcon"},
                                          {"ruby", "RubyIcon"},     {"silo", "SiloIcon"},   {"barn", "BarnIcon"}};
    for (const auto& [kind, object] : kPoints) GetterController::AddDroppedItemGetter(kind, &Host().Need(object));
}

void GameUI::DialogShowOnStart() {
    for (const OnStart step : kOnStart) Guarded("DialogShowOnStart", [&] { step(); });
}

// ---- arrows -------------------------------------------------------------------------------------------

Object* GameUI::AddUiIndicator(Building& building, Object* target) {
    if (Session::OnFriendFarm()) return nullptr;
    Object* made = Templates::Make("ui_indicator", Indicators.Get());
    if (made) made->Get<UiIndicator>()->Init(building, target);
    return made;
}

bool GameUI::CanShowUiIndicator(const Building& building, int maxLevel) const {
    const std::int64_t level = MyFarm().player.Level;
    return building.StaticData && !building.StaticData->Prices.empty() && building.StaticData->Prices[0].Level <= level &&
           level <= maxLevel;
}

void GameUI::UpdateChestIndicators() {
    if (_chestIndicator) return;
    Building* best = nullptr;
    for (Building* chest : BuildingUtils::GetBuildingsByGroup("chest")) {
        const auto slot = chest->FirstSlot();
        if (!chest->StaticData || !ChestUtils::HasLock(*chest->StaticData) || !slot ||
            !SlotUtils::IsComplete(*slot, GameClock::Now()))
            continue;
        const auto isBetter = [](const auto& rewards, const auto& than) {
            return rewards.size() > 1 && than.size() > 1 && rewards[1].Min > than[1].Min;
        };
        if (!best || isBetter(chest->StaticData->RemoveRewards, best->StaticData->RemoveRewards)) best = chest;
    }
    if (best) _chestIndicator = AddUiIndicator(*best);
}

// ---- the number on the shop button ----------------------------------------------------------------------

void GameUI::UpdateInfoShortcut() {
    constexpr int kTellsOfDecor = 5;  // the level
    Global& global = *Global::Instance();
    const Farm farm = MyFarm();
    const auto* data = DataStoreManager::Instance().Data();
    const auto unseen = [&](const std::string& id) { return data && !Contains(data->NewItemViewed, id); };
    int buildable = 0;
    bool isNew = false;
    const auto count = [&](const std::vector<std::string>& ids, bool flags, bool decor) {
        for (const std::string& id : ids) {
            const auto* kind = farm.config.FindBuild(id);
            if (!kind || IsUpcoming(*kind) || (flags && (isNew || !unseen(id)))) continue;
            const auto* price = flags ? nullptr : ProjectUtils::GetNewBuildingPrice(*kind);
            if (flags)
                isNew = true;
            else if (!price || price->Level > farm.player.Level)
                continue;
            else if (decor && kind->Salable)
                isNew = isNew || unseen(id);
            else
                buildable += Buildings::Count(farm.player, id) < price->Limit && unseen(ShopRules::NewsOf(*kind, *price));
        }
    };
    count(global.AllBuildingBuildIDs(), false, false);
    count(global.AllPlantsBuildIDs(), false, false);
    count(global.AllFlagsBuildIDs(), true, false);
    count(global.AllDecorBuildIDs(), false, true);
    count(global.CurrentDecorBuildIDs(), false, true);

    const bool news = buildable == 0 && isNew && farm.player.Level >= kTellsOfDecor;
    Host().Need("InfoShortcut").SetActive((buildable > 0 || news) && !global.IsFriendFarm);  // a friend's shop has presents
    Host().Need("InfoShortcut").Need<Label>("BadgeText").SetText(news ? "!" : std::to_string(buildable));
}

template Component& AddNamed<GameUI>(Object&);
