#pragma once

#include "base/Vector.h"
#include "game/core/Callback.h"

class Building;
class YardView;
namespace Net::Static {
struct ProductData;
}

// Interfaces by which the action panel's tools work on objects. More of them are in game/map/BuildingBehaviour.h.

// The behaviour of a yard.
struct IYard {
    virtual bool IsCanHarvest() const = 0;  // an animal's product is ready
    virtual bool AnyHungry() const = 0;
    virtual void CollectSlot() = 0;                                     // collects from the first animal that is ready
    virtual void RunProduce(const Net::Static::ProductData& good) = 0;  // feeds the first hungry animal
    virtual void BuySlot() = 0;                                         // buys a place for one more animal
    virtual std::int64_t CountPlaces() const = 0;                       // also counts those that are being bought
    virtual void TryBuySlotNear(Vec2 world) = 0;
    virtual const YardView* Look() const = 0;  // null if this kind of yard has none
};
// A component of an animal.
struct IYardAnimal {
    virtual Building& Yard() const = 0;
    virtual bool IsHungry() const = 0;
    virtual bool IsCanCollect() const = 0;
    virtual void Collect() = 0;
    virtual void RunProduce() = 0;  // feeds it
};
// The behaviour of a chest. `fast` opens it at once with a key; otherwise that takes time.
struct ICanUnlocked {
    virtual void Unlock(bool fast, Callback<> done = {}) = 0;
};
// The behaviour of a stand that shows the player's best vegetable.
struct IHasRating {
    virtual void OpenRating() = 0;
};
