#include "game/guide/DialogNPC.h"

#include <algorithm>

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/ui/Figure.h"
#include "game/core/ProjectUtils.h"
#include "game/guide/TutorialAlfred.h"
#include "game/ui/Typewriter.h"
#include "game/ui/WindowClass.h"
#include "records/static/Texts.h"

namespace {

// Seconds after the window has opened: earlier taps were meant for the farm. EventSystem::IsStray ignores only second taps.
constexpr double kStray = 0.8;
constexpr double kFirstSentence = 2;  // the first sentence stays for at least this many seconds

bool IsRight(const Net::Static::DialogPhrase& phrase) { return phrase.Character.Position == "right"; }

}  // namespace

void DialogNPC::Awake() {
    Need("Text").Add<Typewriter>();
    for (const char* button : {"ButtonNext", "Anywhere"}) OnClick(button, [this] { ButtonNext_Click(); });
    OnClick("ButtonSkip", [this] {
        if (IsShownFor(kStray)) Close();
    });
}

void DialogNPC::Activate(const Net::Static::DialogData& talk, Callback<> ended) {
    _talk = &talk;
    _currentPhraseIndex = 0;
    _ended = std::move(ended);
    _speaksRight.reset();
    _opened = Time::UnscaledNow();
    for (const bool right : {false, true}) {
        const auto first = std::find_if(talk.DialogPhrases.begin(), talk.DialogPhrases.end(),
                                        [right](const auto& phrase) { return IsRight(phrase) == right; });
        SetPerson(right, first == talk.DialogPhrases.end() ? nullptr : &*first);
    }
    ShowPhrase();
    Open();
}

void DialogNPC::SetPerson(bool right, const Net::Static::DialogPhrase* phrase) {
    Object& side = Side(right);
    side.SetActive(phrase);
    if (phrase) side.Need<Figure>("Person").Load("talk_" + phrase->Character.Name);
}

void DialogNPC::ShowPhrase() {
    const auto& phrase = _talk->DialogPhrases[_currentPhraseIndex++];
    const bool right = IsRight(phrase);
    const float seconds = ProjectUtils::GetConstFloat("npcdialogsBubbleAnimationSpeed");
    constexpr float kSilent = 0.9f;
    for (const bool one : {false, true}) {
        Figure& person = Side(one).Need<Figure>("Person");
        const bool speaks = one == right;
        person.Tint = speaks ? Color{1, 1, 1, 1} : Color{0.5f, 0.5f, 0.5f, 1};
        person.SetSkin(speaks ? phrase.Character.Face : "");
        ScaleTo(person.Host(), speaks ? 1 : kSilent, seconds).SetEase(Ease::OutBack);
        person.Play(speaks ? "talk" : "idle", [&person] { person.Play("idle"); });
    }
    if (std::exchange(_speaksRight, right) != right) {
        Object& bubble = Need("Bubble");
        Tweens::Kill(bubble);
        bubble.SetScale(0.01f);
        ScaleTo(bubble, 1, seconds).SetEase(Ease::OutBack);
    }
    SetActive("TailLeft", !right);
    SetActive("TailRight", right);
    SetKey("Name", "dialogs." + phrase.Character.Name);
    SetKey("Text", phrase.Phrase, WithPlayersName());
    Need<Typewriter>("Text").Begin(ProjectUtils::GetConstFloat("npcdialogsTextAnimationSpeed"));
}

bool DialogNPC::IsShownFor(double seconds) const { return Time::UnscaledNow() - _opened >= seconds; }

void DialogNPC::ButtonNext_Click() {
    Typewriter& typewriter = Need<Typewriter>("Text");
    if (!_talk || IsCloseProcessing() || !IsShownFor(kStray)) return;
    if (typewriter.IsTyping()) return typewriter.Finish();
    if (_currentPhraseIndex == 1 && !IsShownFor(kFirstSentence)) return;
    if (_currentPhraseIndex < _talk->DialogPhrases.size()) return ShowPhrase();
    Close();
}

bool DialogNPC::CanBackClose() {
    ButtonNext_Click();
    return false;
}

// However the window closes, one of these two is called.
void DialogNPC::Hide(Callback<> hidden) {
    Dialog::Hide(std::move(hidden));
    std::exchange(_ended, {})();
}
void DialogNPC::SilentlyHidden() {
    Dialog::SilentlyHidden();
    std::exchange(_ended, {})();
}

template Component& AddNamed<DialogNPC>(Object&);
