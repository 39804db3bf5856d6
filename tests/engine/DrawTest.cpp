#include <gtest/gtest.h>

#include <cmath>

#include "base/Dice.h"
#include "base/Paths.h"
#include "engine/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/draw/TextLayout.h"
#include "engine/draw/WorldPicture.h"

namespace {

constexpr std::uint32_t kRed = 0xffff0000, kGreen = 0xff00ff00, kBlue = 0xff0000ff, kBlack = 0xff000000;

Picture Plain(int width, int height, std::uint32_t pixel) {
    Picture picture(width, height);
    picture.Clear(pixel);
    return picture;
}

class Draw : public testing::Test {
 protected:
    void SetUp() override { Screen::Resize(64, 48); }
    void TearDown() override {
        Screen::ClearLayers();
        World::Clear();
        Screen::Draw();  // drops the last references to the sprites
        Sprites::Clear();
    }
    static std::uint32_t At(int x, int y) { return Screen::Shown().At(x, Screen::Height() - 1 - y); }  // y up
    static Object& Put(std::string_view sprite, Vec3 place, SortingLayer layer = SortingLayer::Building) {
        Object& object = Object::Make(std::string(sprite));
        auto& renderer = object.Add<SpriteRenderer>();
        renderer.SetLayer(layer);
        renderer.Show(sprite);
        object.SetPosition(place);
        return object;
    }
    static Camera& LookAt(Vec2 place, float pixelsPerUnit) {
        Object& object = Object::Make("camera");
        object.SetPosition(place);
        auto& camera = object.Add<Camera>();
        camera.Size = float(Screen::Height()) / 2 / pixelsPerUnit;
        return camera;
    }
};

std::vector<std::uint32_t> Copy(const Picture& picture) {
    return {picture.Row(0), picture.Row(0) + picture.Width() * picture.Height()};
}

TEST_F(Draw, DrawsPartsFillsAndClips) {
    Picture halves(4, 4);
    for (int y = 0; y < 4; ++y) std::fill_n(halves.Row(y), 4, y < 2 ? kRed : kBlue);  // red above blue
    Sprite sprite = Sprites::Add("halves", std::move(halves)),
           frame = Sprites::Add("frame", Plain(9, 9, kGreen), {}, {3, 3, 3, 3});
    Screen::AddLayer(0, [&](Painter& painter) {
        painter.Draw(sprite, {0, 0, 4, 4});
        painter.DrawPart(sprite, {0, 0.5f, 1, 0.5f}, {8, 0, 4, 4});
        painter.DrawFilled(sprite, {16, 0, 4, 4}, {Filled::FromBottom, 0.25f});
        painter.DrawFilled(sprite, {24, 0, 4, 4}, {Filled::Clockwise, 0.5f});
        painter.Tint = {1, 1, 1, 0.5f};
        painter.Draw(sprite, {32, 0, 4, 4});
        painter.Tint = {};
        painter.PushClip({40, 0, 2, 2});
        painter.DrawSliced(frame, {40, 0, 20, 20});
        painter.PopClip();
        painter.Place = Affine::Of({10, 30}, 90, {1, 1});
        painter.Draw(sprite, {0, 0, 4, 4});  // its top now looks to the left
    });
    Screen::Draw();
    struct {
        const char* why;
        int x, y;
        std::uint32_t pixel;
    } cases[] = {
        {"the lower half lies below", 1, 0, kBlue},
        {"the upper half lies above", 1, 3, kRed},
        {"only the upper half was asked for", 9, 0, kRed},
        {"a quarter is filled", 17, 0, kBlue},
        {"the rest is not", 17, 1, kBlack},
        {"half a turn fills the right", 27, 1, kBlue},
        {"and leaves the left", 24, 1, kBlack},
        {"half transparent over black", 33, 0, 0xff00007f},
        {"inside the clip", 41, 1, kGreen},
        {"outside the clip", 42, 1, kBlack},
        {"turned: the top to the left", 6, 31, kRed},
        {"turned: the bottom to the right", 9, 31, kBlue},
    };
    for (auto& one : cases) EXPECT_EQ(At(one.x, one.y), one.pixel) << one.why;
}

TEST_F(Draw, TheNinePartsOfAFrameLeaveNoGaps) {
    Sprite frame = Sprites::Add("frame", Plain(9, 9, kGreen), {}, {3, 3, 3, 3});
    Rect to;
    float scale = 1;
    Screen::AddLayer(0, [&](Painter& painter) {
        painter.Place = {scale, 0, 0, scale, 32, 24};
        painter.DrawSliced(frame, to);
    });
    Dice dice{7};
    int gaps = 0;
    for (int i = 0; i < 1000; ++i) {
        scale = 0.5f + float(dice.Below(0, 6)) / 8;
        // Puts the inner edges exactly between two pixels, where rounding errors would show.
        const auto low = [&] { return -(float(dice.Below(3, 9)) + 0.5f) / scale - 3; };
        const auto size = [&] { return 18 + float(dice.Below(0, 90)) / 9; };
        to = {low(), low(), size(), size()};
        Screen::Draw();
        const int left = 32 + int(to.x * scale) + 1, bottom = 24 + int(to.y * scale) + 1;
        for (int x = left; x < 31 + int(to.Right() * scale); ++x) gaps += At(x, bottom) != kGreen;
        for (int y = bottom; y < 23 + int(to.Top() * scale); ++y) gaps += At(left, y) != kGreen;
    }
    EXPECT_EQ(gaps, 0);
}

TEST_F(Draw, MissingSpriteShowsAPlaceholder) {
    EXPECT_FALSE(Sprites::Has("nowhere"));
    EXPECT_TRUE(Sprites::Get("nowhere"));
    EXPECT_FALSE(Sprites::Get(""));
}

// Drawing only what has changed must give the same picture as drawing everything anew.
TEST_F(Draw, InterfaceDrawnInPiecesIsTheSame) {
    Sprite sprites[] = {Sprites::Add("a", Plain(9, 7, 0x80400000)), Sprites::Add("b", Plain(5, 12, kGreen))};
    TextLayout text;
    text.SetBox({30, 20});
    text.SetStyle({.Size = 12});
    Dice dice(5);
    struct Item {
        int sprite;
        Rect place;
    };
    std::vector<Item> items;
    Screen::AddLayer(0, [&](Painter& painter) {
        for (const Item& item : items) painter.Draw(sprites[item.sprite], item.place);
        painter.Draw(text, {10, 10});
    });
    for (int round = 0; round < 40; ++round) {
        if (items.size() > 6) items.erase(items.begin() + dice.Below(0, 6));
        items.push_back(
            {int(dice.Below(0, 2)),
             {float(dice.Below(0, 60)), float(dice.Below(0, 40)), float(dice.Below(1, 20)), float(dice.Below(1, 20))}});
        text.SetText(std::to_string(round / 3));
        Screen::Draw();
        auto pieces = Copy(Screen::Shown());
        Screen::Resize(64, 48);
        Screen::Draw();
        ASSERT_EQ(pieces, Copy(Screen::Shown())) << "in round " << round;
    }
    Screen::Draw();
    EXPECT_TRUE(Screen::Changed().empty()) << "nothing changed, nothing is drawn";
}

TEST_F(Draw, NearerThingsCoverThoseBehind) {
    Sprites::Add("red", Plain(8, 8, kRed), {4, 0}), Sprites::Add("green", Plain(8, 8, kGreen), {4, 0}),
        Sprites::Add("blue", Plain(8, 8, kBlue), {4, 0});
    LookAt({0, 0}, kSpritePixels);
    Object& red = Put("red", {0, 0, 5});
    Object& green = Put("green", {0, 0, 6});
    Put("blue", {0, 0, -9}, SortingLayer::Field);
    Screen::Draw();
    EXPECT_EQ(At(32, 26), kRed) << "the smaller z is nearer, and buildings stand on fields";
    green.SetPosition({0, 0, 4});
    Screen::Draw();
    EXPECT_EQ(At(32, 26), kGreen);
    green.Destroy();
    red.SetActive(false);
    World::Frame(0.02f, Screen::Draw);
    Screen::Draw();
    EXPECT_EQ(At(32, 26), kBlue);
}

TEST_F(Draw, WorldDrawnInPiecesIsTheSame) {
    Dice dice(7);
    const char* ids[] = {"red", "green", "blue"};
    Sprites::Add("red", Plain(30, 20, 0x80800000), {15, 2}), Sprites::Add("green", Plain(12, 40, kGreen), {6, 0}),
        Sprites::Add("blue", Plain(50, 9, kBlue), {25, 5});
    Sprites::Add("ground", Plain(128, 128, 0xff336633));
    Put("ground", {0, 0, 0}, SortingLayer::Ground);
    Camera& camera = LookAt({0, 0}, 40);
    std::vector<Object*> objects;
    auto place = [&] { return Vec3{float(dice.Share() * 4 - 2), float(dice.Share() * 3 - 1.5), float(dice.Below(0, 5))}; };
    for (int i = 0; i < 30; ++i)
        objects.push_back(&Put(ids[i % 3], place(), i % 5 ? SortingLayer::Building : SortingLayer::Shadow));
    for (int round = 0; round < 60; ++round) {
        Object& object = *objects[std::size_t(dice.Below(0, 30))];
        switch (round % 4) {
            case 0: object.SetPosition(place()); break;
            case 1: object.Get<SpriteRenderer>()->Show(ids[dice.Below(0, 3)]); break;
            case 2: camera.Host().SetPosition({float(dice.Share() - 0.5), float(dice.Share() - 0.5)}); break;
            case 3: object.SetActive(!object.ActiveSelf()); break;
        }
        if (round % 20 == 19) camera.Size *= 0.9f;
        // After a zoom the picture is sharp only some frames later.
        for (int frame = 0; frame < (round % 20 == 19 ? 3 : 1); ++frame) Screen::Draw();
        auto pieces = Copy(Screen::Shown());
        WorldPicture::The().Forget();
        Screen::Draw();
        ASSERT_EQ(pieces, Copy(Screen::Shown())) << "in round " << round;
    }
}

// The farm's own pictures are unpacked some rows at a time, and the ground below small changes comes from a cache.
TEST_F(Draw, PackedPicturesDrawnInPiecesAreTheSame) {
    Sprites::Open(BuildFolder("/sprites"));
    Screen::Resize(500, 400);
    Object& ground = Put("ground/valley_1_0", {0.3f, -0.2f}, SortingLayer::Ground);
    ground.SetScale(1.33f);
    Put("map/barn", {0, 0, 3}), Put("map/apple_tree", {-2, 1, 4});
    Object& stone = Put("map/small_stone_1.1", {0, 0, 1});
    Camera& camera = LookAt({0, 0}, 31);
    Dice dice(3);
    for (int round = 0; round < 12; ++round) {
        if (round % 4 == 0) camera.Size = 200 / (22 + float(round) * 3.7f);
        for (int frame = 0; frame < 4; ++frame) {
            stone.SetPosition({float(dice.Share() * 6 - 3), float(dice.Share() * 4 - 2), 1});
            if (frame == 3) camera.Host().SetPosition({float(dice.Share() - 0.5), float(dice.Share() - 0.5)});
            Screen::Draw();
        }
        const float size = std::exchange(camera.Size, camera.Size * 0.8f);  // zooms in for a single frame
        camera.Host().SetPosition({float(dice.Share() * 2 - 1), float(dice.Share() * 2 - 1)});
        Screen::Draw();
        camera.Size = size;
        Screen::Draw();
        auto pieces = Copy(Screen::Shown());
        WorldPicture::The().Forget();
        Screen::Draw();
        ASSERT_EQ(pieces, Copy(Screen::Shown())) << "in round " << round;
    }
}

TEST(Stretch, APartGivesTheSameAsTheWhole) {
    Picture small(144, 90), whole(256, 160), parts(256, 160);
    for (int y = 0; y < 90; ++y)
        for (int x = 0; x < 144; ++x) small.Row(y)[x] = std::uint32_t(x * 7919 + y * 104729) & 0xFFFFFF;
    Stretch(small, small.Area(), whole);
    for (int y = 0; y < 90; y += 15)
        for (int x = 0; x < 144; x += 36) Stretch(small, {x, y, 36, 15}, parts);
    EXPECT_EQ(Copy(whole), Copy(parts));
}

TEST_F(Draw, CameraAndScreenAgree) {
    LookAt({3, -2}, 37);
    Camera& camera = *Camera::Main();
    Vec2 back = camera.ToWorld(camera.ToScreen({1.5f, 2.5f}));
    EXPECT_NEAR(back.x, 1.5f, 1e-4f);
    EXPECT_NEAR(back.y, 2.5f, 1e-4f);
    Sprites::Add("dot", Plain(4, 4, kRed), {2, 2});
    Put("dot", {3.2f, -1.8f});
    Screen::Draw();
    Vec2 at = camera.ToScreen({3.2f, -1.8f});
    EXPECT_EQ(At(int(at.x), int(at.y)), kRed);
}

}  // namespace
