#pragma once

#include <string>
#include <string_view>

#include "game/core/Callback.h"
#include "game/ui/ProductCells.h"

// A box that wants goods: open with what it asks for, closed once it has it. A short tap on an open one tells what that is.
class BoxCell final : public ProductCell {
 public:
    Callback<> Click;  // on an open one

    void Show(const ProjectUtils::Consum& price, bool filled);
    void Select(bool selected);

    void OnClick() override;
    void OnShortTap() override;

 private:
    bool _filled = false;
};

// How a box gets what it wants. Who lacks the goods is asked whether to buy them, or to use a ticket.
enum class BoxPayment { None, Goods, Bought, Ticket };

// Answers exactly once; nothing is taken yet. `missing` is what was bought.
void AskForBox(const ProjectUtils::Consum& price, std::string_view ticket,
               Callback<BoxPayment, const ProjectUtils::Consums& /*missing*/> answer);
// What fits on the button for it: the ticket, where only that would help.
std::string IconToFillBox(const ProjectUtils::Consum& price, std::string_view ticket);
