#include "engine/draw/Animator.h"

#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/draw/WorldPicture.h"

inline namespace Engine {

bool SkeletonAnimator::Load(std::string_view name) {
    Changed();
    return _player.Load(name);
}
bool SkeletonAnimator::SetSkin(std::string_view skin) {
    Changed();
    return _player.SetSkin(skin);
}
void SkeletonAnimator::Play(std::string_view animation, PlayOptions options) {
    _player.Play(animation, std::move(options));
    Changed();
}
void SkeletonAnimator::Stop() { _player.Stop(); }

void SkeletonAnimator::Update() {
    if (!_player.IsPlaying()) return;
    _waiting += Time::Delta() * _speed;
    if (!Time::IsHalfRateFrame()) return;
    if (!_player.Step(std::exchange(_waiting, 0.0f))) return;
    // Out of sight, only every 12th step counts as a change. That is enough to notice when it moves back into sight.
    if (!IsInSight() && ++_skipped < 12) return;
    _skipped = 0;
    Changed();
}

void SkeletonAnimator::Compose(std::vector<DrawCommand>& commands, float) {
    static std::vector<AnimationPlayer::Part> parts;
    parts.clear();
    _player.Pose(parts);
    constexpr float kUnit = 1 / kSpritePixels;
    Affine toWorld = Affine{1, 0, 0, -1, 0, 0} * Host().ToWorld() * Affine{kUnit, 0, 0, kUnit, 0, 0};
    for (const AnimationPlayer::Part& part : parts) {
        DrawCommand& command = commands.emplace_back();
        float w = float(part.sprite->width), h = float(part.sprite->height);
        command.what = part.sprite;
        command.version = part.sprite->version;
        command.place = toWorld * part.place * Affine{w, 0, 0, -h, 0, h};
        command.shade = Shade::Of(Tint() * Color{1, 1, 1, part.alpha}, 0);
        command.smooth = part.moves;
    }
}

void Animator::Play(std::string_view state, float progress) {
    _state = state;
    auto* figure = Get<SkeletonAnimator>();
    if (!figure) return;
    figure->SetSpeed(Enabled() ? 1 : 0);
    figure->Play(state, {.loop = figure->Player().Loops(state), .from = progress});
}
float Animator::Progress() const {
    auto* figure = Get<SkeletonAnimator>();
    return figure ? figure->Player().Progress() : 0;
}
void Animator::OnEnable() {
    if (auto* figure = Get<SkeletonAnimator>()) figure->SetSpeed(1);
}
void Animator::OnDisable() {
    if (auto* figure = Get<SkeletonAnimator>()) figure->SetSpeed(0);
}

}  // namespace Engine
