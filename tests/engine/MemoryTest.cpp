#include <gtest/gtest.h>

#include <malloc.h>

#include "base/Signal.h"
#include "engine/Routine.h"
#include "engine/Tween.h"
#include "engine/World.h"

namespace {
struct Hen : Component {
    int steps = 0;
    void Start() override {
        ScaleTo(Host(), 2, 0.5f).SetLoops(-1, LoopType::Yoyo);
        StartRoutine(*this, Walk());
        Invoke("lay", 60, [this] { ++steps; });
    }
    void Update() override { ++steps; }
    Routine Walk() {
        for (;;) {
            co_await Seconds(0.1f);
            ++steps;
        }
    }
};
}  // namespace

TEST(Memory, StaysFlatWhileThingsComeAndGo) {
    Object& yard = Object::Make("yard");
    auto minute = [&] {
        for (int frame = 0; frame < 3000; ++frame) {
            for (int i = 0; i < 4; ++i) Object::Make("hen", &yard).Add<Hen>();
            if (frame % 50 == 49) yard.DestroyChildren();
            World::Frame(0.02f);
        }
        World::Frame(0.02f);
        return mallinfo2().uordblks;
    };
    minute();
    const auto before = minute(), after = minute();
    EXPECT_LE(after, before + 4096);
    World::Clear();
}

TEST(Memory, ASignalThatIsNeverRaisedForgetsListenersThatAreGone) {
    Signal<> languageChanged;
    const auto held = std::make_shared<int>();
    for (int i = 0; i < 1000; ++i) {
        Owner window;
        languageChanged.Listen(window, [held] {});
    }
    EXPECT_LT(held.use_count(), 10);
}
