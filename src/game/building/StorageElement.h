#pragma once

#include "game/core/Callback.h"
#include "game/ui/BaseElement.h"

namespace Net::Static {
struct ProductData;
}

// A cell for a product that the player owns. A short tap shows its description. Windows in which the player chooses one set
// `Click`.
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
