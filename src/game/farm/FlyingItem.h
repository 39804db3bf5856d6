#pragma once

#include <string>

#include "engine/Names.h"
#include "engine/Object.h"
#include "game/core/Callback.h"
#include "game/core/Purse.h"

// An icon that flies over the main screen. On the screen it moves in pixels; on the map in world units, and then it keeps to the
// land while the camera moves. It comes from a pool and goes back there at the end.
class FlyingItem : public Component {
 public:
    void Awake() override;
    double Since() const { return _since; }  // in real time

 protected:
    void Begin(ObjectPool& pool, const std::string& icon, Vec2 from, bool onScreen);  // hidden
    void End();
    void Show(Vec2 at, float scale);
    void Hide();

    Vec2 PlaceOf(const Object& target) const;  // in the item's own frame
    float Pixels(float units) const;           // of the screen, for a length at 1440 x 810

    Vec2 _place;
    float _scale = 1;
    bool _onScreen = false;
    Image* _image = nullptr;

 private:
    ObjectPool* _pool = nullptr;  // the main screen's, which outlives its items
    double _since = 0;
};

// Gains leap out of where they were earned, rest for a moment and fly to their counter; what was spent leaves the counter
// upwards. A building that goes into storage grows where it stood and flies to the shop button.
class DroppedItem final : public FlyingItem {
 public:
    struct Gain {
        std::string Type, Icon, Landing;  // Landing: a kind of GetterController
        int Count = 0;
    };
    void RunDrop(ObjectPool& pool, const Gain& gain, Vec2 from, bool onScreen, float delay);
    void RunRemoveDrop(ObjectPool& pool, const std::string& icon, Vec2 from);
    void Update() override;

 private:
    enum class Step { Waits, Leaps, Rests, Flies };
    void Enter(Step step, float seconds);
    void Leap();
    void GoToTarget();
    void Fly();
    void Land();

    Step _step = Step::Waits;
    float _stepTime = 0, _stepSeconds = 0;
    float _age = 0, _growSeconds = 1;  // since it can be seen; until it has its full size
    Vec2 _from, _to;                   // of the leap
    float _height = 0, _restSeconds = 0.5f;
    float _speed = 0, _way = 0, _bend = 0;  // of the flight: units a second, its length, how far it swings out
    float _fullScale = 1, _endScale = 0.55f;
    Vec2 _end;  // where the target was seen last
    Ref<Object> _target;
    std::string _type, _landing;
    bool _spent = false, _stored = false;
    std::shared_ptr<Purse::AnimatedConsum> _amount;  // what is owned once it lands
};

// A unit of goods that falls into a building, smaller and fainter on its way.
class LoadingItem final : public FlyingItem {
 public:
    void RunDrop(ObjectPool& pool, const std::string& icon, const Object& into, Callback<> landed);
    void Update() override;

 private:
    Vec2 _to;
    float _way = 1;
    Callback<> _landed;
};
