#pragma once

#include <optional>
#include <string_view>

#include "engine/Routine.h"
#include "game/map/BuildingBehaviour.h"
#include "game/production/ToolTargets.h"

class ProduceAlert;

// A chest with a lock. Picking the lock takes some time, and then a tap takes the contents. A golden key does both at once.
class ChestBehaviour final : public BuildingBehaviour, public ICanRemoved, public ICanUnlocked, public ICanAxelerated {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    bool AvailableForUse() const;  // whether it stands on the player's land
    bool IsInProgress() const;
    bool IsComplete() const;

    void Unlock(bool fast, Callback<> callbackOk = {}) override;
    void Axelerate() override;
    void AdvAxelerate() override;
    void Remove() override;

    void Activate() override;
    void ActivateOnLandForSale() override { Activate(); }
    void Start() override;
    void OnEnable() override;
    void OneSecondUpdate() override;

 private:
    void PickLock(const Callback<>& callbackOk);
    void UseKey(const Callback<>& callbackOk);
    void Ask(bool withKey, const Callback<>& opened);
    Routine TurnKey();
    void Accelerated();
    Routine Opening();
    void Opened();
    void SetWaitResponse(bool waits);
    void UpdateProduceAlerts();

    int _readyFor = 0;  // seconds for which the player has been able to take its contents
    std::optional<bool> _tellsReady;
    Ref<ProduceAlert> _produce_alert;
    bool _waitResponse = false;   // the server is being asked, or the chest is about to open; taps do nothing
    bool _startPlayWait = false;  // OnEnable has already shown that the chest can be opened
};
