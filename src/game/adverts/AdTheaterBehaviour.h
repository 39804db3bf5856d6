#pragma once

#include <optional>

#include "engine/Names.h"
#include "game/core/Callback.h"
#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"
#include "rules/Trips.h"

// The open-air theatre: an advert a present. Its star stands on the stage while there is one, takes a walk after each, and stays
// away when the day's are used up or none is to be had.
class AdTheaterBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    static const char* Performer();  // of the day: "lucas"
    // `starts` hears whether there is one. Then the reward is fetched, and shown by the window.
    void ShowAdv(float delay, Callback<bool> starts);

    void Start() override;
    void Update() override;
    void OneSecondUpdate() override;
    void OnEnable() override { _phase.reset(); }
    void Activate() override;

 private:
    bool MayPlay() const;      // by the theatre's own limits
    bool IsAvailable() const;  // also by what was watched elsewhere, and whether there is an advert
    void Complete(bool earned);
    Trip WhereIsTheStar() const;
    void Enter(const Trip& trip);

    Net::AuthResponse::Timer _outing;
    std::optional<Trip::Phase> _phase;
    Ref<Object> _arrow;
};

// The window, to start the show or to take its reward.
void OpenAdTheater();
void OpenAdTheater(const Net::AuthResponse::Consum& reward);
