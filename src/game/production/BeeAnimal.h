#pragma once

#include "engine/Names.h"
#include "engine/Object.h"

class HiveBehaviour;
class HoneyBushBehaviour;
struct E_HoneybushIsDry;

// A bee of a hive: it flies to a bush, sits there for a while and comes back. It is only an animation; the nectar is counted in
// rules/Growth.h.
class BeeAnimal final : public Component {
 public:
    static BeeAnimal& Make(HiveBehaviour& hive, Object& place);
    bool IsInHome() const { return !_isRunBee && !_bush; }

    void Update() override;

 private:
    void LeaveHome();
    void LeaveBush();
    void Depart(std::string_view load);
    void Fly();
    void Arrive();
    Vec2 Target() const;
    void SpeedAndScaleCorrection(float left);
    void HoneyBushIsDry(const E_HoneybushIsDry& event);

    Ref<HiveBehaviour> _hive;
    Ref<HoneyBushBehaviour> _bush;  // null at home and on the way back
    std::size_t _bushPlace = 0;
    Ref<Object> _figure;  // visible only in flight, and raised above the bee's position
    Ref<Renderer> _picture;
    bool _isRunBee = false;
    double _stayTimer = 0;  // the time at which it leaves the hive or the bush
    float _speed = 0, _distance = 0;
};
