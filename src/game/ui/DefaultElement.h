#pragma once

#include "game/core/Callback.h"
#include "game/ui/BaseElement.h"
#include "records/Consum.h"

namespace Net::Static {
struct BuildData;
struct ProductData;
}  // namespace Net::Static

// A product or a kind of building with its icon and amount. A short tap describes it. A click leads to where it is made, if
// there is such a place.
class DefaultElement : public BaseElement {
 public:
    using ProductData = Net::Static::ProductData;
    using BuildData = Net::Static::BuildData;

    Callback<const ProductData&> Click;

    const ProductData* Product() const { return _product; }
    const BuildData* Build() const { return _building; }
    void SetGoToProduceProduct(bool goes) { _goToProduceProduct = goes; }

    // An unknown id changes nothing.
    virtual void Init(const Consum& consum, std::string_view replaceTextCount = {});
    void InitProduct(const Consum& consum, std::string_view replaceTextCount = {});
    void InitBuild(const Consum& consum, std::string_view replaceTextCount = {});
    void InitProduct(const ProductData& product);
    void InitBuild(const BuildData& building);
    void Clear();

    void OnClick() override;
    void OnShortTap() override;

 protected:
    const ProductData* _product = nullptr;  // rows of the configuration that _static keeps alive
    const BuildData* _building = nullptr;
    std::shared_ptr<const Net::Static::Static> _static;
    bool _goToProduceProduct = true;
};
