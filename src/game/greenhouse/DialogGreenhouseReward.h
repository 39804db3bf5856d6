#pragma once

#include <optional>

#include "game/greenhouse/GreenhouseWindow.h"
#include "records/Greenhouse.h"

// What a vegetable has earned: at its harvest, with the places of its ratings; or later, when only a rating has ended.
class DialogGreenhouseReward final : public GreenhouseWindow {
 public:
    using RatingReward = Net::AuthResponse::ReciveVegetablesRatingPlace;

    void Activate(GreenhouseBehaviour& greenhouse);
    void Activate(const RatingReward& reward);  // not shown when it was taken meanwhile

    void Awake() override;
    void OnEnable() override {}  // its vegetable is done, so it must not close for that

 protected:
    void RedrawOneSecond() override;

 private:
    void Redraw(const std::string& vegetable, double weight);
    void ShowRecord(const std::string& vegetable, double weight);
    void ShowPlace(const char* block, const std::optional<RatingReward>& reward);
    void ButtonGetRewardClick();

    std::optional<RatingReward> _local, _season;
};
