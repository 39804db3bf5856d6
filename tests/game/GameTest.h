#pragma once

#include <gtest/gtest.h>

#include "TempFolder.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "game/core/Singleton.h"

// A run of the game without a window, on a clock that is as fast as the test. What was logged stands in `log`; a test in which a
// fault was logged fails unless it says so.
class GameTest : public testing::Test, public Owner {
 protected:
    GameTest() {
        StepClock(true);
        ProgramRun::BeginAnew();
        Options::Current() = {};
        Files::SetDataFolder(folder.Path);
        Files::SetContentFolder(ContentFolder());
        _sink = AddLogSink([this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; });
    }
    ~GameTest() override {
        EndBonds();
        World::Clear();
        RemoveLogSink(_sink);
        StepClock(false);
        EXPECT_EQ(LoggedFaults() - _faults, expectedFaults) << log;
    }
    void Pass(double seconds) {
        for (double passed = 0; passed < seconds - 0.001; passed += 0.02) Frame();
    }
    bool PassUntil(const std::function<bool()>& holds, double seconds = 30) {
        for (double passed = 0; passed < seconds; passed += 0.02) {
            if (holds()) return true;
            Frame();
        }
        return holds();
    }
    void Frame() {
        RealWork::Wait(0.02);
        AdvanceClock(0.02);
        Http::Step();
        World::Frame(0.02f);
    }
    bool Logged(std::string_view text) const { return log.find(text) != log.npos; }

    TempFolder folder;
    std::string log;
    int expectedFaults = 0;

 private:
    int _sink = 0, _faults = LoggedFaults();
};
