#pragma once

#include "game/core/Callback.h"
#include "game/ui/BaseElement.h"

namespace Net::Static {
struct ProductData;
}

// A good that the player owns. A short tap tells what it is; windows in which one is chosen set `Click`.
class StorageElement final : public BaseElement {
 public:
    Callback<const Net::Static::ProductData&, StorageElement&> Click;

    void Init(const Net::Static::ProductData& product);
    void SetSelected(bool selected);
    const Net::Static::ProductData* Product() const { return _product; }

    void OnClick() override;
    void OnShortTap() override;

 private:
    const Net::Static::ProductData* _product = nullptr;
};
