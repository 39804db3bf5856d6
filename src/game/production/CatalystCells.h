#pragma once

#include <vector>

#include "game/ui/DefaultElement.h"

// A reel of the catalyst: it runs through pictures of possible products and stops at the one that is offered. That one can be
// tapped then.
class AcceleratedElement final : public DefaultElement {
 public:
    // Without a product the reel stays covered.
    void Accelerate(int index, const ProductData* product, std::vector<const ProductData*> candidates, bool skipAnimation);
    void OnClick() override;
    void OnShortTap() override;

 protected:
    void InitOnCreate() override;
    void OnHidden() override;

 private:
    void Stop();
    std::vector<Image*> _pictures;
    bool _interactable = false;
};

// A product that the catalyst is speeding up, and for how much longer.
class CatalystElement final : public Component {
 public:
    void Init(const Net::Static::ProductData& product);
    void UpdateTime();

 private:
    std::string _product;
};
