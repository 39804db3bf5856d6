#include "engine/draw/Particles.h"

#include <cmath>
#include <utility>

#include "base/Dice.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/draw/WorldPicture.h"

inline namespace Engine {

ParticleEmitter::ParticleEmitter() { SetLayer(SortingLayer::Effects); }

void ParticleEmitter::SetStyle(ParticleStyle style) {
    _style = std::move(style);
    _sprites.clear();
    for (const std::string& id : _style.Sprites)
        if (Sprite sprite = Sprites::Get(id)) _sprites.push_back(sprite.Data());
}

void ParticleEmitter::Burst(int count) {
    if (_sprites.empty()) return;
    static Dice dice(SecureSeed());
    auto between = [&](float low, float high) { return low + (high - low) * float(dice.Share()); };
    for (int i = 0; i < count; ++i) {
        Particle& one = _particles.emplace_back();
        one.sprite = _sprites[std::size_t(dice.Below(0, std::int64_t(_sprites.size())))];
        one.place = {between(-0.5f, 0.5f) * _style.Area.x, between(-0.5f, 0.5f) * _style.Area.y};
        float turn = (_style.Direction + between(-_style.Spread, _style.Spread)) * 0.017453292f;
        one.speed = Vec2{std::cos(turn), std::sin(turn)} * between(_style.SpeedFrom, _style.SpeedTo);
        one.age = 0, one.life = std::max(0.05f, between(_style.LifeFrom, _style.LifeTo));
    }
    Changed();
}

void ParticleEmitter::Update() {
    _waiting += Time::Delta();
    if (!Time::IsHalfRateFrame()) return;
    const float seconds = std::exchange(_waiting, 0.0f);
    if (_running && _style.Rate > 0) {
        _due += seconds * _style.Rate;
        if (int count = int(_due); count > 0) Burst(std::min(count, 100)), _due -= float(count);
    }
    if (_particles.empty()) return;
    for (Particle& one : _particles) {
        one.age += seconds;
        one.speed += _style.Pull * seconds;
        one.place += one.speed * seconds;
    }
    std::erase_if(_particles, [](const Particle& one) { return one.age >= one.life; });
    Changed();
}

void ParticleEmitter::Compose(std::vector<DrawCommand>& commands, float) {
    constexpr float kUnit = 1 / kSpritePixels;
    for (const Particle& one : _particles) {
        float share = one.age / one.life, size = _style.SizeFrom + (_style.SizeTo - _style.SizeFrom) * share;
        float alpha = std::min({1.0f, share / std::max(_style.FadeIn, 0.001f), (1 - share) / std::max(_style.FadeOut, 0.001f)});
        Affine place = Host().ToWorld() * Affine{size, 0, 0, size, one.place.x * kUnit, one.place.y * kUnit};
        commands.push_back(PlaceSprite(*one.sprite, place, Tint() * _style.Tint * Color{1, 1, 1, alpha}));
    }
}

}  // namespace Engine
