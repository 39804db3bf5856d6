#pragma once

#include <string>
#include <string_view>

#include "game/map/ViewAddons.h"

// The vegetable in a greenhouse or on a stand, and its weight.
class GreenhouseView final : public ViewAddon {
 public:
    void SetVegetableState(bool active);
    void SetParam(std::string_view skin, std::string_view anim, float scale, float weight);
    void SetWeight(float weight);  // grams
    // For stands: the kind of vegetable, and the best one that the farm's owner has ever grown.
    std::string VegetableId() const;
    void ShowBest();
    void Read(const AddonParts& parts) override;
    void Awake() override;
    void AfterInit() override;

 private:
    void ShowWeight();
    Ref<Object> _vegetable;
    Ref<WorldText> _weight;
    float _weightCount = 0;
};
