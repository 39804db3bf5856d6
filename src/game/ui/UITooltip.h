#pragma once

#include <string>

#include "engine/ui/Label.h"
#include "game/ui/BaseElement.h"

// A widget that shows a name and a description while the player holds it.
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
