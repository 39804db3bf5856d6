#include "engine/draw/Screen.h"

#include "engine/draw/DrawList.h"

namespace {

struct Layer {
    int order;
    std::function<void(Painter&)> draw;
};
struct ScreenState {
    Picture shown{1440, 810};
    std::vector<Layer> layers;
    std::vector<PixelRect> changed;
    DrawList list;
};
ScreenState& The() {
    static ScreenState state;
    return state;
}

}  // namespace

void Screen::Resize(int width, int height) { The().shown.Resize(width, height); }
int Screen::Width() { return The().shown.Width(); }
int Screen::Height() { return The().shown.Height(); }

void Screen::AddLayer(int order, std::function<void(Painter&)> draw) {
    auto& layers = The().layers;
    auto at = std::find_if(layers.begin(), layers.end(), [&](const Layer& layer) { return layer.order > order; });
    layers.insert(at, {order, std::move(draw)});
}
void Screen::ClearLayers() { The().layers.clear(); }

void Screen::Draw() {
    ScreenState& state = The();
    state.list.Clear();
    Painter painter(state.list, Width(), Height());
    for (std::size_t i = 0; i < state.layers.size(); ++i) state.layers[i].draw(painter);
    state.shown.Clear(0xff000000);
    state.list.Paint(state.shown, state.shown.Area());
    state.changed.assign(1, state.shown.Area());
}

const Picture& Screen::Shown() { return The().shown; }
const std::vector<PixelRect>& Screen::Changed() { return The().changed; }
