#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"

struct E_ChangeLevel;

// The billboard with the leaders of the daily contest. It asks the server for them now and then, and shows a bubble when the
// player has won something in the last contest.
class DailyRatingBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;

    void Refresh(Callback<> done = {});
    void GetReward();
    Net::AuthResponse::Timer RefreshTimer() const;  // until the places may be loaded again

 private:
    void Redraw();
    void OnChangeLevel(const E_ChangeLevel& event);
    void OnNameChange() { Refresh(); }

    std::optional<AttentionSign> _sign;
    std::int64_t _refreshed = 0;
};
