#pragma once

#include <string_view>

#include "game/core/Callback.h"
#include "game/ui/ProductCells.h"

// A box that wants goods: open with what it asks for, closed once it has it. A short tap on an open one tells what that is.
class BoxCell final : public ProductCell {
 public:
    Callback<> Click;  // on an open one

    void Show(const Consum& price, bool filled);
    void Select(bool selected);

    void OnClick() override;
    void OnShortTap() override;

 private:
    bool _filled = false;
};

// The button that fills a box. It is green only when the player has the goods, and bears the ticket where only that would help.
void ShowFilling(Object& button, const Consum& price, std::string_view ticket);
