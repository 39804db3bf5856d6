#pragma once

#include <string>

#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"

class ProduceAlert;
struct E_ChangeTotalConsum;

// A building site: counts down, can be sped up, and when it is ready the player pays the materials and it becomes the building.
class BuildsiteBehaviour final : public BuildingBehaviour, public ICanAxelerated {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    bool IsInProgress() const { return State() == BuildingBehaviourState::IsProgress; }
    bool IsComplete() const { return State() == BuildingBehaviourState::IsComplete; }
    bool CheckUpgradeAvailability() const;  // the player has the materials
    void EndBuild();                        // opens the window that asks for them

    void Axelerate() override;
    void AdvAxelerate() override;

    void Activate() override;
    void Click(const Net::Static::ProductData* product = nullptr) override;
    void Start() override;
    void OneSecondUpdate() override;
    void Destroy() override;

 private:
    void Quicker();  // call it when the time has been shortened
    void UpdateState();
    void SetReadyState();
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change);
    void FlyBaloons();
    void Finish(const Consums& price);
    void Send();
    void WaitAgain();

    Ref<ProduceAlert> _alert;  // its one bubble says that the building can be finished
    std::string _kind;         // the kind that it becomes
    std::int64_t _before = 0;  // how many others of that kind stand or are under way; the price depends on it
    Consums _price;            // the player has already paid it while the balloons fly
    bool _sends = false;       // the balloons fly; after that the server is asked
    bool _isReady = false;     // it looks finished
    bool _endStage = false;    // it is being finished: taps do nothing
};
