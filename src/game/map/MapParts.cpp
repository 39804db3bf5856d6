#include "game/map/MapParts.h"

#include "base/Log.h"
#include "engine/World.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Collider.h"
#include "engine/draw/MapPointer.h"
#include "engine/draw/Particles.h"
#include "engine/ui/Templates.h"
#include "game/map/BuildingView.h"
#include "game/map/MapKind.h"
#include "game/map/ViewAddons.h"
#include "game/ui/Widgets.h"

namespace {

void MakeSprite(Object& object, const Attributes& values) {
    auto& renderer = object.Add<SpriteRenderer>();
    renderer.Show(values.Text("sprite"));
    renderer.SetFlip(values.Flag("flip"));
    if (values.Flag("blinks")) object.Add<SpriteBlink>();
}

void MakeFigure(Object& object, const Attributes& values) {
    auto& figure = object.Add<SkeletonAnimator>();
    figure.Load(values.Text("animation"));
    if (const std::string* skin = values.Find("skin")) figure.SetSkin(*skin);
    if (const std::string* state = values.Find("state"))
        object.Add<Animator>().Play(*state);
    else
        figure.Play(values.Text("play", "idle"));
    if (values.Flag("excluded")) object.Tag = kExcludedFigure;
}

void MakeText(Object& object, const Attributes& values) {
    auto& text = object.Add<WorldText>();
    TextStyle style;
    style.Size = values.Number("font", 24);
    style.MinSize = style.Size / 2;
    style.Wrap = false;
    style.Colors.Face = values.Colour("color", {1, 1, 1, 1});
    style.Colors.Outline = values.Colour("outline", {0, 0, 0, 0});
    text.SetStyle(style);
    text.SetBox(values.Pair("box", {160, 40}));
    text.SetText(values.Text("text"));
}

// Smoke, sparkles, drops: "life", "speed" and "size" are ranges.
void MakeParticles(Object& object, const Attributes& values) {
    ParticleStyle style;
    style.Sprites = {values.Text("sprite")};
    style.Rate = values.Number("rate", 2);
    style.Area = values.Pair("area");
    style.Direction = values.Number("direction", style.Direction);
    style.Spread = values.Number("spread", style.Spread);
    style.Pull = values.Pair("pull");
    style.Tint = values.Colour("tint", {1, 1, 1, 1});
    const Vec2 life = values.Pair("life", {style.LifeFrom, style.LifeTo}),
               speed = values.Pair("speed", {style.SpeedFrom, style.SpeedTo}),
               size = values.Pair("size", {style.SizeFrom, style.SizeTo});
    style.LifeFrom = life.x, style.LifeTo = life.y, style.SpeedFrom = speed.x, style.SpeedTo = speed.y, style.SizeFrom = size.x,
    style.SizeTo = size.y;
    object.Add<ParticleEmitter>().SetStyle(std::move(style));
}

// Passes touches on to the building to which this part belongs.
class TouchPart final : public Component, public IMapPointer {
 public:
    void PointerDown() override { View().PointerDown(); }
    void PointerDrag() override { View().PointerDrag(); }
    void PointerUp() override { View().PointerUp(); }
    void PointerExit() override { View().PointerExit(); }

 private:
    BuildingView& View() const { return *GetInParents<BuildingView>(); }
};

void MakeTouch(Object& object, const Attributes& values) {
    auto& collider = object.Add<PolygonCollider>();
    collider.Layer = TouchLayer::Building;
    collider.SetPaths(Sprites::Get(values.Text("sprite")));
    object.Add<TouchPart>();
}

struct PartClass {
    std::string_view name;
    void (*make)(Object&, const Attributes&);
};
constexpr PartClass kParts[] = {
    {"Figure", MakeFigure}, {"Particles", MakeParticles}, {"Point", [](Object&, const Attributes&) {}},
    {"Sprite", MakeSprite}, {"Text", MakeText},           {"Touch", MakeTouch},
};

template <class Row>
const Row* FindRow(std::span<const Row> rows, std::string_view name) {
    for (const Row& row : rows)
        if (row.name == name) return &row;
    return nullptr;
}

void MakePart(const MapKind& kind, const MapPart& part, Object& parent) {
    const Attributes& values = part.Values;
    const PartClass* found = FindRow<PartClass>(kParts, part.Kind);
    if (!found) return LogLine(LogLevel::Warning, "templates/map/" + kind.Id + ".xml: there is no part <" + part.Kind + ">");
    Object& object = Object::Make(values.Text("name", part.Kind), &parent);
    const Vec2 at = values.Pair("at") / kSpritePixels;
    object.SetPosition({at, -values.Number("near") / kSpritePixels});
    object.SetScale(values.Pair("scale", {1, 1}));
    object.SetTurn(values.Number("turn"));
    found->make(object, values);
    if (Renderer* renderer = object.Get<Renderer>()) {
        renderer->SetLayer(values.Find("layer")                 ? LayerByName(values.Text("layer"))
                           : dynamic_cast<WorldText*>(renderer) ? renderer->Layer()
                                                                : kind.Layer);
        renderer->SetOrder(int(values.Number("order")));
    }
    for (const MapPart& child : part.Children) MakePart(kind, child, object);
    if (!values.Flag("active", true)) object.SetActive(false);
}

}  // namespace

void MakeParts(const MapKind& kind, BuildingView& view) {
    Assembly assembly;
    for (const MapPart& part : kind.Parts)
        if (!FindRow(ViewAddonClasses(), part.Kind)) MakePart(kind, part, view.Content());
    for (const MapPart& part : kind.Parts)
        if (const TemplateClass* addon = FindRow(ViewAddonClasses(), part.Kind))
            dynamic_cast<ViewAddon&>(addon->add(view.Host())).Read(AddonParts(part.Values, view.Content()));
}
