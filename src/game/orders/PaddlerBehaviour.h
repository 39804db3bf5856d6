#pragma once

#include <optional>

#include "engine/Names.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/UiIndicator.h"
#include "game/map/ViewAddons.h"
#include "records/Progress.h"
#include "rules/Trips.h"

class AlertItem;

// A visitor who comes by boat, asks for goods, and leaves when the player has completed or skipped the order. The visitor's
// position follows from the order and the clock. The guide may delay the first visit.
class PaddlerBehaviour final : public BuildingBehaviour, public IIndicated {
 public:
    using BuildingBehaviour::BuildingBehaviour;
    using OrderPtr = std::shared_ptr<Net::AuthResponse::Order>;

    OrderPtr Order() const;
    bool IsInTheWay() const;  // the visitor has left and isn't back yet
    bool HasSetOut() const { return !_waitsForGuide && (_cameHalfWay || !_firstArrival.StartTime); }  // the visitor is visible
    bool IsHome() const { return _phase == Trip::Home; }  // the visitor waits at the player's shore
    bool IsIndicated() const override { return IsInTheWay(); }
    void Complete(Callback<> sent = {});
    void Skip();

    void Start() override;
    void Update() override;
    void OneSecondUpdate() override;
    void Activate() override;

 private:
    Trip WhereIsIt() const;
    void Enter(Trip::Phase phase);
    void Idle(int loops);
    void ComeWhenReady();
    void RedrawAlerts();
    void ShowArrow();

    Ref<Object> _figure, _arrow;
    Vec3 _home, _away;
    std::optional<Trip::Phase> _phase;
    bool _waitsForGuide = false;
    Net::AuthResponse::Timer _firstArrival;  // begins when the guide allows it
    bool _cameHalfWay = false;
    Ref<AlertItem> _wish;
    bool _canGive = false;
    std::int64_t _nextTry = 0;
};

// The parts of the paddler's template.
class PaddlerView final : public ViewAddon {
 public:
    Ref<Object> MoveHidePoint, MovedObject;
    void Read(const AddonParts& parts) override;
};
