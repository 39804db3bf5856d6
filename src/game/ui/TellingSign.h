#pragma once

#include "game/ui/BaseElement.h"

// A sign on the main screen that only informs. A click also shows its tooltip, which stays for four seconds after a finger has
// tapped.
class TellingSign : public BaseElement {
 public:
    void OnClick() final { TellAWhile(4); }
};
