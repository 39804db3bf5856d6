#include "engine/ui/Canvas.h"

#include "engine/App.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Graphic.h"

inline namespace Engine {

namespace {
std::vector<Canvas*>& Canvases() {
    static std::vector<Canvas*> all;
    return all;
}
constexpr float kOverhang = 24;  // canvas units that pictures and texts may reach beyond their rectangles

Affine PlaceOf(const Object& object) { return Affine::Of(object.Position().xy(), object.Turn(), object.Scale()); }

// Extends the box from `low` to `high` by all that the rectangle and its children draw. `place` converts to the box's frame.
void Surround(const RectTransform& rect, const Affine& place, Vec2& low, Vec2& high) {
    if (rect.Parts.graphic) {
        Rect own = rect.Local();
        for (Vec2 corner :
             {place({own.x, own.y}), place({own.Right(), own.y}), place({own.x, own.Top()}), place({own.Right(), own.Top()})}) {
            low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
            high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
        }
    }
    if (rect.Parts.mask) return;
    for (Object* child : rect.Host().Children())
        if (child->Rect && child->ActiveSelf()) Surround(*child->Rect, place * PlaceOf(*child), low, high);
}
}  // namespace

void ListInterface(Canvas& canvas);

Canvas& Canvas::Make(std::string name, int order) {
    RectTransform& rect = RectTransform::Make(std::move(name), nullptr);
    Canvas& canvas = rect.Host().Add<Canvas>();
    canvas._order = order;
    auto& all = Canvases();
    all.insert(std::find_if(all.begin(), all.end(), [&](Canvas* other) { return other->_order > order; }), &canvas);
    return canvas;
}

const std::vector<Canvas*>& Canvas::All() { return Canvases(); }

void Canvas::Awake() {
    FitScreen();
    App::Resized.Listen(*this, [this] { FitScreen(); });  // runs before the listeners of objects below, which register later
    ListInterface(*this);
}
void Canvas::OnDestroy() { std::erase(Canvases(), this); }

void Canvas::FitScreen() {
    Vec2 screen{float(Screen::Width()), float(Screen::Height())};
    float scale = std::min(screen.x / kReference.x, screen.y / kReference.y);
    Host().SetScale(scale);
    Host().Rect->Set({0, 0}, {0, 0}, {0, 0}, {0, 0}, screen / scale);
}

void Canvas::DrawAll(Painter& painter) {
    Affine screen = painter.Place;
    for (Canvas* canvas : All())
        if (canvas->IsActiveAndEnabled()) Draw(*canvas->Host().Rect, screen, painter);
}

void Canvas::Draw(const RectTransform& rect, const Affine& parentPlace, Painter& painter) {
    const Object& object = rect.Host();
    Affine place = parentPlace * PlaceOf(object);
    CanvasGroup* group = rect.Parts.group;
    if (group && group->Together && group->Alpha > 0 &&
        (group->Alpha * painter.Tint.a < 0.995f || std::abs(object.Scale().x - 1) > 0.002f ||
         std::abs(object.Scale().y - 1) > 0.002f))
        return DrawTogether(rect, place, painter);
    if (group) group->Kept = nullptr;
    if (!group || group->Alpha > 0) DrawInside(rect, place, painter);
}

void Canvas::DrawTogether(const RectTransform& rect, const Affine& place, Painter& painter) {
    CanvasGroup& group = *rect.Parts.group;
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    Surround(rect, {}, low, high);
    if (low.x >= high.x || place.a * place.d - place.b * place.c == 0) return;
    low = low - Vec2{kOverhang, kOverhang};
    high += Vec2{kOverhang, kOverhang};

    // Render it in the size that it has at a scale of 1, where animations of its scale end, and aligned to whole pixels.
    float pixels = 1;
    for (const Object* above = rect.Host().Parent(); above; above = above->Parent()) pixels *= above->Scale().x;
    if (pixels <= 0) return;
    low = {std::floor(low.x * pixels) / pixels, std::floor(low.y * pixels) / pixels};
    int width = int(std::ceil((high.x - low.x) * pixels)), height = int(std::ceil((high.y - low.y) * pixels));
    if (width <= 0 || height <= 0 || width > 4096 || height > 4096) return;
    if (!group.Kept) group.Kept = std::make_shared<KeptPicture>();
    group.Kept->Render(width, height, [&](Painter& inside) {
        float alpha = std::exchange(group.Alpha, 1.f);
        DrawInside(rect, Affine{pixels, 0, 0, pixels, -low.x * pixels, -low.y * pixels}, inside);
        group.Alpha = alpha;
    });
    Color tint = painter.Tint;
    painter.Tint.a *= group.Alpha;
    painter.Place = place;
    painter.Draw(group.Kept, {low.x, low.y, float(width) / pixels, float(height) / pixels});
    painter.Tint = tint;
}

void Canvas::DrawInside(const RectTransform& rect, const Affine& place, Painter& painter) {
    Color tint = painter.Tint;
    float grey = painter.Grey;
    if (rect.Parts.group) painter.Tint.a *= rect.Parts.group->Alpha;
    if (rect.Parts.effect) painter.Grey = std::max(grey, rect.Parts.effect->Factor);
    if (Graphic* graphic = rect.Parts.graphic; graphic && graphic->Tint.a > 0) {
        Color inherited = painter.Tint;
        painter.Tint = inherited * graphic->Tint;
        painter.Place = place;
        graphic->Draw(painter);
        painter.Tint = inherited;
    }
    if (!rect.Host().Children().empty()) {
        if (rect.Parts.mask) {
            painter.Place = place;
            painter.PushClip(rect.Local());
        }
        // In a long list, draw only the members that can be seen.
        bool list = rect.Parts.layout && rect.Host().Children().size() > 4;
        for (Object* child : rect.Host().Children()) {
            if (!child->Rect || !child->ActiveSelf()) continue;
            if (list) {
                Rect own = child->Rect->Local();
                painter.Place = place * PlaceOf(*child);
                if (!painter.Shows({own.x - kOverhang, own.y - kOverhang, own.w + 2 * kOverhang, own.h + 2 * kOverhang}))
                    continue;
            }
            Draw(*child->Rect, place, painter);
        }
        if (rect.Parts.mask) painter.PopClip();
    }
    painter.Tint = tint;
    painter.Grey = grey;
}

}  // namespace Engine
