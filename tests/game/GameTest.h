#pragma once

#include <gtest/gtest.h>

#include "TempFolder.h"
#include "base/Owner.h"

// Runs the game without a window, on a clock that runs as fast as the test. `log` holds everything that was logged. The test
// fails unless exactly `expectedFaults` faults were logged.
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
