#pragma once

#include <string_view>

#include "game/map/ViewAddons.h"

// What grows in a greenhouse or lies on its stand, and what it weighs.
class GreenhouseView final : public ViewAddon {
 public:
    void SetVegetableState(bool active);
    void SetParam(std::string_view skin, std::string_view anim, float scale, float weight);
    void SetWeight(float weight);  // grams
    void Read(const AddonParts& parts) override;
    void Awake() override;

 private:
    void ShowWeight();
    Ref<Object> _vegetable;
    Ref<WorldText> _weight;
    float _weightCount = 0;
};
