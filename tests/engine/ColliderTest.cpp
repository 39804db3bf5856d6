#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/draw/MapPointer.h"
#include "engine/draw/Screen.h"

namespace {

Outline Square(float x, float y, float size) { return {{x, y}, {x + size, y}, {x + size, y + size}, {x, y + size}}; }

struct Listener : Component, IMapPointer {
    std::vector<std::string>* heard = nullptr;
    void Hear(const char* what) { heard->push_back(Host().Name + " " + what); }
    void PointerDown() override { Hear("down"); }
    void PointerDrag() override { Hear("drag"); }
    void PointerUp() override { Hear("up"); }
    void PointerEnter() override { Hear("enter"); }
    void PointerExit() override { Hear("exit"); }
};

struct ColliderTest : testing::Test {
    std::vector<std::string> heard;
    void TearDown() override {
        MapPointer::Clear();
        World::Clear();
    }
    PolygonCollider& Put(const char* name, Vec3 place, Outline outline) {
        Object& object = Object::Make(name);
        object.Add<Listener>().heard = &heard;
        object.SetPosition(place);
        auto& collider = object.Add<PolygonCollider>();
        collider.Layer = TouchLayer::Building;
        collider.SetPath(std::move(outline));
        return collider;
    }
};

TEST_F(ColliderTest, IsWhereItsOutlineIs) {
    PolygonCollider& roof = Put("roof", {10, 5}, {{-1, 0}, {1, 0}, {0, 2}});
    EXPECT_TRUE(Collider::AnyAt({10, 6}, TouchLayer::Building));
    EXPECT_FALSE(Collider::AnyAt({10.9f, 6.5f}, TouchLayer::Building)) << "beside the roof, inside its box";
    EXPECT_FALSE(Collider::AnyAt({10, 6}, TouchLayer::Default)) << "on another layer";
    roof.SetPaths({Square(0, 0, 1), Square(4, 0, 1)}, {0.5f, 0});
    EXPECT_TRUE(roof.Contains({14.7f, 5.5f})) << "its second path";
    EXPECT_FALSE(roof.Contains({10.2f, 5.5f})) << "the offset moves it";
    roof.Host().SetPosition({-200, 40});
    EXPECT_TRUE(Collider::AnyAt({-199, 40.5f}, TouchLayer::Building)) << "also far outside the map";
    roof.SetEnabled(false);
    EXPECT_FALSE(Collider::AnyAt({-199, 40.5f}, TouchLayer::Building));
}

TEST_F(ColliderTest, ThePointerReachesOnlyTheTopmostCollider) {
    Screen::Resize(100, 100);
    Object::Make("camera").Add<Camera>().Size = 5;  // ten pixels a unit
    Put("behind", {0, 0, 2}, Square(-1, -1, 3));
    Put("front", {0, 0, 1}, Square(-1, -1, 1));
    Touchable behind;
    ASSERT_TRUE(Touchables::Find("behind", behind));
    EXPECT_TRUE(behind.Reachable);
    EXPECT_FALSE((Rect{40, 40, 10, 10}.Contains(behind.Point))) << "the point to touch is outside the thing that covers it";
    MapPointer::Step({45, 45}, false);
    MapPointer::Step({45, 45}, true);
    MapPointer::Step({60, 60}, true);
    MapPointer::Step({60, 60}, false);
    EXPECT_EQ(heard,
              (std::vector<std::string>{"front enter", "front down", "front exit", "behind enter", "front drag", "front up"}));
}

TEST(JoinPaths, MakesOneOutline) {
    auto area = [](const Outline& outline) {
        float sum = 0;
        for (std::size_t i = 0; i < outline.size(); ++i) {
            Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
            sum += (a.x * b.y - b.x * a.y) / 2;
        }
        return std::abs(sum);
    };
    EXPECT_TRUE(JoinPaths({}).empty());
    Outline overlapping[] = {Square(0, 0, 2), Square(1, 1, 2)};
    EXPECT_FLOAT_EQ(area(JoinPaths(overlapping)), 7);
    Outline apart[] = {Square(0, 0, 1), Square(5, 5, 1)};
    EXPECT_FLOAT_EQ(area(JoinPaths(apart)), 1) << "a path apart from the others is left out";
    Outline fine[] = {{{0.019f, -0.019f}, {1, 0}, {0, 1}}};
    EXPECT_EQ(JoinPaths(fine)[0], (Vec2{0.01f, -0.01f})) << "on the grid, towards zero";
}

}  // namespace
