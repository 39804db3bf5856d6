#include "game/map/Windows.h"

#include "game/map/Game.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"

bool Windows::IsDialogOpen() { return DialogSystem::OpenedCountWoNotify() > 0; }
void Windows::CloseAll() {
    DialogSystem::CloseAll(true);
    ClosePanels();
}
void Windows::ClosePanels() { PanelSystem::CloseAll(true); }
bool Windows::IsAnyOpen() { return IsDialogOpen() || PanelSystem::OpenedCount() > 0; }
bool Windows::MayOpenLate() {
    const Game* game = Game::Here();
    return !IsAnyOpen() && game && game->GameMode == GameMode::Normal;
}
bool Windows::IsPointerOver() { return UIUtils::IsPointerOverUI(); }
