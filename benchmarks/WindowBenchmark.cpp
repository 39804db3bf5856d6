// A window full of cells: how long it takes to make and show it, and what it costs while nothing happens.
#include <chrono>

#include "Figure.h"
#include "base/Paths.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/ui/Interface.h"

namespace {

double Seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

constexpr const char* kGoods[] = {"wheat", "corn", "carrot", "egg", "milk", "apple", "bread", "cheese", "honey", "sugar"};

void Prepare() {
    static bool ready = false;
    if (ready) return;
    ready = true;
    Files::SetContentFolder(ContentFolder());
    Sprites::Open(BuildFolder("/sprites"));
    Templates::Open(Files::Content("templates"));
    OpenInterface();
    Templates::AddText("Hundred.xml",
                       "<Window title='Barn' width='1200' height='700'><VerticalList name='List' left='40' right='40' top='70' "
                       "bottom='40' layout='grid' cell='104 108'/></Window>");
}

Object& OpenWindow(Object& canvas) {
    Object& window = *Templates::Make("Hundred", &canvas);
    Object& list = window.Need("List").Need("Content");
    for (int i = 0; i < 100; ++i) {
        Object& cell = *Templates::Make("ProductCell", &list);
        cell.Need<Image>("Icon").SetSprite("icons/" + std::string(kGoods[i % 10]));
        cell.Need<Label>("Count").SetText(std::int64_t(i));
    }
    return window;
}

void Step() {
    World::Frame(0.02f, [] {
        UpdateLayouts();
        Screen::Draw();
    });
}

struct Scene {
    Object* canvas;
    Scene() {
        Prepare();
        World::Clear();
        Screen::Resize(1440, 810);
        Screen::AddLayer(100, Canvas::DrawAll);
        canvas = &Canvas::Make("canvas").Host();
    }
    ~Scene() {
        World::Clear();
        Screen::ClearLayers();
    }
};

constexpr double kFrame = 0.02;

// From the call to the first picture, again and again; the least of them.
Figure opening{"a window of 100 cells opens / a frame of 20 ms", 1, [] {
                   Scene scene;
                   double least = 1e9;
                   for (int i = 0; i < 20; ++i) {
                       double start = Seconds();
                       Object& window = OpenWindow(*scene.canvas);
                       Step();
                       least = std::min(least, Seconds() - start);
                       window.DestroyNow();
                       Step();
                   }
                   return least / kFrame;
               }};

Figure resting{"a frame of a window of 100 cells at rest / a frame of 20 ms", 0.01, [] {
                   Scene scene;
                   OpenWindow(*scene.canvas);
                   Step();
                   double start = Seconds();
                   constexpr int kFrames = 500;
                   for (int i = 0; i < kFrames; ++i) Step();
                   return (Seconds() - start) / kFrames / kFrame;
               }};

}  // namespace
