#pragma once

#include <memory>
#include <optional>
#include <utility>

#include "engine/Names.h"
#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/UiIndicator.h"
#include "game/map/ViewAddons.h"
#include "records/Progress.h"
#include "rules/Trips.h"

struct E_BuildingRepair;

// The tunnel road. A customer waits beside a car, or two of them beside a van. After their order is completed or refused, they
// drive into the tunnel, and the next customer comes out. Where the vehicle is depends only on the order and the clock.
class TunnelBehaviour final : public BuildingBehaviour, public IIndicated {
 public:
    explicit TunnelBehaviour(::Building& building);
    using OrderPtr = std::shared_ptr<Net::AuthResponse::Order>;

    OrderPtr CurrentOrder() const;
    bool IsInTheWay() const;  // the vehicle is away or driving
    bool IsIndicated() const override { return IsInTheWay(); }

    void Complete(Callback<> sent = {});
    void Skip();
    void Axelerate();  // for rubies the next customer comes at once

    void Activate() override;
    void Start() override;
    void Update() override;
    void OneSecondUpdate() override;

 private:
    Trip WhereIsIt() const;
    void Repaired(const E_BuildingRepair& event);
    void Recreate();
    void ShowWish();

    struct Vehicle {
        Ref<Object> object;
        Vec3 home;
    };
    Vehicle _car, _van;
    Vec3 _hidden;                                            // a place in the tunnel, out of sight
    std::pair<bool, Trip::Phase> _shown{false, Trip::Home};  // whether it is the van, and what it does
    std::optional<AttentionSign> _sign;
    Net::AuthResponse::Timer _arrival;  // of the next customer
    std::int64_t _nextTry = 0, _pause = 1;
};

// The parts of the building's template.
class TunnelView final : public ViewAddon {
 public:
    Ref<Object> Car, Furgon, AxelerateAnchor, HidePosition, RewardPoint;
    void Read(const AddonParts& parts) override;
};
