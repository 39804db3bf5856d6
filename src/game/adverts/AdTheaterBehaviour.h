#pragma once

#include <optional>

#include "engine/Names.h"
#include "game/core/Callback.h"
#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"
#include "rules/Trips.h"

// The open-air theatre, where the player gets a gift for each advert. The performer stands on the stage while an advert can be
// watched, goes for a walk after each one, and stays away when today's limit is reached or no advert is available.
class AdTheaterBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    static std::size_t Show();       // today's: 0 to 6
    static const char* Performer();  // today's, for example "lucas"
    // Shows an advert. `starts` gets whether there is one. Afterwards the reward is requested and shown in the window.
    void ShowAdv(float delay, Callback<bool> starts);

    void Start() override;
    void Update() override;
    void OneSecondUpdate() override;
    void OnEnable() override { _phase.reset(); }
    void Activate() override;

 private:
    bool MayPlay() const;      // by the theatre's own limits
    bool IsAvailable() const;  // also by the limit for all adverts, and whether one is loaded
    void Complete(bool earned);
    void OnNewDay();
    Trip WhereIsTheStar() const;
    void Enter(const Trip& trip);

    Net::AuthResponse::Timer _outing;
    std::optional<Trip::Phase> _phase;
    Ref<Object> _arrow;
};

// Open the theatre's window: to start the show, or to take its reward.
void OpenAdTheater();
void OpenAdTheater(const Net::AuthResponse::Consum& reward);
