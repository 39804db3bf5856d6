#include "game/ui/Interface.h"

#include "engine/Play.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/AppEvents.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/WindowSystem.h"

namespace {
// Updates all texts on the screen after a change of the language or the configuration.
struct Watch : Owner {
    void Refresh() { Texts::Changed(); }
} watch;
}  // namespace

void StartInterface() {
    Templates::AddClasses(CellClasses());
    Texts::Find = [](const std::string& key, const Texts::Values& values) {
        return values.empty() ? LocalizeManager::Get(key) : LocalizeManager::Get(key, values);
    };
    LocalizeManager::Instance().OnLanguageChange.Forget(watch);
    LocalizeManager::Instance().OnLanguageChange.Listen(watch, [](ELanguage) { Texts::Changed(); });
    EventManager::AddListener<E_StaticDataLoaded, &Watch::Refresh>(&watch);
    Play::OpenWindow = OpenWindow;
    Play::IsClear = [] { return DialogSystem::OpenedCount() == 0 && PanelSystem::OpenedCount() == 0; };
    SetErrorWindows();
}
