#include "game/ui/UiInfoText.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/WindowClass.h"

void UiInfoText::Start() {
    Host().SetActive(false);
    if (DialogSystem* windows = DialogSystem::Here()) windows->OnDialogOpen.Listen(*this, [this](Dialog&) { Hush(); });
    if (PanelSystem* panels = PanelSystem::Here()) panels->OnPanelOpen.Listen(*this, [this](Panel&) { Hush(); });
}

// Removes the message when a window or panel opens, as it was about something else. One that has just appeared belongs to the
// new window and stays.
void UiInfoText::Hush() {
    constexpr double kTogether = 1;  // seconds
    if (Time::UnscaledNow() - _toldAt < kTogether) return;
    Tweens::Kill(Host());
    Host().SetActive(false);
}

void UiInfoText::Init(Vec2 startPos, std::string_view text, float deltaY, float moveActionTime) {
    Object& object = Host();
    _toldAt = Time::UnscaledNow();
    Tweens::Kill(object);
    object.GetInChildren<Label>()->SetText(text);
    object.SetActive(true);
    UpdateLayout(object);

    const float scale = object.Parent()->ToWorld().d;
    const Vec2 size = object.Rect->Size() * scale, pivot = object.Rect->Pivot();
    const auto within = [](float at, float length, float share, int screen) {
        const float low = length * share, high = float(screen) - length * (1 - share);
        return low > high ? (low + high) / 2 : std::clamp(at, low, high);
    };
    const float x = within(startPos.x, size.x, pivot.x, Screen::Width()),
                start = within(startPos.y, size.y, pivot.y, Screen::Height()),
                end = within(startPos.y + deltaY * scale, size.y, pivot.y, Screen::Height());
    object.SetWorldPosition(Vec2{x, start});
    MoveWorldTo(object, {x, end}, moveActionTime).SetEase(Ease::OutQuad);

    // It fades in quickly, and a long text stays longer.
    constexpr float kFade = 0.2f, kSecondsALetter = 0.05f;
    CanvasGroup& group = *Get<CanvasGroup>();
    const auto show = [&group](float alpha) { group.Alpha = alpha; };
    Tweens::NewSequence(object)
        .Append(ValueTo(object, 0, 1, kFade, show))
        .AppendInterval(moveActionTime + kSecondsALetter * float(StringUtils::ReadingLength(text)))
        .Append(ValueTo(object, 1, 0, kFade, show))
        .OnComplete([&object] { object.SetActive(false); });
}

template Component& AddNamed<UiInfoText>(Object&);
