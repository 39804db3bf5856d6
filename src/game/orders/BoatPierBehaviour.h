#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Names.h"
#include "engine/Routine.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/UiIndicator.h"
#include "records/Progress.h"
#include "rules/Trips.h"

// The pier. Its boat carries the goods of one order away and comes back with the reward, which the player collects with a tap.
// The boat's position follows from its order and the clock.
class BoatPierBehaviour final : public BuildingBehaviour, public IIndicated {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    using OrderPtr = std::shared_ptr<Net::AuthResponse::Order>;

    static BoatPierBehaviour* Here();  // null until the pier is repaired

    OrderPtr Current() const;                          // the order whose goods or reward are on the boat
    std::string_view Owner() const { return _owner; }  // the customer whose boat is here or was here last
    bool IsInTheWay() const;                           // the boat is under way
    bool IsReward() const;                             // the boat is back with a reward
    bool CanFill() const { return _canFill; }          // the player has the goods for one of the orders
    bool IsIndicated() const override { return IsReward(); }

    void Complete(const OrderPtr& order, Callback<> sent = {});  // collects a waiting reward first
    void CompleteAdv(const OrderPtr& order);
    bool Skip(const OrderPtr& order);  // false while another action on this order waits for its answer
    // Collects the reward; then a new order takes the place of the old one. `onScreen`: the point from which the reward flies,
    // if a window shows it.
    void Recreate(Callback<> done = {}, std::optional<Vec3> onScreen = {});

    void Start() override;
    void OneSecondUpdate() override;
    void OnEnable() override { ShowBoat(true); }
    void Activate() override;

 private:
    struct Boat {
        std::string skin;
        Trip trip;
    };
    Boat WhereIsIt() const;
    void ShowBoat(bool anew);
    void Load(const OrderPtr& order);
    Routine PayForAdvert(OrderPtr order);
    void RecreateSkipped();
    void ShowArrow();
    Vec3 LoadingPlace() const;

    Net::AuthResponse::Timer _firstArrival;  // of the boat, right after the repair
    std::optional<Trip::Phase> _shown;
    std::string _owner;     // the customer of the last boat; it stays until the next customer's boat comes
    bool _loading = false;  // goods are falling into the boat
    bool _canFill = false;
    std::int64_t _nextTry = 0;
    Ref<Object> _arrow;
};
