#pragma once

#include "PlayedTest.h"
#include "base/Clock.h"
#include "game/map/GameUI.h"

// What the tests of the submarine and of the lighthouse's truck share.
class SeaTest : public PlayedTest {
 protected:
    // Advances the clock in steps, because the server ends a session that is silent for ten minutes.
    void PassTime(std::int64_t seconds) {
        for (; seconds > 0; seconds -= 100) {
            AdvanceClock(double(std::min<std::int64_t>(100, seconds)));
            Wait(1.5f);
            UntilAnswered();
        }
    }
    // The signs that are shown on a button of the main screen, such as " Box Sign".
    static std::string SignsOn(const char* button) {
        std::string signs;
        for (const char* sign : {"Badge", "Box", "Sign", "Countdown"})
            if (GameUI::Here()->Host().Need(button).Need(sign).Active()) signs += std::string(" ") + sign;
        return signs;
    }
};
