#include "game/GameTest.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "game/core/Singleton.h"

GameTest::GameTest() : _faults(LoggedFaults()) {
    StepClock(true);
    ProgramRun::BeginAnew();
    Options::Current() = {};
    Files::SetDataFolder(folder.Path);
    Files::SetContentFolder(ContentFolder());
    _sink = AddLogSink([this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; });
}

GameTest::~GameTest() {
    EndBonds();
    World::Clear();
    RemoveLogSink(_sink);
    StepClock(false);
    EXPECT_EQ(LoggedFaults() - _faults, expectedFaults) << log;
}

void GameTest::Pass(double seconds) {
    for (double passed = 0; passed < seconds - 0.001; passed += 0.02) Frame();
}

bool GameTest::PassUntil(const std::function<bool()>& holds, double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.02) {
        if (holds()) return true;
        Frame();
    }
    return holds();
}

void GameTest::Frame() {
    RealWork::Wait(0.02);
    AdvanceClock(0.02);
    Http::Step();
    World::Frame(0.02f);
}
