#pragma once

#include "game/ui/BaseElement.h"

// A sign on the main screen that leads nowhere and only tells something. So a click tells it as well, and a finger that has gone
// leaves time to read.
class TellingSign : public BaseElement {
 public:
    void OnClick() final { TellAWhile(4); }
};
