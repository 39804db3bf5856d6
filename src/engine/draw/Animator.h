#pragma once

#include "engine/draw/Animation.h"
#include "engine/draw/Renderer.h"

inline namespace Engine {

// A figure of moving parts on the map, drawn at its object's place and depth. See Animation.h.
class SkeletonAnimator : public Renderer {
 public:
    bool Load(std::string_view name);
    bool SetSkin(std::string_view skin);
    void Play(std::string_view animation, PlayOptions options = {});
    void Stop();
    void SetSpeed(float speed) { _speed = speed; }
    const AnimationPlayer& Player() const { return _player; }
    float Duration(std::string_view animation) const { return _player.Duration(animation); }

    void Update() override;

 protected:
    void Compose(std::vector<DrawCommand>& commands, float pixelsPerUnit) override;

 private:
    AnimationPlayer _player;
    float _speed = 1, _waiting = 0;
    int _rested = 0;  // steps that nobody saw
};

// The same figure steered by states: each of its movements is one, and says itself whether it loops. Switched off it stands
// still.
class Animator final : public Component {
 public:
    float Speed = 1;

    void Play(std::string_view state, float progress = 0);
    const std::string& State() const { return _state; }
    float Progress() const;  // of the present state, 1 once it has ended

    void OnEnable() override;
    void OnDisable() override;

 private:
    std::string _state;
};

}  // namespace Engine
