#include "game/ui/Remark.h"

#include <algorithm>

#include "engine/Tween.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/LocalizeManager.h"
#include "game/core/Stage.h"
#include "game/ui/WindowClass.h"

void Remark::Start() { Host().SetActive(false); }

void Remark::Say(std::string_view person, std::string_view key) {
    constexpr float kAppears = 0.3f, kGoes = 0.4f, kSecondsALetter = 0.05f, kLongest = 8;
    Object& card = Host();
    Tweens::Kill(card);
    card.Need<Image>("Face").SetSprite("people/icon_" + std::string(person));
    card.Need<Label>("Name").SetKey("dialogs." + std::string(person));
    card.Need<Label>("Words").SetKey(key);
    card.SetActive(true);
    card.SetScale(0.6f);
    const float stays = std::min(kLongest, 2 + kSecondsALetter * float(LocalizeManager::Get(key).size()));
    Stage::Hold(stays);
    CanvasGroup& group = *Get<CanvasGroup>();
    group.Alpha = 1;
    Tweens::NewSequence(card)
        .Append(ScaleTo(card, 1, kAppears).SetEase(Ease::OutBack))
        .AppendInterval(stays)
        .Append(ValueTo(card, 1, 0, kGoes, [&group](float alpha) { group.Alpha = alpha; }))
        .OnComplete([&card] { card.SetActive(false); });
}

template Component& AddNamed<Remark>(Object&);
