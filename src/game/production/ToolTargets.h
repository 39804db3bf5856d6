#pragma once

#include "base/Vector.h"
#include "game/core/Callback.h"

class Building;
class YardView;
namespace Net::Static {
struct ProductData;
}

// What the action panel's tools ask of things that only they know; more of it stands in game/map/BuildingBehaviour.h.

// The behaviour of a yard.
struct IYard {
    virtual bool IsCanHarvest() const = 0;  // an animal is ready
    virtual bool AnyHungry() const = 0;
    virtual void CollectSlot() = 0;                                     // of the first one that is ready
    virtual void RunProduce(const Net::Static::ProductData& good) = 0;  // feeds the first hungry one
    virtual void BuySlot() = 0;                                         // a place for one more
    virtual void TryBuySlotNear(Vec2 world) = 0;
    virtual const YardView* Look() const = 0;  // null when the kind has none
};
// A component of an animal: what lies under the finger.
struct IYardAnimal {
    virtual Building& Yard() const = 0;
    virtual bool IsHungry() const = 0;
    virtual bool IsCanCollect() const = 0;
    virtual void Collect() = 0;
    virtual void RunProduce() = 0;  // feeds it
};
// The behaviour of a chest: opened at once with a key, otherwise in its time.
struct ICanUnlocked {
    virtual void Unlock(bool fast, Callback<> done = {}) = 0;
};
// The behaviour of a decoration that won a contest.
struct IHasRating {
    virtual void OpenRating() = 0;
};
