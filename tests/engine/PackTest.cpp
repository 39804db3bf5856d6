#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>

#include "TempFolder.h"
#include "base/Paths.h"
#include "content/Pack.h"
#include "engine/draw/SpriteData.h"

namespace {

namespace fs = std::filesystem;

struct PackTest : testing::Test {
    TempFolder folder;
    const std::string source = folder.Path + "/sprites", target = folder.Path + "/packed";

    void SetUp() override {
        fs::create_directories(source + "/map");
        Sprites::Clear();  // sprites of other tests
    }
    void TearDown() override { Sprites::Clear(); }
    // A picture of one colour, whose left three columns and upper two rows are empty.
    void Save(const std::string& id, int size, std::uint32_t pixel) {
        Picture picture(size, size);
        picture.Clear();
        for (int y = 2; y < size; ++y) std::fill_n(picture.Row(y) + 3, size - 3, pixel);
        ASSERT_TRUE(picture.SavePng(source + "/" + id + ".png"));
    }
    void Pack() {
        ASSERT_EQ(std::system((std::string(BuildFolder("/pack ")) + source + " " + target + " > /dev/null").c_str()), 0);
        Sprites::Clear();
        Sprites::Open(target);
    }
    static std::uint32_t FirstPixel(const char* id) { return Sprites::Get(id).Data()->pixels.All().data[0]; }
};

TEST_F(PackTest, FollowsEveryChangeOfThePictures) {
    Save("map/barn", 20, 0xffaa0000);
    Save("map/hut", 10, 0x80400000);
    std::ofstream(source + "/map/barn.json")
        << R"({"front": [8, 15], "outline": [[8, 15], [12, 5], [4, 5]], "border": [1, 2, 3, 4]})";
    Pack();
    EXPECT_EQ(Sprites::List("map/"), (std::vector<std::string>{"map/barn", "map/hut"}));
    Sprite barn = Sprites::Get("map/barn");
    EXPECT_EQ(barn.Size(), (Vec2{20, 20}));
    EXPECT_EQ(barn.Data()->kept, (PixelRect{3, 2, 17, 18})) << "the empty columns and rows are left out";
    EXPECT_EQ(barn.Front(), (Vec2{8, 5}));
    EXPECT_EQ(barn.Outline(), (std::vector<std::vector<Vec2>>{{{0, 0}, {4, 10}, {-4, 10}}})) << "from the front pixel, upwards";
    EXPECT_EQ(barn.Border(), (Sprite::Edges{1, 2, 3, 4}));
    EXPECT_EQ(FirstPixel("map/hut"), 0x80400000u) << "transparent colours stay multiplied";

    Save("map/hut", 12, 0xff0000ff);
    Save("tree", 9, 0xff00ff00);
    std::ofstream(source + "/map/barn.json") << R"({"front": [9, 15]})";
    Pack();
    EXPECT_EQ(Sprites::Get("map/barn").Front(), (Vec2{9, 5}));
    EXPECT_EQ(FirstPixel("map/barn"), 0xffaa0000u);
    EXPECT_EQ(FirstPixel("map/hut"), 0xff0000ffu);
    EXPECT_EQ(FirstPixel("tree"), 0xff00ff00u);

    fs::remove(source + "/map/barn.png");
    fs::resize_file(target + "/sprites.pack", 100);  // a truncated pack must be rebuilt, too
    Pack();
    EXPECT_EQ(Sprites::List(""), (std::vector<std::string>{"map/hut", "shop/hut", "tree"}));
    EXPECT_EQ(FirstPixel("tree"), 0xff00ff00u);
}

// The index comes from a server and may describe impossible pictures.
TEST_F(PackTest, LeavesOutImpossiblePictures) {
    const PackedSprite good{
        .Id = "good", .Width = 20, .Height = 10, .Kept = {2, 1, 18, 9}, .Front = {10, -300}, .Border = {5, 5, 15, 5}};
    struct Case {
        const char* why;
        std::function<void(PackedSprite&)> spoil;
    };
    const Case cases[] = {
        {"without a size", [](auto& s) { s.Width = 0; }},
        {"larger than any picture", [](auto& s) { s.Kept[2] = s.Width = 1 << 20; }},
        {"more memory than allowed", [](auto& s) { s.Width = s.Height = 8000, s.Kept = {0, 0, 8000, 8000}; }},
        {"pixels to the right of the picture", [](auto& s) { s.Kept[0] = 3; }},
        {"pixels above the picture", [](auto& s) { s.Kept[1] = -1; }},
        {"without its rectangle", [](auto& s) { s.Kept.clear(); }},
        {"without a front pixel", [](auto& s) { s.Front.pop_back(); }},
        {"a front pixel that is too far away", [](auto& s) { s.Front[0] = 1e30f; }},
        {"borders wider than the picture", [](auto& s) { s.Border[0] = 6; }},
        {"a negative border", [](auto& s) { s.Border[1] = -1; }},
        {"an outline with too many polygons", [](auto& s) { s.Outline.assign(5000, {0, 0, 5, 0, 0, 5}); }},
        {"an outline that is too far away", [](auto& s) { s.Outline = {{0, 0, 1e20f, 0, 0, 5}}; }},
    };
    PackIndex index{.Version = PackIndex::kVersion, .Sprites = {good}};
    for (const Case& one : cases) one.spoil(index.Sprites.emplace_back(good)), index.Sprites.back().Id = one.why;
    std::ofstream(folder.Path + "/arrived", std::ios::binary) << ::Pack::Head(index);
    EXPECT_TRUE(Sprites::OpenPack(folder.Path + "/arrived"));
    EXPECT_EQ(Sprites::List(""), std::vector<std::string>{"good"});
}

TEST_F(PackTest, CentresABuildingOnItsShopCard) {
    Picture lamp(100, 60);
    lamp.Clear();
    for (int y = 10; y < 50; ++y) std::fill_n(lamp.Row(y) + 20, 10, 0xffc08040u);
    for (int y = 44; y < 50; ++y) std::fill_n(lamp.Row(y) + 30, 60, 0x60050d0bu);  // the shadow over the grass
    ASSERT_TRUE(lamp.SavePng(source + "/map/lamp.png"));
    ASSERT_TRUE(lamp.SavePng(source + "/map/lamp.part.png"));
    Pack();
    EXPECT_EQ(Sprites::List("shop/"), std::vector<std::string>{"shop/lamp"});
    const Sprite card = Sprites::Get("shop/lamp");
    EXPECT_LT(card.Size().x, 30) << "only the lamp counts";
    const PixelRect kept = card.Data()->kept;
    const Pixels pixels = card.Data()->pixels.All();
    int left = kept.w, right = 0;
    for (int x = 0; x < kept.w; ++x)
        if (pixels.Row(12)[x] == 0xffc08040u) left = std::min(left, x), right = x + 1;
    EXPECT_EQ(right - left, 10);
    EXPECT_FLOAT_EQ(float(kept.x) + float(left + right) / 2, card.Size().x / 2);
    const std::uint32_t below = pixels.Row(kept.h - 2)[(left + right) / 2] >> 24;
    EXPECT_TRUE(below > 0 && below < 128) << "a soft shadow where it stands: " << below;
}

TEST_F(PackTest, UnpacksTheRowsThatAreDrawn) {
    Picture picture(700, 400);  // several strips, the last one shorter
    for (int y = 0; y < 400; ++y)
        for (int x = 0; x < 700; ++x) picture.Row(y)[x] = 0xff000000u | std::uint32_t(y * 700 + x);
    ASSERT_TRUE(picture.SavePng(source + "/large.png"));
    Pack();
    const StoredPixels& pixels = Sprites::Get("large").Data()->pixels;
    for (int y : {399, 0, 180}) EXPECT_EQ(pixels.Rows(y, y + 1).Row(y)[699], picture.At(699, y)) << "row " << y;
    EXPECT_TRUE(std::equal(picture.Row(0), picture.Row(0) + 700 * 400, pixels.All().data));
}

}  // namespace
