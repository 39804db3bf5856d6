// A window full of cells: how long it takes to make and show it, and what it costs while nothing happens.
#include <benchmark/benchmark.h>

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

constexpr const char* kGoods[] = {"wheat", "corn", "carrot", "egg", "milk", "apple", "bread", "cheese", "honey", "sugar"};

void Prepare() {
    static bool ready = false;
    if (ready) return;
    ready = true;
    Files::SetContentFolder(PLOWMERE_CONTENT);
    Sprites::Open(PLOWMERE_BUILD "/sprites");
    Templates::Open(Files::Content("templates"));
    OpenInterface();
    Templates::AddText("Hundred.xml",
                       "<Window title='Barn' width='1200' height='700'><VerticalList name='List' left='40' right='40' top='70' bottom='40' layout='grid' cell='104 108'/></Window>");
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

// From the call to the first picture.
void WindowOf100Cells(benchmark::State& state) {
    Prepare();
    Screen::Resize(1440, 810);
    Screen::AddLayer(100, Canvas::DrawAll);
    Object& canvas = Canvas::Make("canvas").Host();
    for (auto _ : state) {
        Object& window = OpenWindow(canvas);
        Step();
        state.PauseTiming();
        window.DestroyNow();
        Step();
        state.ResumeTiming();
    }
    World::Clear();
    Screen::ClearLayers();
}
BENCHMARK(WindowOf100Cells)->Unit(benchmark::kMillisecond);

void WindowAtRest(benchmark::State& state) {
    Prepare();
    Screen::Resize(1440, 810);
    Screen::AddLayer(100, Canvas::DrawAll);
    OpenWindow(Canvas::Make("canvas").Host());
    Step();
    for (auto _ : state) Step();
    World::Clear();
    Screen::ClearLayers();
}
BENCHMARK(WindowAtRest)->Unit(benchmark::kMicrosecond);

}  // namespace
