#pragma once

#include "game/ui/BaseElement.h"
#include "records/Greenhouse.h"

// A place of a rating: who, how heavy, and what it brings.
class GreenhouseRatingElement final : public BaseElement {
 public:
    void Init(const Net::AuthResponse::VegetablesRatingPlace& place);
    void OnShortTap() override;

 private:
    std::string _product;
    std::int64_t _amount = 0;
};

// A row for each place; `content` keeps those that it had.
void ShowPlaces(Object& content, const std::vector<Net::AuthResponse::VegetablesRatingPlace>& places);
