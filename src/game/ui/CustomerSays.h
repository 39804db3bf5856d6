#pragma once

#include <string_view>

#include "engine/Object.h"
#include "engine/ui/Label.h"

// With which face a sentence is said: a brief question is astonishment, a long one is thought. "" is the everyday face.
std::string_view FaceFor(std::string_view words);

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
