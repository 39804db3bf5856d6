#include <gtest/gtest.h>

#include "engine/World.h"

#include <thread>

#include "base/Log.h"
#include "engine/Routine.h"
#include "engine/Tween.h"

namespace {
struct WorldTest : testing::Test {
    int faults = LoggedFaults();
    void TearDown() override {
        World::Clear();
        EXPECT_EQ(LoggedFaults(), faults);
    }
    static void Frames(int count, float seconds = 0.02f) {
        for (int i = 0; i < count; ++i) World::Frame(seconds);
    }
};

std::vector<std::string> steps;
struct Teller : Component {
    void Awake() override { steps.push_back("awake"); }
    void OnEnable() override { steps.push_back("enable"); }
    void Start() override { steps.push_back("start"); }
    void Update() override { steps.push_back("update"); }
    void OnDisable() override { steps.push_back("disable"); }
    void OnDestroy() override { steps.push_back("destroy"); }
};

TEST_F(WorldTest, AComponentLivesThroughItsStepsInOrder) {
    steps.clear();
    Object& object = Object::Make("thing");
    Ref<Teller> teller = object.Add<Teller>();
    Frames(1);
    object.SetActive(false);
    Frames(1);
    object.SetActive(true);
    Frames(1);
    object.Destroy();
    EXPECT_TRUE(teller);
    Frames(1);
    EXPECT_FALSE(teller);
    EXPECT_EQ(steps, (std::vector<std::string>{"awake", "enable", "start", "update", "disable", "enable", "update", "update",
                                               "disable", "destroy"}));
}

struct Seeker : Component {
    Object* found = nullptr;
    void Awake() override { found = Host().Find("leaf"); }
};

TEST_F(WorldTest, PartsOfAnAssemblyAwakeTogetherWhenAllExist) {
    Seeker* seeker;
    {
        Assembly assembly;
        Object& root = Object::Make("root");
        seeker = &root.Add<Seeker>();
        Object::Make("leaf", &Object::Make("twig", &root));
    }
    ASSERT_TRUE(seeker->found);
    EXPECT_EQ(seeker->found->Name, "leaf");
}

// Windows fill their lists anew in one go, and then look for the new rows.
TEST_F(WorldTest, ADestroyedObjectIsNoLongerFound) {
    class Cell final : public Component {};
    Object& list = Object::Make("list");
    Object::Make("wheat", &list).Add<Cell>();
    list.DestroyChildren();
    EXPECT_FALSE(list.Find("wheat"));
    EXPECT_FALSE(list.GetInChildren<Cell>());
    Object& added = Object::Make("wheat", &list);
    EXPECT_EQ(list.Find("wheat"), &added);
    const Cell& cell = added.Add<Cell>();
    EXPECT_EQ(list.GetInChildren<Cell>(), &cell);
    EXPECT_EQ(list.AllInChildren<Cell>().size(), 1u);
}

TEST_F(WorldTest, PlacesFollowTheParentAndSurviveReparenting) {
    Object& parent = Object::Make("parent");
    Object& child = Object::Make("child", &parent);
    parent.SetPosition({10, 0, 3});
    parent.SetScale(2);
    child.SetPosition({1, 1, 1});
    EXPECT_EQ(child.WorldPosition(), (Vec3{12, 2, 4}));
    child.SetParent(nullptr, true);
    EXPECT_EQ(child.Position(), (Vec3{12, 2, 4}));
}

Routine Count(int& n, bool& cleaned) {
    struct Cleaner {
        bool& flag;
        ~Cleaner() { flag = true; }
    } cleaner{cleaned};
    for (;; ++n) co_await NextFrame();
}
Routine Outer(int& n) {
    co_await Seconds(0.1f);
    ++n;
    auto inner = [](int& n) -> Routine {
        co_await NextFrame();
        n += 10;
    };
    Routine wait = inner(n);
    co_await wait;
    n += 100;
}

TEST_F(WorldTest, RoutinesWaitNestAndEndWithTheirOwner) {
    int frames = 0, steps = 0;
    bool cleaned = false;
    Object& object = Object::Make("owner");
    StartRoutine(object, Count(frames, cleaned));
    StartRoutine(object, Outer(steps));
    Frames(4);
    EXPECT_EQ(frames, 4);
    EXPECT_EQ(steps, 0);
    Frames(3);
    EXPECT_EQ(steps, 111);
    object.Destroy();
    Frames(2);
    EXPECT_TRUE(cleaned);
    EXPECT_EQ(frames, 8);
}

TEST_F(WorldTest, DelayedCallsGoOnWhileInactiveAndCanBeCancelledByName) {
    std::string called;
    Object& object = Object::Make("thing");
    auto& component = object.Add<Seeker>();
    component.Invoke("b", 0.05f, [&] { called += "b"; });
    component.Invoke("a", 0.03f, [&] { called += "a"; });
    component.Invoke("c", 0.03f, [&] { called += "c"; });
    component.CancelInvoke("c");
    object.SetActive(false);
    Frames(1, 0.1f);
    EXPECT_EQ(called, "ab");
}

TEST_F(WorldTest, TweensLoopSwingAndReport) {
    Object& object = Object::Make("thing");
    int ends = 0;
    MoveYTo(object, 10, 1).SetEase(Ease::Linear).SetLoops(2, LoopType::Yoyo).OnComplete([&] { ++ends; });
    Frames(1, 0.5f);
    EXPECT_FLOAT_EQ(object.Position().y, 5);
    Frames(1, 0.75f);
    EXPECT_FLOAT_EQ(object.Position().y, 7.5f);
    Frames(1, 5);
    EXPECT_FLOAT_EQ(object.Position().y, 0);
    EXPECT_EQ(ends, 1);
}

TEST_F(WorldTest, ASequenceRunsItsTweensInOrderAndRepeatsThem) {
    Object& object = Object::Make("thing");
    std::string told;
    Sequence& sequence = Tweens::NewSequence(object);
    sequence.Append(MoveTo(object, {10, 0}, 1).SetEase(Ease::Linear))
        .AppendInterval(1)
        .Append(MoveYTo(object, 4, 1).SetEase(Ease::Linear));
    sequence.InsertCallback(1.5f, [&] { told += "!"; });
    sequence.SetLoops(2).OnComplete([&] { told += "."; });
    Frames(1, 0.5f);
    EXPECT_EQ(object.Position(), (Vec3{5, 0}));
    Frames(1, 2);
    EXPECT_EQ(object.Position(), (Vec3{10, 2}));
    Frames(1, 1);
    EXPECT_EQ(object.Position(), (Vec3{5, 0}));
    Frames(1, 9);
    EXPECT_EQ(object.Position(), (Vec3{10, 4}));
    EXPECT_EQ(told, "!!.");
}

TEST_F(WorldTest, ASceneWaitsForPermissionAndKeptObjectsStay) {
    Scenes::Define({"One", [] { Object::Make("one"); }, {}});
    Scenes::Define({"Two", [] { Object::Make("two"); }, [](auto progress) { progress(1); }});
    Scenes::Load("One");
    Frames(1);
    Object::Make("kept").KeepAcrossScenes();
    auto load = Scenes::LoadInBackground("Two", false);
    for (int i = 0; i < 2000 && load->Progress < 0.9f; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(1))) Frames(1);
    EXPECT_FLOAT_EQ(load->Progress, 0.9f);
    EXPECT_EQ(Scenes::ActiveName(), "One");
    load->AllowActivation = true;
    Frames(1);
    EXPECT_TRUE(load->IsDone);
    ASSERT_EQ(World::Roots().size(), 2u);
    EXPECT_EQ(World::Roots()[0]->Name, "kept");
    EXPECT_EQ(World::Roots()[1]->Name, "two");
}
}  // namespace
