#pragma once

#include "engine/draw/Animation.h"
#include "engine/draw/Renderer.h"

inline namespace Engine {

// An animated figure on the map (see Animation.h), drawn at its object's place and depth.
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
    int _skipped = 0;  // steps out of sight since it was last updated in the picture
};

// Controls the SkeletonAnimator of the same object by states. A state is an animation of the figure, whose file says whether it
// loops. While the Animator is disabled, the figure stands still.
class Animator final : public Component {
 public:
    void Play(std::string_view state, float progress = 0);
    const std::string& State() const { return _state; }
    float Progress() const;  // 0 to 1 in the current state, 1 once it has ended

    void OnEnable() override;
    void OnDisable() override;

 private:
    std::string _state;
};

}  // namespace Engine
