#pragma once

#include <string>

#include "engine/Names.h"
#include "engine/Object.h"
#include "game/core/Callback.h"
#include "game/core/Purse.h"

// An icon that flies above the main screen. Its places are in pixels if it starts on the screen. If it starts on the map they
// are in world units, so that it stays above the same land when the camera moves. It belongs to a pool and returns there at the
// end.
class FlyingItem : public Component {
 public:
    void Awake() override;
    double Since() const { return _since; }  // the real time at which it began

 protected:
    void Begin(ObjectPool& pool, const std::string& icon, Vec2 from, bool onScreen);  // hidden until Show
    void End();
    void Show(Vec2 at, float scale);
    void Hide();

    Vec2 PlaceOf(const Object& target) const;  // in the units of `_place`
    float Pixels(float units) const;           // converts a length at 1440 x 810 to pixels of this screen

    Vec2 _place;
    float _scale = 1;
    bool _onScreen = false;
    Image* _image = nullptr;

 private:
    ObjectPool* _pool = nullptr;  // the main screen's, which outlives its items
    double _since = 0;
};

// Gains leap out of the place where they were earned, rest for a moment and fly to their counter. What the player spends flies
// up from its counter. A building that is put into storage grows in its place and flies to the shop button.
class DroppedItem final : public FlyingItem {
 public:
    struct Gain {
        std::string Type, Icon, Landing;  // Landing: a kind of GetterController
        std::int64_t Count = 0;
    };
    void RunDrop(ObjectPool& pool, const Gain& gain, Vec2 from, bool onScreen, float delay);
    void RunRemoveDrop(ObjectPool& pool, const std::string& icon, Vec2 from);
    void Update() override;

 private:
    enum class Step { Waiting, Leaping, Resting, Flying };
    void Enter(Step step, float seconds);
    void Leap();
    void GoToTarget();
    void Fly();
    void Land();

    Step _step = Step::Waiting;
    float _stepTime = 0, _stepSeconds = 0;
    float _age = 0, _growSeconds = 1;  // seconds since it is visible; seconds until it has its full size
    Vec2 _from, _to;                   // of the leap
    float _height = 0, _restSeconds = 0.5f;
    float _speed = 0, _way = 0, _bend = 0;  // of the flight: units per second, distance, width of the curve
    float _fullScale = 1, _endScale = 0.55f;
    Vec2 _end;  // the last known place of the target
    Ref<Object> _target;
    std::string _type, _landing;
    bool _spent = false, _stored = false;
    std::shared_ptr<Purse::AnimatedConsum> _amount;  // what the player owns once it lands
};

// A unit of goods that falls into a building. It gets smaller and fainter on its way.
class LoadingItem final : public FlyingItem {
 public:
    void RunDrop(ObjectPool& pool, const std::string& icon, const Object& into, Callback<> landed);
    void Update() override;

 private:
    Vec2 _to;
    float _way = 1;
    Callback<> _landed;
};
