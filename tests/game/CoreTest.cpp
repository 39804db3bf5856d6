#include "GameTest.h"
#include "game/core/EventManager.h"
#include "game/core/TickTimer.h"

namespace {

struct Rain {
    int drops;
};
struct Sun {};
struct Loud {
    static constexpr bool LogOnTriggered = true;
};

std::string heard;

struct Ear : Owner {
    explicit Ear(std::string name) : name(std::move(name)) {}
    void Hear(const Rain& rain) {
        heard += name;
        if (act) act();
    }
    void HearLoud(const Loud&) {}
    void See() { heard += "(" + name + ")"; }
    std::string name;
    std::function<void()> act;
};

struct EventManagerTest : GameTest {
    EventManagerTest() {
        heard.clear();
        for (Ear* ear : {&a, &b, &c}) EventManager::AddListener<&Ear::Hear>(ear);
    }
    std::string Trigger() {
        heard.clear();
        EventManager::TriggerEvent(Rain{3});
        return heard;
    }
    Ear a{"A"}, b{"B"}, c{"C"};
};

}  // namespace

TEST_F(EventManagerTest, CallsInOrderOfRegistrationAndEveryoneOnce) {
    EventManager::AddListener<&Ear::Hear>(&b);
    EXPECT_EQ(Trigger(), "ABC");
    EventManager::RemoveListener<&Ear::Hear>(&b);
    EXPECT_EQ(Trigger(), "AC");
    EventManager::AddListener<&Ear::Hear>(&b);
    EXPECT_EQ(Trigger(), "ACB");
    EventManager::TriggerEvent(Sun{});
    EXPECT_EQ(heard, "ACB") << "they hear only their own event";
    EventManager::AddListener<Sun, &Ear::See>(&a);
    EventManager::TriggerEvent(Sun{});
    EXPECT_EQ(heard, "ACB(A)");
}

TEST_F(EventManagerTest, DeliversToThoseWhoListenedWhenItBegan) {
    Ear late("L");
    a.act = [&] {
        EventManager::RemoveListener<&Ear::Hear>(&c);
        EventManager::AddListener<&Ear::Hear>(&late);
    };
    EXPECT_EQ(Trigger(), "ABC");
    EXPECT_EQ(Trigger(), "ABL");
}

TEST_F(EventManagerTest, SkipsWhatWasDestroyedByAnEarlierListener) {
    auto victim = std::make_unique<Ear>("V");
    auto removed = std::make_unique<Ear>("R");
    EventManager::AddListener<&Ear::Hear>(victim.get());
    EventManager::AddListener<&Ear::Hear>(removed.get());
    a.act = [&] {
        victim.reset();
        EventManager::RemoveListener<&Ear::Hear>(removed.get());
        removed.reset();
    };
    EXPECT_EQ(Trigger(), "ABC");
    a.act = {};
    EXPECT_EQ(Trigger(), "ABC");
}

TEST_F(EventManagerTest, AListenerThatThrowsEndsTheDeliveryAndNothingElse) {
    b.act = [] { throw std::runtime_error("wet"); };
    EXPECT_EQ(Trigger(), "AB");
    EXPECT_TRUE(Logged("wet"));
    b.act = {};
    EXPECT_EQ(Trigger(), "ABC");
}

TEST_F(EventManagerTest, OneShotsHearOneEvent) {
    Ear once("1");
    EventManager::AddListenerOnce<&Ear::Hear>(&once);
    EventManager::AddListenerOnce<&Ear::Hear>(&a);  // an ordinary listener stays one
    EXPECT_EQ(Trigger(), "ABC1");
    EXPECT_FALSE(EventManager::HasListener<&Ear::Hear>(&once));
    EXPECT_EQ(Trigger(), "ABC");
}

TEST_F(EventManagerTest, QueuedEventsComeInTheNextFrame) {
    EXPECT_FALSE(EventManager::QueueEvent(Sun{})) << "nobody listens";
    EXPECT_TRUE(EventManager::QueueEvent(Rain{1}));
    EXPECT_EQ(heard, "");
    Pass(0.04);
    EXPECT_EQ(heard, "ABC");
    EventManager::RemoveAll();
    EXPECT_EQ(Trigger(), "");
}

TEST_F(EventManagerTest, LoudEventsAreLoggedWhenSomebodyListens) {
    EventManager::TriggerEvent(Loud{});
    EXPECT_FALSE(Logged("triggered"));
    EventManager::AddListener<&Ear::HearLoud>(&a);
    EventManager::TriggerEvent(Loud{});
    EXPECT_TRUE(Logged("Loud triggered."));
}

// ---- timers

namespace {
struct Watch {
    TickTimer timer{1000};
    std::vector<std::int64_t> fired;
    Watch() { timer.Add<&Watch::Fire>(this); }
    void Fire(std::int64_t elapsed) { fired.push_back(elapsed); }
};
void WaitMilliseconds(int milliseconds) { World::Frame(float(milliseconds) / 1000); }
}  // namespace

TEST_F(GameTest, TickTimerFiresOnceAnIntervalWithTheWholeTime) {
    Watch watch;
    watch.timer.Start();
    for (int wait : {400, 599, 1, 500, 499}) WaitMilliseconds(wait), watch.timer.Tick();
    EXPECT_EQ(watch.fired, std::vector<std::int64_t>{1000});
    WaitMilliseconds(2401), watch.timer.Tick(), watch.timer.Tick();
    EXPECT_EQ(watch.fired, (std::vector<std::int64_t>{1000, 3400})) << "a long frame gives one call";

    watch.timer.Stop();
    WaitMilliseconds(5000), watch.timer.Tick();
    watch.timer.Start();
    WaitMilliseconds(999), watch.timer.Tick();
    EXPECT_EQ(watch.fired.size(), 2u) << "a whole interval must pass after a start";
    WaitMilliseconds(1), watch.timer.Tick();
    EXPECT_EQ(watch.fired.size(), 3u);
}

// ---- services

namespace {
struct Barn final : Singleton<Barn> {
    int awoken = 0;
    void AwakeSingleton() override { ++awoken; }
};
struct Window final : Sceneton<Window> {
    Window() { OwnerSceneName = "Main"; }
};
}  // namespace

TEST_F(GameTest, SingletonsLiveThroughScenesAndEndWithTheRun) {
    Scenes::Define({"One", [] {}, {}});
    Scenes::Define({"Main", [] {}, {}});
    Scenes::Load("One");
    Pass(0.04);
    Barn* barn = Barn::Instance();
    EXPECT_EQ(barn->awoken, 1);
    EXPECT_EQ(Window::Instance(), nullptr) << "it belongs to another scene";
    EXPECT_TRUE(Logged("You can't get access to \"(sceneton) "));

    Scenes::Load("Main");
    Pass(0.04);
    EXPECT_EQ(Barn::Instance(), barn);
    EXPECT_NE(Window::Instance(), nullptr);
    Scenes::Load("One");
    Pass(0.04);
    EXPECT_EQ(Window::Existing(), nullptr);

    World::Clear();
    EXPECT_EQ(Barn::Instance(), nullptr);
}
