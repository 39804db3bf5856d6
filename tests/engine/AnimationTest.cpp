#include <gtest/gtest.h>

#include <fstream>

#include "TempFolder.h"
#include "engine/draw/Animation.h"
#include "engine/draw/SpriteData.h"

namespace {

struct AnimationTest : testing::Test {
    TempFolder folder;
    AnimationPlayer player;
    void SetUp() override {
        for (const char* id : {"body", "arm", "glove"}) Sprites::Add(id, Picture(10, 10), {5, 0});
        std::ofstream(folder.Path + "/man.json") << R"({
            "parts": {"arm": {"sprite": "arm", "parent": "body", "at": [10, 20], "pivot": [0, 0], "order": -1}, "body": {"sprite": "body", "at": [0, 10]}},
            "skins": {"winter": {"arm": "glove"}},
            "animations": {"wave": {"length": 2, "tracks": {"body": {"move": [[0, 0, 0], [1, 8, 0], [2, 0, 0]], "turn": [[0, 90]]}, "arm": {"sprite": [[0, "arm"], [1, "glove"]]}}},
                           "fall": {"length": 0.5, "loop": false, "tracks": {"body": {"alpha": [[0, 1], [0.5, 0]]}}}}})";
        OpenAnimations(folder.Path);
        ASSERT_TRUE(player.Load("man"));
    }
    void TearDown() override { Sprites::Clear(); }
    std::vector<AnimationPlayer::Part> Pose() {
        std::vector<AnimationPlayer::Part> parts;
        player.Pose(parts);
        return parts;
    }
};

TEST_F(AnimationTest, PartsFollowTheirParent) {
    auto parts = Pose();
    ASSERT_EQ(parts.size(), 2u);
    EXPECT_EQ(parts[0].sprite->id, "arm") << "the lower order is drawn first";
    EXPECT_EQ(parts[0].place({0, 0}), (Vec2{10, 20}));
    EXPECT_EQ(parts[1].place({5, 0}), (Vec2{0, 10})) << "without a pivot, its front pixel";
    player.Play("wave");
    player.Step(1);
    parts = Pose();
    Vec2 arm = parts[0].place({0, 0});  // body at (8, 10), turned to the left: the arm's (10, 10) becomes (-10, 10)
    EXPECT_NEAR(arm.x, -2, 1e-4f);
    EXPECT_NEAR(arm.y, 20, 1e-4f);
    EXPECT_EQ(parts[0].sprite->id, "glove") << "a track may change the sprite";
    EXPECT_TRUE(player.SetSkin("winter"));
    EXPECT_FALSE(player.SetSkin("summer"));
}

TEST_F(AnimationTest, CallsBackAtTheEndOfEachPass) {
    int passes = 0;
    EXPECT_EQ(player.Duration("wave"), 2);
    EXPECT_EQ(player.Duration("nothing"), 0);
    player.Play("wave", {.loop = true, .from = 0.5f, .onPass = [&] { ++passes; }});
    for (int i = 0; i < 30; ++i) player.Step(0.1f);
    EXPECT_EQ(passes, 2) << "after one second and after three";
    player.Play("fall", {.loop = player.Loops("fall"), .onPass = [&] { player.Play("wave"); }});
    player.Step(1);
    EXPECT_EQ(player.Playing(), "wave") << "the end may start something else";
    player.Play("fall", {.loop = false, .from = 1});
    player.Step(0);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_TRUE(Pose().empty()) << "the end pose is fully faded";
}

}  // namespace
