#pragma once

#include <optional>

#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "records/Consum.h"

struct E_ChangeLevel;

// The billboard: who leads the contest of the day. It asks the server now and then, and waves when the last contest has brought
// the player something.
class DailyRatingBehaviour final : public BuildingBehaviour {
 public:
    using BuildingBehaviour::BuildingBehaviour;

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;

    void Refresh(Callback<> done = {});
    void GetReward();
    Net::AuthResponse::Timer RefreshTimer() const;  // until the places may be asked for again

 private:
    void Redraw();
    void OnChangeLevel(const E_ChangeLevel& event);
    void OnNameChange() { Refresh(); }

    std::optional<AttentionSign> _sign;
    std::int64_t _refreshed = 0;
};
