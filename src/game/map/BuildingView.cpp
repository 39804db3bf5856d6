#include "game/map/BuildingView.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Lookup.h"
#include "engine/Tween.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/CoordUtils.h"
#include "game/map/DustBuild.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "game/map/MapKind.h"
#include "game/map/MapParts.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "rules/Slots.h"

using IsometricUtils::kTileHeight;

namespace {

constexpr float kBounce = 0.32f;  // seconds of the bounce that answers a touch when no figure has an animation for it

bool IsTouch(std::string_view animation) { return animation.starts_with("touch") || animation == "collect"; }

void Bounce(Object& content, std::function<void()> done) {
    Tweens::Kill(content);
    content.SetScale(1);
    Sequence& bounce = Tweens::NewSequence(content);
    bounce.Append(ScaleTo(content, {1.03f, 0.95f}, kBounce * 0.3f).SetEase(Ease::OutQuad));
    bounce.Append(ScaleTo(content, {0.98f, 1.04f}, kBounce * 0.35f).SetEase(Ease::InOutQuad));
    bounce.Append(ScaleTo(content, {1, 1}, kBounce * 0.35f).SetEase(Ease::InOutQuad));
    if (done) bounce.OnComplete(std::move(done));
}

}  // namespace

BuildingView* BuildingView::Make(std::string_view kind, Object* parent, std::uint64_t look) {
    const MapKind* found = MapKind::Find(kind);
    if (!found) return nullptr;
    BuildingView& view = Object::Make(found->Id, parent).Add<BuildingView>();
    view.SetUp(*found, look);
    return &view;
}

BuildingView::~BuildingView() = default;

void BuildingView::SetUp(const MapKind& kind, std::uint64_t look) {
    _kind = &kind;
    CellWidth = kind.Width, CellHeight = kind.Height;
    const float wide = float(CellWidth - 1) / 2, high = float(CellHeight - 1) / 2;
    CenterObject = IsometricUtils::CartesianToIsometric(kTileHeight * high, -kTileHeight * wide);
    CenterTopObject = CenterBottomObject = {CenterObject.x, kind.Front.y};

    _content = &Object::Make("content", &Host());
    // The view's depth (z) is that of the anchor, the footprint's left corner. For a footprint that is not square this changes
    // the depth to that of the middle. Otherwise objects in front of the building could be drawn behind it.
    _content->SetPosition({kind.Front, (high - wide) * kTileHeight / 2 * MapGrid::kDepth});
    _collider = &Host().Add<PolygonCollider>();
    _collider->Layer = TouchLayer::Building;
    if (kind.Picture) {
        _picture = &_content->Add<SpriteRenderer>();
        _picture->SetLayer(kind.Layer);
        const Sprite picture = kind.Looks.empty() ? kind.Picture : kind.Looks[look % kind.Looks.size()];
        _picture->Show(picture);
        Touch(picture);
    }
    if (kind.HasFigure) {
        auto& figure = _content->Add<SkeletonAnimator>();
        figure.Load(kind.Id);
        figure.SetLayer(kind.Layer);
        figure.Play("idle");
    }
    if (!kind.Parts.empty()) MakeParts(kind, *this);
}

// Searches them each time, as some are added later (AlertsView::Of).
std::vector<ViewAddon*> BuildingView::Addons() const {
    std::vector<ViewAddon*> addons;
    for (const auto& component : Host().Components())
        if (auto* addon = dynamic_cast<ViewAddon*>(component.get())) addons.push_back(addon);
    return addons;
}

// Makes the sprite's outline the area where the building can be touched.
void BuildingView::Touch(const Sprite& sprite) {
    const Outline& outline = MapKind::OutlineOf(sprite);
    _collider->SetPath(outline, _content->Position().xy());
    float low = 0, high = 0;
    for (Vec2 point : outline) low = std::min(low, point.y), high = std::max(high, point.y);
    CenterTopObject.y = _content->Position().y + high;
    CenterBottomObject.y = _content->Position().y + low;
}

Building& BuildingView::Init(std::shared_ptr<Net::AuthResponse::Build> data) {
    auto slots = RegionId.empty() ? SlotUtils::SlotsOf(*Global::Instance()->FullData->Player, data->Id)
                                  : SharedList<Net::AuthResponse::PlayerSlot>();
    return Init(std::move(data), std::move(slots));
}

Building& BuildingView::Init(std::shared_ptr<Net::AuthResponse::Build> data, SharedList<Net::AuthResponse::PlayerSlot> slots) {
    const Global& global = *Global::Instance();
    const auto* kind = global.Static ? global.Static->FindBuild(data->Type) : nullptr;
    _building = std::make_unique<Building>(*this, kind, std::move(data), std::move(slots));
    for (ViewAddon* addon : Addons()) addon->AfterInit();
    return *_building;
}

void BuildingView::Start() {
    if (_building && _building->Behavior) _building->Behavior->Start();
}
void BuildingView::OnDestroy() {
    if (_building && _building->Behavior) _building->Behavior->Destroy();
}

const std::shared_ptr<Net::AuthResponse::Build>& BuildingView::BuildData() const {
    static const std::shared_ptr<Net::AuthResponse::Build> kNone;
    return _building ? _building->DynamicData : kNone;
}
const std::string& BuildingView::Kind() const { return _kind->Id; }

bool BuildingView::Active() const {
    const Camera* camera = Camera::Main();
    if (!camera) return true;
    const Vec2 at = _content->WorldPosition().xy();
    const Rect seen = camera->View();
    const float half = float(CellWidth + CellHeight) * kTileHeight / 2;  // half the width of the footprint
    const float middle = at.x + float(CellHeight - CellWidth) * kTileHeight / 2;
    return Rect{middle - half, at.y, 2 * half, std::max(half, CenterTopObject.y - _content->Position().y)}.Touches(seen);
}

