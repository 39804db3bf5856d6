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

// The pier: its boat takes the goods of one order away and brings the reward, which a tap collects. Where the boat is follows
// from the order that it carries and from the clock.
class BoatPierBehaviour final : public BuildingBehaviour, public IIndicated {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    using OrderPtr = std::shared_ptr<Net::AuthResponse::Order>;

    static BoatPierBehaviour* Here();  // none while the pier is broken

    OrderPtr Current() const;                          // what the boat carries or has brought back
    std::string_view Owner() const { return _owner; }  // of the boat that is here or was last
    bool IsInTheWay() const;
    bool IsReward() const;
    bool CanFill() const { return _canFill; }
    bool IsIndicated() const override { return IsReward(); }

    void Complete(const OrderPtr& order, Callback<> sent = {});  // first brings in what the boat has brought
    void CompleteAdv(const OrderPtr& order);
    bool Skip(const OrderPtr& order);  // false while something else that he did with an order has no answer
    // Collects, and a new order takes the place. A window lets the reward fly from a place of the screen.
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
    void ReplaceOver();
    void ShowArrow();
    Vec3 LoadingPlace() const;

    Net::AuthResponse::Timer _firstArrival;  // right after the repair
    std::optional<Trip::Phase> _shown;
    std::string _owner;     // whose boat was here last, and stays until the next customer comes
    bool _loading = false;  // goods are falling into it
    bool _canFill = false;
    std::int64_t _nextTry = 0;
    Ref<Object> _arrow;
};
