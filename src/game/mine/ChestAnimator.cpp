#include "game/mine/ChestAnimator.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Tween.h"
#include "engine/draw/Animator.h"
#include "game/map/BubbleParts.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/ViewAddons.h"
#include "game/ui/WindowClass.h"

class ChestView final : public ViewAddon {
 public:
    Ref<Animator> ChestAnimator;
    void Read(const AddonParts& parts) override {
        if (const Object* chest = parts.Find("ChestAnimator")) ChestAnimator = chest->Get<Animator>();
    }
};

template Component& AddNamed<ChestView>(Object&);

namespace {

constexpr const char *kWatch = "the end of the movement", *kKeyInLock = "key in the lock";

Vec2 Turned(Vec2 way, float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {way.x * std::cos(angle) - way.y * std::sin(angle), way.x * std::sin(angle) + way.y * std::cos(angle)};
}

}  // namespace

ChestAnimator* ChestAnimator::Of(const BuildingView& view) {
    const auto* chest = view.Get<ChestView>();
    return chest && chest->ChestAnimator ? &chest->ChestAnimator->Host().GetOrAdd<::ChestAnimator>() : nullptr;
}

void ChestAnimator::PlayAnimation(std::string_view anim, Callback<> afterPlay, float normalTime) {
    auto* animator = Get<Animator>();
    if (!animator) return;
    CancelInvoke(kWatch);
    animator->Play(anim, normalTime);
    if (Object* shine = Host().Find("shine")) shine->SetActive(anim == "wait");
    if (!afterPlay) return;
    _actionAnimationOver = std::move(afterPlay);
    Watch();
}

void ChestAnimator::Watch() {
    constexpr float kLooks = 0.1f;  // seconds
    const auto* animator = Get<Animator>();
    if (animator->Progress() < 1) return Invoke(kWatch, kLooks, [this] { Watch(); });
    const Callback<> over = std::exchange(_actionAnimationOver, {});
    over();
}

float ChestKey(const BuildingView& view) {
    constexpr Vec2 kLock{-17, 45}, kTip{-44, -39};  // in the pictures of the chest and of the key, in pixels
    // Degrees: the key's direction in its picture, and its direction when it points away from the lock.
    constexpr float kAxis = 47, kOutward = 208;
    constexpr float kSize = 0.85f, kIn = 0.14f, kTurn = 0.24f, kStays = 0.5f;
    // The key is a flat picture. It seems to turn about its length while it is scaled from 1 to -1.
    Object& key = Object::Make(kKeyInLock, &view.Content());
    Object& twist = Object::Make("twist", &key);
    Object& picture = BubbleParts::Sprite(twist, "icons/golden_key", -Turned(kTip, -kAxis) * kSize, kSize, 1)->Host();
    picture.SetTurn(-kAxis);
    key.SetTurn(kOutward);
    const Vec2 lock = kLock / kSpritePixels, away = lock + Turned({0.9f, 0}, kOutward);
    key.SetPosition(away);
    Tweens::NewSequence(key)
        .Append(MoveTo(key, lock, kIn).SetEase(Ease::InQuad))
        .Append(ScaleTo(twist, {1, -1}, kTurn).SetEase(Ease::InOutQuad))
        .AppendInterval(kStays)
        .Append(ScaleTo(key, 0, kTurn))  // the lid opens before that, unless the server is slow
        .OnComplete([&key] { key.Destroy(); });
    return kIn + kTurn;
}

float ChestShake(const BuildingView& view) {
    constexpr float kAtLeast = 0.24f, kLasts = 0.7f, kDegrees = 8, kQuick = 55;
    Object& content = view.Content();
    ValueTo(content, 0, kLasts, kLasts, [&content](float time) {
        const float strength = std::min(1.f, time * 4) * std::min(1.f, (kLasts - time) * 6);
        content.SetTurn(kDegrees * strength * std::sin(time * kQuick));
        content.SetScale({1 + 0.07f * strength, 1 - 0.07f * strength});
    }).SetEase(Ease::Linear);
    return kAtLeast;
}

void ChestBurst(const BuildingView& view) {
    Tweens::Kill(view.Content());
    view.Content().SetTurn(0);
    if (Object* key = view.Content().Find(kKeyInLock)) key->Destroy();
    Celebration::OfOpening(view);
}
