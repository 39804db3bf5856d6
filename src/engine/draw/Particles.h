#pragma once

#include "engine/draw/Renderer.h"

inline namespace Engine {

// Small sprites that fly up and vanish: smoke, dust, sparkles. Units are sprite pixels, seconds and degrees.
struct ParticleStyle {
    std::vector<std::string> Sprites;  // each particle takes one of them
    float Rate = 0;                    // particles per second while it runs
    float LifeFrom = 1, LifeTo = 1.5f;
    Vec2 Area;                             // size of the area around the object's place in which they begin
    float Direction = 90, Spread = 30;     // counterclockwise from the right; up to Spread to both sides
    float SpeedFrom = 20, SpeedTo = 40;    // per second
    Vec2 Pull;                             // added to the speed each second: gravity, wind
    float SizeFrom = 0.5f, SizeTo = 1;     // at birth and at the end
    float FadeIn = 0.15f, FadeOut = 0.5f;  // as shares of the life
    Color Tint;
};

class ParticleEmitter final : public Renderer {
 public:
    ParticleEmitter();
    void SetStyle(ParticleStyle style);
    void Run(bool running) { _running = running; }
    void Burst(int count);  // emits this many particles at once
    bool IsEmpty() const { return _particles.empty(); }

    void Update() override;

 private:
    struct Particle {
        const SpriteData* sprite;
        Vec2 place, speed;
        float age, life;
    };
    void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) override;

    ParticleStyle _style;
    std::vector<const SpriteData*> _sprites;
    std::vector<Particle> _particles;
    float _due = 0, _waiting = 0;
    bool _running = true;
};

}  // namespace Engine
