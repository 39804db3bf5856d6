/*
 * Measures drawing in an offscreen window: a frame in which a little has changed against one drawn
 * from nothing, and the processor share of steady animation. Each figure makes its own Farm, whose
 * constructor opens the sprites and the window and fills the world. The figures then move the
 * animals or the camera and call Screen::Draw, while DrawAll serves as the yardstick.
 */
#include <cmath>

#include "Figure.h"
#include "base/Paths.h"
#include "engine/App.h"
#include "engine/World.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/draw/WorldPicture.h"

namespace {

// A thousand buildings, trees and fields in sight, and fifty animals that walk between them.
struct Farm {
    Camera* camera = nullptr;
    // The world owns these objects; the pointers hold until World::Clear.
    std::vector<Object*> animals;
    int frame = 0;

    static Vec3 Place(float x, float y) {
        // Turns cells into a slanted grid: cell (1, 0) lies half a cell right and half a cell
        // down, cell (1, 1) a whole cell right at the same height. The third coordinate repeats
        // the height.
        return {(x + y) * kCellWidth / 2, (y - x) * kCellHeight / 2, (y - x) * kCellHeight / 2};
    }
    static Object& Put(std::string_view sprite, Vec3 place, SortingLayer layer = SortingLayer::Building) {
        Object& object = Object::Make(std::string(sprite));
        object.SetPosition(place);
        auto& renderer = object.Add<SpriteRenderer>();
        renderer.SetLayer(layer);
        renderer.Show(sprite);
        return object;
    }

    Farm() {
        World::Clear();
        Sprites::Open(BuildFolder("/sprites"));
        App::Open({.Offscreen = true, .Width = 1440, .Height = 810});  // with its heap
        Picture grass(512, 512);
        grass.Clear(0xff5fa03a);
        // The picture has to be added under its name before Put shows it below.
        Sprites::Add("benchmark/grass", std::move(grass), {0, 0});
        for (int x = -4; x < 4; ++x)
            for (int y = -4; y < 4; ++y)
                Put("benchmark/grass", {float(x) * 512 / kSpritePixels, float(y) * 512 / kSpritePixels}, SortingLayer::Ground);
        constexpr const char* kKinds[] = {"map/barn",         "map/silo",      "map/apple_tree",
                                          "map/field.wheat3", "map/hen_house", "map/field.wheat2"};
        for (int i = 0; i < 1000; ++i) {
            // The cells run from -16 to 15 in x, 32 to a row. The product scatters the kinds
            // without a random generator, so each run gets the same farm: i = 1 gives kind 6.
            // Kinds 0 to 5 are used as the index itself; above that, even ones give index 2 and
            // odd ones 3 to 5, so 8 gives 2 and 9 gives 3.
            int x = i % 32 - 16, y = i / 32 - 16, kind = (i * 7919) % 41;
            Put(kKinds[kind < 6 ? kind : 2 + kind % 2 * (1 + kind % 3)], Place(float(x), float(y)),
                kind >= 6 && kind % 2 ? SortingLayer::Field : SortingLayer::Building);
        }
        for (int i = 0; i < 50; ++i) animals.push_back(&Put("map/small_stone_1.1", {}));
        Object& eye = Object::Make("camera");
        camera = &eye.Add<Camera>();
        camera->Size = Camera::SharpSize(13);
        for (int i = 0; i < 3; ++i) Screen::Draw();
    }
    ~Farm() {
        World::Clear();
        App::Close();
    }

    void Walk() {
        ++frame;
        for (int i = 0; i < 50; ++i) {
            // Each animal circles its own spot with a radius of two cells, and adding i keeps them
            // out of step. The spots form ten columns three cells apart and five rows five cells
            // apart.
            float turn = float(frame) * 0.02f + float(i);
            animals[std::size_t(i)]->SetPosition(
                Place(float(i % 10) * 3 - 14 + std::cos(turn) * 2, float(i / 10) * 5 - 11 + std::sin(turn) * 2));
        }
    }
    void DrawAll() {
        // Without this, Draw could reuse the kept picture and the yardstick would no longer be a
        // full drawing.
        WorldPicture::The().Forget();
        Screen::Draw();
    }
};

Figure moving{"a frame with 50 things walking among 1000 / drawing everything", 0.25, [] {
                  Farm farm;
                  return Ratio([&] { farm.Walk(), Screen::Draw(); }, [&] { farm.DrawAll(); });
              }};

Figure panning{
    "a frame while the map is dragged / drawing everything", 0.5, [] {
        Farm farm;
        return Ratio(
            [&] {
                // Walk is not called here, so the camera alone moves, swinging 3 units sideways
                // and 2 up and down.
                ++farm.frame;
                farm.camera->Host().SetPosition({std::sin(float(farm.frame) * 0.1f) * 3, std::cos(float(farm.frame) * 0.1f) * 2});
                Screen::Draw();
            },
            [&] { farm.DrawAll(); });
    }};

Figure idle{"an idle farm at 50 frames a second, share of a core", 0.04, [] {
                Farm farm;
                return ShareOfACore([&] { World::Frame(0.02f, [&] { farm.Walk(), Screen::Draw(); }); });
            }};

}  // namespace
