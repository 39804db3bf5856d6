#pragma once

#include <string>

#include "engine/ui/Label.h"
#include "game/ui/BaseElement.h"

// Held, it tells a name and a description that code gives it.
class UITooltipFull final : public BaseElement, public IFromTemplate {
 public:
    void Read(const Attributes& attributes) override;
    void Init(std::string_view keyName, std::string_view keyDesc, const Texts::Values& values = {});  // the values fill the name
    void OnLongTap() override;

 private:
    std::string _name, _desc;  // keys: the language may change meanwhile
    Texts::Values _values;
};
