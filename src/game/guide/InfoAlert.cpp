#include "game/guide/InfoAlert.h"

#include <algorithm>

#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/Session.h"
#include "game/core/events/AppEvents.h"
#include "game/guide/TutorialAlfred.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/Windows.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Placement.h"
#include "game/ui/UIUtils.h"
#include "records/Player.h"

InfoAlert* InfoAlert::Make() {
    GameUI* screen = GameUI::Here();
    if (!screen || !screen->Indicators) return nullptr;
    const bool guest = Session::OnFriendFarm();
    Object* bubble = Templates::Make("InfoAlert", guest ? screen->Indicators.Get() : &screen->Host().Need("Tasks"));
    if (!bubble) return nullptr;
    bubble->Need("Tail").SetActive(guest);
    KeepClearOf(*bubble->Rect);
    InfoAlert& alert = bubble->Add<InfoAlert>();
    EventManager::AddListener<E_LocalizeChange, &InfoAlert::Write>(&alert);
    if (guest) alert.Greet();
    return &alert;
}

// The greeting depends on the friend's id, so that farms greet differently.
void InfoAlert::Greet() {
    constexpr float kGreets = 7;  // seconds; then the greeting stops covering the farm
    Tell(LocalizeManager::InTurn("alfred.guest", FarmOnScreen().player.ShortUid));
    Invoke("greeted", kGreets, [this] { Tell(""); });
}

void InfoAlert::Tell(std::string_view task, std::string_view before) {
    if (task == _task && before == _before) return;
    _task = task;
    _before = before;
    constexpr float kSeconds = 0.3f;
    Write();
    Tweens::Kill(Host());
    if (!task.empty()) Host().SetActive(true), Host().SetScale(0.01f);
    ScaleTo(Host(), task.empty() ? 0.01f : 1, kSeconds).SetEase(task.empty() ? Ease::InBack : Ease::OutBack).OnComplete([this] {
        Host().SetActive(!_task.empty());
    });
}

// Also called when the language changes: the new texts have another length.
void InfoAlert::Write() {
    constexpr float kWidest = 350;
    if (_task.empty()) return;  // keeps the old text while the hint shrinks away
    for (const auto& [name, key] : {std::pair{"Text", _task}, {"Before", _before}}) {
        Label& text = Host().Need<Label>(name);
        text.Host().SetActive(!key.empty());
        if (key.empty()) continue;
        text.SetKey(key, WithPlayersName());
        UIUtils::FitText(text, kWidest);
    }
}

void InfoAlert::LateUpdate() {
    const bool places = Game::Here()->GameMode == GameMode::ConstructionBuilding;  // the hint would only distract from that
    const bool shown = Session::OnFriendFarm() ? StandOnHouse() : !Windows::IsDialogOpen() && !places && !IsUnderNotice();
    Get<CanvasGroup>()->Alpha = shown ? 1 : 0;
}

// True if a notice covers the hint. Notices, such as the one about a full silo, leave the farm usable and appear in the same
// place.
bool InfoAlert::IsUnderNotice() const {
    return std::ranges::any_of(DialogSystem::Here()->Showed(), [at = Host().Rect->OnScreen()](const auto& window) {
        const Object* content = window && window->IsOpen() ? window->Host().Find("Content") : nullptr;
        return content && content->Rect->OnScreen().Touches(at);
    });
}

// Places the greeting above the guest house, or lower if it would touch the widgets at the upper edge of the screen. Returns
// false if it doesn't fit there.
bool InfoAlert::StandOnHouse() {
    constexpr float kCardAndRibbon = 192;
    const Building* house = BuildingUtils::GetBuildingByType("guest_house");
    const Camera* camera = Camera::Main();
    if (!house || !camera) return false;
    const float unit = Host().Parent()->ToWorld().a, high = Host().Rect->Height() * unit,
                highest = float(Screen::Height()) - kCardAndRibbon * unit - high;
    const Vec2 door = house->View.Host().WorldPosition().xy();
    Vec2 point = camera->ToScreen(door + house->View.CenterTopObject.xy());
    if (camera->ToScreen(door).y < highest) point.y = std::min(point.y, highest);
    Host().SetWorldPosition(point);
    const Rect bubble = Host().Rect->OnScreen();
    return bubble.x > 0 && bubble.Right() < float(Screen::Width()) && bubble.y > 0 && point.y <= highest;
}
