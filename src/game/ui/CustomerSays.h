#pragma once

#include <string_view>

#include "engine/Object.h"
#include "engine/ui/Label.h"

// Somebody in a window who says something: he moves his lips for a moment and blinks. Its template is <CustomerSays/>.
class CustomerSays final : public Component {
 public:
    // By the customer's id: "gustav". What he says is a key of the texts; without one he is silent.
    void Say(std::string_view person, std::string_view key, Texts::Values values = {});
    void StandBefore(std::string_view back);  // until he says something else; else it is his own
    void OnEnable() override;

 private:
    void Speak();
    std::string _person;
};
