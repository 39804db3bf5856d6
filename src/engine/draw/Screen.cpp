#include "engine/draw/Screen.h"

#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/ScaledCopies.h"
#include "engine/draw/WorldPicture.h"

inline namespace Engine {

namespace {

struct Layer {
    int order;
    std::function<void(Painter&)> draw;
};
struct ScreenState {
    int width = 1440, height = 810;
    Picture shown;
    const std::uint32_t* given = nullptr;  // the pixels of DrawInto
    std::vector<Layer> layers;
    std::vector<PixelRect> changed;
    DrawList list, before;
    bool all = true;     // the next Draw must draw everything
    Ref<Camera> camera;  // the one that drew the map in the last frame
};
ScreenState& The() {
    static ScreenState state;
    return state;
}

}  // namespace

void Screen::Resize(int width, int height) {
    DrawInto(nullptr);
    The().width = width, The().height = height;
    The().all = true;
}
void Screen::DrawInto(std::uint32_t* pixels) {
    ScreenState& state = The();
    if (pixels == state.given) return;
    state.given = pixels;
    state.shown = pixels ? Picture::ViewOf(pixels, state.width, state.height) : Picture();
    state.all = true;
}
int Screen::Width() { return The().width; }
int Screen::Height() { return The().height; }

void Screen::AddLayer(int order, std::function<void(Painter&)> draw) {
    auto& layers = The().layers;
    auto at = std::find_if(layers.begin(), layers.end(), [&](const Layer& layer) { return layer.order > order; });
    layers.insert(at, {order, std::move(draw)});
}
void Screen::ClearLayers() { The().layers.clear(); }

void Screen::Draw() {
    ScreenState& state = The();
    std::vector<PixelRect>& changed = state.changed;
    changed.clear();
    state.shown.Resize(state.width, state.height);

    Camera* camera = Camera::Main();
    if (camera != state.camera.Get()) {
        // The scene has changed: free what was kept for the last one.
        WorldPicture::The().Forget();
        ScaledCopies::Clear();
        state.list.Clear(), state.before.Clear();
        state.camera = camera;
        state.all = true;
    }
    if (camera) WorldPicture::The().Draw(*camera, state.shown, changed);

    std::swap(state.list, state.before);
    state.list.Clear();
    Painter painter(state.list, Width(), Height());
    for (std::size_t i = 0; i < state.layers.size(); ++i) state.layers[i].draw(painter);
    state.list.Changes(state.before, changed);

    if (state.all) changed.assign(1, state.shown.Area());
    state.all = false;
    JoinRects(changed);
    for (const PixelRect& rect : changed) {
        if (camera) {
            WorldPicture::The().Copy(state.shown, rect);
        } else {
            FillRect(state.shown, rect, 0xff000000);
        }
        state.list.Paint(state.shown, rect);
    }
}

const Picture& Screen::Shown() { return The().shown; }
const std::vector<PixelRect>& Screen::Changed() { return The().changed; }

}  // namespace Engine
