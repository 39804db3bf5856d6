#pragma once

#include <optional>
#include <string_view>

#include "engine/Routine.h"
#include "game/map/BuildingBehaviour.h"
#include "game/production/ToolTargets.h"

class ProduceAlert;

// A chest with a lock: picked open in its time, and then a tap takes what is in it. A golden key does all of that at once.
class ChestBehaviour final : public BuildingBehaviour, public ICanRemoved, public ICanUnlocked, public ICanAxelerated {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    bool AvailableForUse() const;  // it stands on the player's land
    bool IsInProgress() const;
    bool IsComplete() const;

    void Unlock(bool fast, Callback<> callbackOk = {}) override;
    void Axelerate() override;
    void AdvAxelerate() override;
    void Remove() override;

    void Activate() override;
    void Start() override;
    void OnEnable() override;
    void OneSecondUpdate() override;

 private:
    void PickLock(const Callback<>& callbackOk);
    void UseKey(const Callback<>& callbackOk);
    void Ask(bool withKey, const Callback<>& opened);
    Routine TurnKey();
    void Quicker();
    Routine Opening();
    void Opened();
    void SetWaitResponse(bool waits);
    void UpdateProduceAlerts();

    int _readyFor = 0;  // seconds
    std::optional<bool> _tellsReady;
    Ref<ProduceAlert> _produce_alert;
    bool _waitResponse = false;   // the server is asked, or it begins to open; taps do nothing
    bool _startPlayWait = false;  // it has been seen that the chest can be opened
};
