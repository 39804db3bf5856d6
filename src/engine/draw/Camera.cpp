#include "engine/draw/Camera.h"

#include <cmath>

#include "engine/Object.h"
#include "engine/draw/MapPointer.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"

inline namespace Engine {

namespace {
std::vector<Camera*> cameras;
}

Camera* Camera::Main() { return cameras.empty() ? nullptr : cameras.front(); }
void Camera::Awake() {
    Touchables::Provide(*this, [this](std::vector<Touchable>& found) {
        if (Main() == this) MapPointer::List(found);
    });
}
void Camera::OnEnable() { cameras.push_back(this); }
void Camera::OnDisable() { std::erase(cameras, this); }

float Camera::PixelsPerUnit() const { return float(Screen::Height()) / (2 * std::max(Size, 0.01f)); }
float Camera::Aspect() const { return float(Screen::Width()) / float(std::max(Screen::Height(), 1)); }

PixelRect Camera::PixelsSeen() const {
    Vec3 at = Host().WorldPosition();
    float scale = PixelsPerUnit();
    int w = Screen::Width(), h = Screen::Height();
    return {int(std::floor(at.x * scale + 0.5f)) - w / 2, int(std::floor(-at.y * scale + 0.5f)) - h / 2, w, h};
}

static Rect Between(Vec2 low, Vec2 high) { return {low.x, low.y, high.x - low.x, high.y - low.y}; }

Rect Camera::View() const { return InWorld({0, 0, float(Screen::Width()), float(Screen::Height())}); }
Rect Camera::OnScreen(const Rect& world) const {
    return Between(ToScreen({world.x, world.y}), ToScreen({world.Right(), world.Top()}));
}
Rect Camera::InWorld(const Rect& screen) const {
    return Between(ToWorld({screen.x, screen.y}), ToWorld({screen.Right(), screen.Top()}));
}

Vec2 Camera::ToScreen(Vec2 world) const {
    PixelRect seen = PixelsSeen();
    float scale = PixelsPerUnit();
    return {world.x * scale - float(seen.x), world.y * scale + float(seen.Bottom())};
}

Vec2 Camera::ToWorld(Vec2 screen) const {
    PixelRect seen = PixelsSeen();
    float scale = PixelsPerUnit();
    return {(screen.x + float(seen.x)) / scale, (screen.y - float(seen.Bottom())) / scale};
}

// The height in pixels of half a cell, which is the smallest distance between two cells.
static float PixelsOfStep(float size) { return kCellHeight / 2 * float(Screen::Height()) / (2 * std::max(size, 0.01f)); }
static float SizeAt(float pixels) { return kCellHeight / 2 * float(Screen::Height()) / (2 * std::max(pixels, 1.0f)); }

float Camera::SharpSize(float size) { return SizeAt(std::round(PixelsOfStep(size))); }
float Camera::SharpSizeWithin(float size) { return SizeAt(std::ceil(PixelsOfStep(size))); }
float Camera::NextSharpSize(float size, bool closer) { return SizeAt(std::round(PixelsOfStep(size)) + (closer ? 1.0f : -1.0f)); }

}  // namespace Engine
