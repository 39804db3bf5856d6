#pragma once

#include "game/ui/BaseElement.h"
#include "records/Consum.h"

// Cells that show a product and whether the player has enough of it. A short tap describes it, a click leads to where it is
// made.
class ProductCell : public BaseElement {
 public:
    const Net::Static::ProductData* Product() const { return _product; }
    bool Lacks() const { return _lacks; }  // the player has too little of it

    void OnClick() override;
    void OnShortTap() override;

 protected:
    bool IsMoney() const;                                    // coins or rubies, which are not made anywhere
    bool Take(std::string_view productId, const char* who);  // finds the product, shows its icon and the cell
    std::shared_ptr<const Net::Static::Static> _static;
    const Net::Static::ProductData* _product = nullptr;  // in _static
    bool _lacks = false;
};

// Shows "3/5", in red while the player has too little. With `buyItem`, in the window that sells missing goods, it shows only
// the missing amount.
class NeedElement final : public ProductCell {
 public:
    void Init(const Consum& consum, bool buyItem = false);
    void ReInit();  // updates the amount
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

// Shows only the icon.
class LastElement final : public ProductCell {
 public:
    void Init(std::string_view productId);
};
