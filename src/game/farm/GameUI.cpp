#include "game/map/GameUI.h"

#include "engine/ui/Templates.h"
#include "game/core/Global.h"
#include "game/map/Game.h"
#include "game/map/MainGUI.h"
#include "game/ui/GetterController.h"
#include "game/ui/WindowClass.h"

GameUI* GameUI::Here() {
    const Global* global = Global::Existing();
    return global && global->Game ? global->Game->GameUI.Get() : nullptr;
}

void GameUI::Awake() {
    MainGUI = Host().Need<::MainGUI>("MainGUI");
    TopPanel = Host().Need("TopPanel");
    Indicators = Host().Need("Indicators");
}

void GameUI::Start() {
    InitDroppedItemGetter();
    UpdateInfoShortcut();
}

void GameUI::InitDroppedItemGetter() {
    constexpr const char* kPoints[][2] = {{"storable", "ShopIcon"}, {"coins", "CoinsIcon"}, {"xp", "ExpIcon"},
                                          {"ruby", "RubyIcon"},     {"silo", "SiloIcon"},   {"barn", "BarnIcon"}};
    for (const auto& [kind, object] : kPoints) GetterController::AddDroppedItemGetter(kind, &Host().Need(object));
}

void GameUI::UpdateInfoShortcut() {}

template Component& AddNamed<GameUI>(Object&);
