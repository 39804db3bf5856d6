#pragma once

#include <string>

#include "engine/ui/Label.h"
#include "game/ui/BaseElement.h"

// Shows the name and the description given to Init while it is held.
class UITooltipFull final : public BaseElement, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override;
    // The values are for the name.
    void Init(std::string_view keyName, std::string_view keyDesc, const Texts::Values& values = {});
    void OnLongTap() override;

 private:
    std::string _name, _desc;  // keys, as the language may change
    Texts::Values _values;
};
