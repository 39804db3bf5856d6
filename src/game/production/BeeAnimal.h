#pragma once

#include "engine/Names.h"
#include "engine/Object.h"

class HiveBehaviour;
class HoneyBushBehaviour;
struct E_HoneybushIsDry;

// A bee of a hive. It flies to bushes, sits there a while and comes back with nectar. It is only to be looked at: what is
// gathered is counted elsewhere.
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
    Ref<HoneyBushBehaviour> _bush;  // null at home and on the way there
    std::size_t _bushPlace = 0;
    Ref<Object> _figure;  // shown while it flies; it rises above its place
    Ref<Renderer> _picture;
    bool _isRunBee = false;
    double _stayTimer = 0;  // when it leaves next
    float _speed = 0, _distance = 0;
};
