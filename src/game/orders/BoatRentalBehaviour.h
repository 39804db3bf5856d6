#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"
#include "rules/Trips.h"

// The delivery boat: hired, it fetches a product of the player's choice, of which he then buys as much as he likes.
class BoatRentalBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    static BoatRentalBehaviour* Here();

    // Each ends with the request's answer; `done` hears only of success.
    void BeginFree(Callback<> done);
    void HireDelivery(int offer, Callback<> done);
    void StartDelivery(const std::string& product, Callback<> done);
    void RewardDelivery(int choice, Callback<> done);

    static void ShowOnStart();         // invites to the free hire, once a level
    void ShowDialogBoatRentalBegin();  // the guide brings the boat in

    void Start() override;
    void OnEnable() override { SetupState(true); }
    void OneSecondUpdate() override { SetupState(false); }
    void Activate() override;

 private:
    struct State {
        Trip trip;
        bool loaded;  // it brings something, or has brought it
        friend bool operator==(const State& one, const State& other) {
            return one.trip.phase == other.trip.phase && one.loaded == other.loaded;
        }
    };
    State WhereIsIt() const;
    void SetupState(bool anew);
    void Invite();

    bool _available = false;
    std::optional<State> _shown;
    std::optional<AttentionSign> _sign;
};
