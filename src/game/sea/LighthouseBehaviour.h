#pragma once

#include <optional>
#include <string>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/UiIndicator.h"
#include "rules/Lighthouse.h"
#include "rules/Trips.h"

struct E_BuildingRepair;

// The lighthouse: its truck is loaded, drives away and comes home. Where it is follows from the order and the clock, but for a
// truck that drives up with the next trailer.
class LighthouseBehaviour final : public BuildingBehaviour, public IIndicated {
 public:
    explicit LighthouseBehaviour(::Building& building);

    static LighthouseBehaviour* Here();  // none while the lighthouse is broken
    static bool IsOpen();                // by the configuration; while it is closed nothing goes on here

    bool IsInTheWay() const;
    bool IsReward() const;  // the truck is back, and not empty
    bool IsIndicated() const override { return IsReward(); }
    bool IsDialogShowOnActivate() const;                               // Activate would open the window
    bool TakeNextTruck() { return std::exchange(_nextTruck, false); }  // true once for each that has driven up

    void FillBox(std::int64_t order, Callback<> done);  // the end is told only when it has happened
    bool LighthouseStart();                             // false when it does not come to a request
    void Axelerate();
    void Complete(std::optional<Vec2> window = {});  // what it brought flies from that point of the screen, else from the truck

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
    void GoOn();
    void ShowSigns();

    std::optional<Drive> _shown;
    Net::AuthResponse::Timer _arrival;  // of a truck that drives up
    bool _nextTruck = false;
    std::optional<AttentionSign> _sign;
    Ref<Object> _arrow;
};

// How long the truck is still away, and what it costs not to wait.
void OpenLighthouseProcess(Building& lighthouse);
