#pragma once

#include <optional>
#include <string>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/UiIndicator.h"
#include "rules/Lighthouse.h"
#include "rules/Trips.h"

struct E_BuildingRepair;

// The lighthouse. Its truck is loaded, drives away and comes back. Where the truck is depends on the order and the clock, and
// on _arrival while it drives up with the next trailer.
class LighthouseBehaviour final : public BuildingBehaviour, public IIndicated {
 public:
    explicit LighthouseBehaviour(::Building& building);

    static LighthouseBehaviour* Here();  // null while the lighthouse is broken
    static bool IsOpen();                // set in the configuration; while it is closed, nothing happens here

    bool IsInTheWay() const;  // the truck is under way
    bool IsReward() const;    // the truck is back, and not empty
    bool IsIndicated() const override { return IsReward(); }
    bool IsDialogShowOnActivate() const;                               // Activate would open the window
    bool TakeNextTruck() { return std::exchange(_nextTruck, false); }  // true once for each truck that has driven up

    void FillBox(std::int64_t order, Callback<> done);  // `done` is called only on success
    bool LighthouseStart();                             // false when no request was sent
    void Axelerate();
    void Complete(std::optional<Vec2> window = {});  // the rewards fly from `window` on the screen, or else from the truck

    void Start() override;
    void OneSecondUpdate() override;
    void Activate() override;
    void Click(const Net::Static::ProductData* product) override;

 private:
    struct Drive {
        std::string movement;
        Trip trip;
    };
    Drive WhereIsIt() const;
    void ShowTruck(bool anew = false);
    void DriveUp();
    void Repaired(const E_BuildingRepair& event);
    void StartOrCompleteWhenDue();
    void ShowSigns();

    std::optional<Drive> _shown;
    Net::AuthResponse::Timer _arrival;  // runs while a truck drives up
    bool _nextTruck = false;
    std::optional<AttentionSign> _sign;
    Ref<Object> _arrow;
};

// Opens the panel with the time until the truck is back, and the price to skip it.
void OpenLighthouseProcess(Building& lighthouse);
