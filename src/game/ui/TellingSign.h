#pragma once

#include "game/ui/BaseElement.h"

// A sign on the main screen that only informs. A tap shows its tooltip for four seconds; a mouse shows it while it is over the
// sign.
class TellingSign : public BaseElement {
 public:
    void OnClick() final { TellAWhile(4); }
};
