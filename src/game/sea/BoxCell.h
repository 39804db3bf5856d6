#pragma once

#include <string>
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

// What fits on the button that fills a box: the ticket, where only that would help.
std::string IconToFillBox(const Consum& price, std::string_view ticket);
