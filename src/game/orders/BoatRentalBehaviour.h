#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"
#include "rules/Trips.h"

// The delivery boat. The player hires it and sends it for a product; when it is back, they choose how much of it to buy.
class BoatRentalBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    static BoatRentalBehaviour* Here();

    // These ask the server. If it agrees, the boat's window closes, and after a hire the next one opens.
    void BeginFree();
    void HireDelivery(int offer);
    void StartDelivery(const std::string& product);
    void RewardDelivery(int choice);

    static void ShowOnStart();  // offers the free first hire, at most once per level
    // Lets the boat arrive for the first time, then offers the free hire; called by the guide.
    void ShowDialogBoatRentalBegin();

    void Start() override;
    void OnEnable() override { SetupState(true); }
    void OneSecondUpdate() override { SetupState(false); }
    void Activate() override;

 private:
    struct State {
        Trip trip;
        bool loaded;  // the product is on board
        friend bool operator==(const State& one, const State& other) {
            return one.trip.phase == other.trip.phase && one.loaded == other.loaded;
        }
    };
    State WhereIsIt() const;
    void SetupState(bool anew);
    void Invite();

    bool _available = false;
    Net::AuthResponse::Timer _firstArrival;  // not started if the boat was there when the player came to the farm
    std::optional<State> _shown;
    std::optional<AttentionSign> _sign;
};