bool BuildingView::IsTouchedAt(Vec2 point) const {
    const auto touched = Collider::NearestAt(Host().WorldPosition().xy() + point);
    return !touched.empty() && &touched.front()->Host() == &Host();
}

// ---- looks -------------------------------------------------------------------------------------

void BuildingView::SetCanBuild() {
    SetSpritesColor({1, 1, 1, 1});
    SetAlpha(1);
}
void BuildingView::SetCanNotBuild() {
    SetSpritesColor({1, 0.5f, 0.45f, 1});
    SetAlpha(0.5f);
}
void BuildingView::SetAlpha(float alpha) {
    for (Renderer* part : Host().AllInChildren<Renderer>()) part->SetAlpha(alpha);
}

void BuildingView::SetSpritesColor(const Color& color) {
    for (Renderer* renderer : Host().AllInChildren<Renderer>()) {
        const Object* above = renderer->Host().Parent();
        const bool ofAnOrder = above && above->Name.find("order") != above->Name.npos;
        const bool isExcluded = renderer->Host().Tag == kExcludedFigure;
        if (!ofAnOrder && !isExcluded && !dynamic_cast<WorldText*>(renderer)) renderer->SetTint(color);
    }
}

void BuildingView::ShowHideShadows(bool shown) {
    for (Renderer* renderer : Host().AllInChildren<Renderer>())
        if (renderer->Layer() == SortingLayer::Shadow) renderer->Host().SetActive(shown);
}

void BuildingView::SetDragged() {
    for (ViewAddon* addon : Addons()) Guarded(_kind->Id, [&] { addon->OnBuildingStartDrag(); });
    ShowHideShadows(false);
}
void BuildingView::UnsetDragged() {
    for (ViewAddon* addon : Addons()) Guarded(_kind->Id, [&] { addon->OnBuildingStopDrag(); });
    ShowHideShadows(true);
    DustBuild::Puff(Host().WorldPosition() + CenterObject, std::max(CellWidth, CellHeight));
}

Vec2 BuildingView::GetCursorDelta() const { return -IsometricUtils::CartesianToIsometric(0, kTileHeight * float(CellWidth - 1)); }

// ---- figures -----------------------------------------------------------------------------------

std::vector<SkeletonAnimator*> BuildingView::Skeletons() const {
    auto all = Host().AllInChildren<SkeletonAnimator>();
    std::erase_if(all, [](SkeletonAnimator* one) { return one->Host().Tag == kExcludedFigure; });
    return all;
}

void BuildingView::SetSkeletonSkin(std::string_view skin, const std::vector<std::string>& excludeNamedObjects) {
    if (skin.empty()) return;
    if (const Sprite look = _picture ? _kind->Skin(skin) : Sprite()) {
        _picture->Show(look);
        Touch(look);
    }
    for (SkeletonAnimator* figure : Skeletons())
        if (!Contains(excludeNamedObjects, figure->Host().Name)) figure->SetSkin(skin);
}

void BuildingView::SetSkeletonPlayAnimation(std::string_view animation, bool loop, std::function<void()> endCallback,
                                            float startProgress) {
    PlaySkeletons(animation, loop, std::move(endCallback), startProgress);
}
void BuildingView::EndSkeletonPlayAnimation(std::string_view animation, bool loop, std::function<void()> endCallback) {
    PlaySkeletons(animation, loop, std::move(endCallback), 1);
}

void BuildingView::PlaySkeletons(std::string_view animation, bool loop, std::function<void()> endCallback, float startProgress) {
    bool played = false;
    for (SkeletonAnimator* figure : Skeletons()) {
        if (!figure->Player().Has(animation)) continue;
        PlayOptions options{.loop = loop, .from = startProgress};
        if (!std::exchange(played, true)) options.onPass = std::move(endCallback);
        figure->Play(animation, std::move(options));
    }
    if (!played && IsTouch(animation)) Bounce(*_content, std::move(endCallback));
}

float BuildingView::GetSkeletonAnimationDuration(std::string_view animation) const {
    for (const SkeletonAnimator* figure : Skeletons())
        if (figure->Player().Has(animation)) return figure->Duration(animation);
    return IsTouch(animation) ? kBounce : 0;
}

// ---- the pointer --------------------------------------------------------------------------------

namespace {

// The map that handles a touch on a building. Null while the player places or moves buildings, and while the pointer is over
// the interface, unless `alsoOverInterface`.
MapGrid* Listening(bool alsoOverInterface = false) {
    const Ref<Game> game = Game::Here();
    if (!game || !game->Map || game->GameMode == GameMode::BuildingMove || game->GameMode == GameMode::ConstructionBuilding)
        return nullptr;
    return alsoOverInterface || !Windows::IsPointerOver() ? game->Map.Get() : nullptr;
}

}  // namespace

void BuildingView::PointerDown() {
    if (MapGrid* map = _building ? Listening() : nullptr) map->Press.Down(*_building);
}
void BuildingView::PointerDrag() {
    MapGrid* map = _building ? Listening() : nullptr;
    if (!map) return;
    EventManager::TriggerEvent(E_BuildingDrag{this});
    map->Press.Drag(*_building);
}
void BuildingView::PointerUp() {
    if (MapGrid* map = _building ? Listening() : nullptr) return map->Press.Up(*_building);
    PointerExit();  // a window has opened under the finger: this is no tap, but a long press has to end
}
void BuildingView::PointerExit() {
    if (MapGrid* map = _building ? Listening(true) : nullptr) map->Press.Exit();
}
