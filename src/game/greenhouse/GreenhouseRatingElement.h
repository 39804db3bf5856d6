#pragma once

#include "game/ui/BaseElement.h"
#include "records/Greenhouse.h"

// A row of a rating: the player, the weight and the reward.
class GreenhouseRatingElement final : public BaseElement {
 public:
    void Init(const Net::AuthResponse::VegetablesRatingPlace& place);
    void OnShortTap() override;

 private:
    std::string _product;
    std::int64_t _amount = 0;
};

// Fills `content` with a row for each place. Rows that are there already are used again.
void ShowPlaces(Object& content, const std::vector<Net::AuthResponse::VegetablesRatingPlace>& places);
