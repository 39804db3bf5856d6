#pragma once

#include <vector>

#include "game/ui/DefaultElement.h"

// A reel of the catalyst: the pictures of what it might be run through until it stops at its product, which then can be tapped.
class AcceleratedElement final : public DefaultElement {
 public:
    // Without a product it stays covered.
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

// A product that the catalyst makes quicker now, and for how long.
class CatalystElement final : public Component {
 public:
    void Init(const Net::Static::ProductData& product);
    void UpdateTime();

 private:
    std::string _product;
};
