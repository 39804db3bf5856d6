#pragma once

#include <string_view>

#include "game/core/Callback.h"
#include "game/ui/ProductCells.h"

// A box to be filled with goods. An open one shows what it needs, a filled one is closed. A short tap on an open one describes
// the goods.
class BoxCell final : public ProductCell {
 public:
    Callback<> Click;  // called only for an open box

    void Show(const Consum& price, bool filled);
    void Select(bool selected);

    void OnClick() override;
    void OnShortTap() override;

 private:
    bool _filled = false;
};

// Redraws the button that fills a box. It is green only when the player has the goods, and shows a ticket if only that could
// fill the box.
void ShowFilling(Object& button, const Consum& price, std::string_view ticket);
