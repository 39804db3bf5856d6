#include "engine/ui/Figure.h"

#include <fstream>

#include "TempFolder.h"
#include "UiTest.h"

namespace {

struct FigureTest : UiTest {
    TempFolder folder;
    FigureTest() {
        Sprites::Add("small", Picture(10, 10), {5, 0});
        Sprites::Add("large", Picture(40, 20), {20, 0});
        std::ofstream(folder.Path + "/plant.json") << R"({
            "parts": {"body": {"sprite": "small"}, "leaf": {"parent": "body", "on": [1, 0.5]}},
            "skins": {"grown": {"body": "large"}},
            "animations": {"sway": {"length": 1, "loop": false, "tracks": {"body": {"move": [[0, 0, 0], [1, 8, 0]]}}}}})";
        OpenAnimations(folder.Path);
    }
    ~FigureTest() override { OpenAnimations(""); }
};

TEST_F(FigureTest, ChildrenRideOnItsPartsInEverySkin) {
    Object& made =
        Build(R"(<Object><Figure animation="plant" width="100" height="60"><Image name="Fly" on="leaf"/></Figure></Object>)");
    Figure& figure = made.Need<Figure>("Figure");
    Object& fly = made.Need("Fly");
    EXPECT_EQ(fly.Position().xy(), (Vec2{5, -25})) << "from the middle of the lower edge";
    figure.SetSkin("grown");
    EXPECT_EQ(fly.Position().xy(), (Vec2{20, -20}));
    int ended = 0;
    figure.Play("sway", [&] { ++ended; });
    Frames(60);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(fly.Position().xy(), (Vec2{28, -20})) << "it stays where the animation ended";
    figure.KeepAspect = true;  // scaled by 6: the figure without a skin is 10 high, its rectangle 60
    Frames(1);
    EXPECT_EQ(fly.Position().xy(), (Vec2{28 * 6, 10 * 6 - 30}));
    EXPECT_EQ(log, "");
    figure.Play("dance", [&] { ++ended; });
    EXPECT_EQ(ended, 2) << "a missing animation ends at once";
    EXPECT_NE(log.find("has no animation 'dance'"), log.npos);
}

}  // namespace
