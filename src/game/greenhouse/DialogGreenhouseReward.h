#pragma once

#include <optional>

#include "game/greenhouse/GreenhouseWindow.h"
#include "records/Greenhouse.h"

// Shows what a vegetable has earned: at the harvest, with the rewards of its ratings, or later, if only a rating has ended.
class DialogGreenhouseReward final : public GreenhouseWindow {
 public:
    using RatingReward = Net::AuthResponse::ReciveVegetablesRatingPlace;

    void Activate(GreenhouseBehaviour& greenhouse);
    void Activate(const RatingReward& reward);  // does nothing if the reward has been collected meanwhile

    void Awake() override;
    void OnEnable() override {}  // the base would close the window, because the vegetable is done

 protected:
    void RedrawOneSecond() override;

 private:
    void Redraw(const std::string& vegetable, double weight);
    void ShowRecord(const std::string& vegetable, double weight);
    void ShowPlace(const char* block, const std::optional<RatingReward>& reward);
    void ButtonGetRewardClick();

    std::optional<RatingReward> _local, _season;
};
