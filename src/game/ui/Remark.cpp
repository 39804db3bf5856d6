#include "game/ui/Remark.h"

#include <algorithm>

#include "base/StringUtils.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/LocalizeManager.h"
#include "game/core/Stage.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/WindowClass.h"

void Remark::Start() { Host().SetActive(false); }

void Remark::Say(std::string_view person, std::string_view key) {
    constexpr float kAppears = 0.3f, kSecondsALetter = 0.05f, kLongest = 8;
    Object& card = Host();
    Tweens::Kill(card);
    card.Need<Image>("Face").SetSprite("people/icon_" + std::string(person));
    card.Need<Label>("Name").SetKey("dialogs." + std::string(person));
    card.Need<Label>("Words").SetKey(key);
    card.SetActive(true);
    card.SetScale(0.6f);
    const float stays = std::min(kLongest, 2 + kSecondsALetter * float(StringUtils::ReadingLength(LocalizeManager::Get(key))));
    Stage::Hold(stays);
    _leavesAt = Time::Now() + kAppears + stays;
    _shortest = Time::Now() + kAppears + stays * 0.6f;
    Get<CanvasGroup>()->Alpha = 1;
    ScaleTo(card, 1, kAppears).SetEase(Ease::OutBack);
}

bool Remark::IsCovered() const {
    const PanelSystem* panels = PanelSystem::Here();
    return DialogSystem::OpenedCount() > 0 ||
           (panels && std::ranges::any_of(panels->Showed(), [this](const auto& panel) {
                return panel && panel->Host().Active() && panel->Host().Rect->OnScreen().Touches(Host().Rect->OnScreen());
            }));
}

// A remark disappears early when a window covers it. After 60 % of its time any open panel is enough, as the player has turned
// to something else.
void Remark::Update() {
    constexpr float kGoes = 0.4f;
    const double now = Time::Now();
    if (IsCovered() || (now > _shortest && PanelSystem::OpenedCount() > 0)) _leavesAt = std::min(_leavesAt, now);
    if (now < _leavesAt) return;
    CanvasGroup& group = *Get<CanvasGroup>();
    group.Alpha -= Time::Delta() / kGoes;
    if (group.Alpha > 0) return;
    Host().SetActive(false);
}

template Component& AddNamed<Remark>(Object&);
