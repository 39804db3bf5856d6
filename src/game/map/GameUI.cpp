#include "game/map/GameUI.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/events/MineEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/map/IndicatorField.h"
#include "game/map/MainGUI.h"
#include "game/map/UiIndicator.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/GetterController.h"
#include "game/ui/UiInfoText.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Chests.h"
#include "rules/Slots.h"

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
    MessageOverWindows = Host().Need("MessageOverWindows");
    // Rewards and messages have to be above the windows from which they come, and above the description of a tapped product.
    Object& top = Canvas::Make("Top", CanvasOrder::kPanelsTop + 1).Host();
    for (Object* above : {MessageOverWindows.Get(), TopPanel.Get(), &UiInfoText->Host()}) above->SetParent(&top);
    Indicators = Host().Need("Indicators");
}

void GameUI::Start() {
    EventManager::AddListener<E_ChestUnlockComplete, &GameUI::UpdateChestIndicators>(this);
    InitDroppedItemGetter();
    UpdateChestIndicators();
}

void GameUI::InitDroppedItemGetter() {
    constexpr const char* kPoints[][2] = {{"storable", "ShopIcon"}, {"coins", "CoinsIcon"}, {"xp", "ExpIcon"},
                                          {"ruby", "RubyIcon"},     {"silo", "SiloIcon"},   {"barn", "BarnIcon"}};
    for (const auto& [kind, object] : kPoints) GetterController::AddDroppedItemGetter(kind, &Host().Need(object));
}

// ---- arrows -------------------------------------------------------------------------------------------

Object* GameUI::AddUiIndicator(Building& building, Object* target) {
    if (Session::OnFriendFarm()) return nullptr;
    Object* made = Templates::Make("ui_indicator", Indicators.Get());
    if (made) made->Get<UiIndicator>()->Init(building, target);
    return made;
}

void GameUI::ShowUiIndicator(Ref<Object>& arrow, Building& building, bool shown, Object* target) {
    if (shown && !arrow && Here()) arrow = Here()->AddUiIndicator(building, target);
    if (!arrow) return;
    arrow->SetActive(shown);
    arrow->Get<UiIndicator>()->UpdateIcon();
}

bool GameUI::CanShowUiIndicator(const Building& building, int maxLevel) {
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

template Component& AddNamed<GameUI>(Object&);
