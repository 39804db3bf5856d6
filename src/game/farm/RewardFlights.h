#pragma once

#include <cstdint>
#include <vector>

#include "engine/World.h"
#include "game/core/Callback.h"
#include "records/Consum.h"

struct E_ChangeMainConsum;

// Divides what the player gains or spends into several icons, and lets them fly one after the other. As long as there is a main
// screen, the functions of game/core/FlyingGoods.h lead here.
class RewardFlights final : public Component {
 public:
    // Divides the value into parts. The last one gets the remainder.
    static std::vector<std::int64_t> SliceValue(std::int64_t value, std::int64_t parts);

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

 private:
    float Reward(Consums goods, Vec3 position, bool isUI, bool canDropLuckyCoin);
    float Reward(const Consum& gain, Vec2 from, bool isUI, float mainDelay);
    void Remove(const Consum& price, Vec2 from);
    void OnChangeMainConsum(const E_ChangeMainConsum& change);
    void Load(const Consums& goods, Object& into, const Callback<>& end);

    ObjectPool _items, _loads;
    Ref<Object> _behind;  // a canvas behind the windows

 public:
    RewardFlights();
};
