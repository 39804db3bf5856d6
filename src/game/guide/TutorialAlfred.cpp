#include "game/guide/TutorialAlfred.h"

#include "engine/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Graphic.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/TutorialEvents.h"
#include "game/guide/Script.h"
#include "game/map/BuildingMover.h"
#include "game/map/Game.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Typewriter.h"
#include "game/ui/WindowClass.h"

namespace {

// Cancels whatever the player is doing on the map: placing a building or using a tool.
void CancelPlayersAction() {
    const Ref<Game> game = Game::Here();
    if (!game) return;
    if (game->Mover) game->Mover->CancelMoveBuilding();
    game->ResetToolMode();
    game->SetGMNormal();
}

// Ignores taps for a moment after the phrase has closed: a player who taps once too often doesn't mean what was below it. The
// pause that EventSystem::IsStray asks for is over by then, because people tap through phrases slowly.
void Shield(int order, float seconds) {
    Canvas& shield = Canvas::Make("LateTouches", order);
    shield.Host().Add<EmptyGraphic>();
    shield.Invoke("end", seconds, [&shield] { shield.Host().Destroy(); });
}
void CatchLateTouches(bool goesOn) {
    constexpr int kAboveAll = 900;  // above all canvases of the farm
    Shield(kAboveAll, 0.35f);
    if (goesOn) Shield(CanvasOrder::kDialogs - 1, 2.5f);  // another phrase follows soon
}

bool IsPicture(std::string_view phrase) { return phrase.starts_with("guide/"); }

}  // namespace

Texts::Values WithPlayersName() {
    const std::string& name = Global::Instance()->UserName();
    return {{"name", name.empty() ? LocalizeManager::Get("authorization.guest.name") : EscapeTags(name)}};
}

// ---- phrases -------------------------------------------------------------------------------------------------------

void TutorialAlfred::Awake() {
    Need("Text").Add<Typewriter>();
    _bubblesPlace = Need("Bubble").Rect->AnchoredPosition();
    OnClick("ButtonNext", [this] { ButtonNext_Click(); });
    OnClick("Anywhere", [this] { ButtonNext_Click(); });
}

void TutorialAlfred::OnEnable() {
    _openedAt = Time::UnscaledNow();
    CancelPlayersAction();
}

bool TutorialAlfred::IsShowing(std::int32_t part) {
    const auto* window = DialogSystem::Get<TutorialAlfred>();
    return window && window->_tutorialId == part && (window->IsOpen() || window->IsOpenProcessing());
}

void TutorialAlfred::Activate(const GuidePart& part, bool last, bool goesOn) {
    _tutorialId = part.Id;
    _isLastTextStep = last;
    _goesOn = goesOn;
    constexpr float kHigh = 210;  // above the friends' menu and the arrow to it
    Need("Bubble").Rect->SetAnchoredPosition(_bubblesPlace + Vec2{0, part.OverFriends ? kHigh : 0});
    const bool picture = IsPicture(part.Says);
    SetActive("Seed", picture);
    SetActive("Text", !picture);
    Figure& person = Need<Figure>("Person");
    person.Load("talk_" + std::string(part.Who));
    SetKey("Name", "dialogs." + std::string(part.Who));
    if (picture) {
        SetSprite("Seed", part.Says);
        person.Play("idle");
        return Open();
    }
    SetKey("Text", part.Says, WithPlayersName());
    Need<Typewriter>("Text").Begin(ProjectUtils::GetConstFloat("npcdialogsTextAnimationSpeed"));
    person.Play("talk", Alive(this, [this] {
                    Figure& person = Need<Figure>("Person");
                    person.Play(Need<Typewriter>("Text").IsTyping() ? "talk" : "idle");
                }));
    Open();
}

void TutorialAlfred::ButtonNext_Click() {
    // Seconds after opening: an earlier tap was meant for the farm. It may be the first one after a pause, so that
    // EventSystem::IsStray doesn't ignore it.
    constexpr double kStray = 0.6;
    if (IsCloseProcessing() || Time::UnscaledNow() - _openedAt < kStray) return;
    Typewriter& typewriter = Need<Typewriter>("Text");
    if (typewriter.IsTyping()) {
        typewriter.Finish();
        return Need<Figure>("Person").Play("idle");
    }
    if (_isLastTextStep) Close([goesOn = _goesOn] { CatchLateTouches(goesOn); });
    EventManager::TriggerEvent(E_DialogTutorialAlfredNextStep{_tutorialId});
}

bool TutorialAlfred::CanBackClose() {
    ButtonNext_Click();
    return false;
}

// ---- hints ---------------------------------------------------------------------------------------------------------

void TutorialAnimations::Awake() {
    OnClick("ButtonNext", [this] { Close(); });
}

void TutorialAnimations::Activate(std::string_view hint) {
    SetKey("Caption", "tutor." + std::string(hint));
    SetActive("ButtonNext", false);
    Need<Figure>("Hint").Load(hint);
    Need<Figure>("Hint").Play("show", Alive(this, [this] { SetActive("ButtonNext", true); }));
    CancelPlayersAction();
    Open();
}

bool TutorialAnimations::CanBackClose() {
    if (Need("ButtonNext").ActiveSelf()) Close();
    return false;
}

template Component& AddNamed<TutorialAlfred>(Object&);
template Component& AddNamed<TutorialAnimations>(Object&);
