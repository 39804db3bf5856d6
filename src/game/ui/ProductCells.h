#pragma once

#include "game/ui/BaseElement.h"
#include "records/Consum.h"

// Cells that show a product and whether the player has enough of it. A short tap tells what it is, a click leads to where it is
// made.
class ProductCell : public BaseElement {
 public:
    const Net::Static::ProductData* Product() const { return _product; }
    bool Lacks() const { return _lacks; }  // the player has too little of it

    void OnClick() override;
    void OnShortTap() override;

 protected:
    bool IsMoney() const;                                    // which comes from everywhere
    bool Take(std::string_view productId, const char* who);  // finds the product, shows its icon and the cell
    std::shared_ptr<const Net::Static::Static> _static;
    const Net::Static::ProductData* _product = nullptr;  // in _static
    bool _lacks = false;
};

// "3/5", red while too little is there; within the window that sells what is missing only the missing amount.
class NeedElement final : public ProductCell {
 public:
    void Init(const Consum& consum, bool buyItem = false);
    void ReInit();  // after a change of the stock
    void OnClick() override;

 private:
    void UpdateCounter();
    Consum _consum;
    bool _buyItem = false;
};

class OrderElement final : public ProductCell {
 public:
    void Init(const Consum& consum);
};

// The icon alone.
class LastElement final : public ProductCell {
 public:
    void Init(std::string_view productId);
};
