#include "game/account/Pages.h"

#include "engine/Object.h"
#include "engine/ui/RectTransform.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/map/GameUI.h"

void OpenPage(Object& button, std::string_view address) {
    const std::string page = LocalizeManager::Get(address);
    ProjectUtils::OpenURL(page);
    GameUI::Tell(button.Rect->OnScreen().Center(), LocalizeManager::Get("options.opens", {{"page", page}}));
}
