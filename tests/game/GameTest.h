#pragma once

#include <gtest/gtest.h>

#include "TempFolder.h"
#include "base/Owner.h"

// A run of the game without a window, on a clock that is as fast as the test. What was logged stands in `log`; a test in which a
// fault was logged fails unless it says so.
class GameTest : public testing::Test, public Owner {
 protected:
    GameTest();
    ~GameTest() override;
    void Pass(double seconds);
    bool PassUntil(const std::function<bool()>& holds, double seconds = 30);
    void Frame();
    bool Logged(std::string_view text) const { return log.find(text) != log.npos; }

    TempFolder folder;
    std::string log;
    int expectedFaults = 0;

 private:
    int _sink, _faults;
};
