#pragma once

#include <cstdint>
#include <vector>

#include "engine/World.h"
#include "game/core/Callback.h"
#include "records/Consum.h"

struct E_ChangeMainConsum;

// Cuts what is gained or spent into pieces and sends them off, one after the other. game/core/FlyingGoods.h leads here while
// there is a main screen.
class RewardFlights final : public Component {
 public:
    // The pieces sum to the value; the last one takes what cannot be divided.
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
    Ref<Object> _behind;  // the windows

 public:
    RewardFlights();
};
