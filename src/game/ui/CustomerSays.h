#pragma once

#include <string_view>

#include "engine/Object.h"
#include "engine/ui/Label.h"

// A person in a window who says something: their lips move for a moment, and they blink. The template is <CustomerSays/>.
class CustomerSays final : public Component {
 public:
    // `person` is the customer's id, such as "gustav", `key` that of the text. Without a key the person is silent.
    void Say(std::string_view person, std::string_view key, Texts::Values values = {});
    void StandBefore(std::string_view back);  // another background than the person's own, until the next Say
    void OnEnable() override;

 private:
    void Speak();
    std::string _person;
};
