#include "game/map/IndicatorField.h"

#include <algorithm>
#include <cmath>

#include "engine/App.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Collider.h"
#include "engine/ui/Graphic.h"
#include "game/core/EventManager.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/map/AlertItem.h"
#include "game/map/Bubbles.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/UiIndicator.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Placement.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"

namespace {

// Hides the arrows while the player places a building, listens to a character or reads a text above a building. Nobody would
// tap them then, and they could cover what matters.
void FadeWhereUseless(CanvasGroup& all) {
    const Game* game = Game::Here();
    const bool used = game && (game->GameMode == GameMode::Normal || game->GameMode == GameMode::UseTool) &&
                      !DialogSystem::IsTalking() && !InfoText::IsShown();
    UIUtils::FadeStep(all, used);
    all.BlocksRaycasts = used;
}

std::vector<Object*> ShownArrows(const Object& all) {
    std::vector<Object*> arrows;
    for (Object* one : all.Children())
        if (const auto* group = one->Get<CanvasGroup>(); group && one->Get<UiIndicator>() && group->Alpha > 0)
            arrows.push_back(one);
    return arrows;
}

// The round part of the arrow, without its tip, in screen pixels.
Rect Disc(const Object& arrow) {
    const Affine& place = arrow.ToWorld();
    const float wide = arrow.Rect->Width() * std::hypot(place.a, place.c);
    const Vec2 middle = arrow.Rect->OnScreen().Center();
    return {middle.x - wide / 2, middle.y - wide / 2, wide, wide};
}

// The place of a bubble (which can be tapped) in that part of the screen; empty when there is none.
std::optional<Rect> BubbleIn(const Rect& part) {
    const Camera& camera = *Camera::Main();
    for (const Collider* one : Collider::In(camera.InWorld(part)))
        if (one->Get<AlertItem>()) return camera.OnScreen(one->WorldBox());
    return std::nullopt;
}

}  // namespace

// ---- the polygon

void IndicatorPoint::Read(const Attributes& attributes) {
    _beside = attributes.Text("beside");
    _count = int(attributes.Number("count"));
    _more = attributes.Flag("more");
}

bool IndicatorPoint::Counts(const Object& screen) const {
    if (_beside.empty()) return true;
    const Object* group = screen.Find(_beside);
    int shown = 0;
    if (group && group->Active())
        for (const Object* child : group->Children()) shown += child->ActiveSelf();
    return shown == _count || (_more && shown > _count);
}

void IndicatorField::Start() {
    UpdateLines();
    App::Resized.Listen(*this, [this] { Invoke("Resized", 0, [this] { UpdateLines(); }); });
    EventManager::AddListener<E_ChangeLevel, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_FriendsGetGiftFromMail, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_FriendsGetGiftMails, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_MainGUIPanelButtonsUpdate, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_MainGUISideMenuToggle, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_MenuFriendsSwitchState, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_SalesUpdate, &IndicatorField::UpdateLines>(this);
    EventManager::AddListener<E_SubmarinePier_UpdateState, &IndicatorField::UpdateLines>(this);
}

void IndicatorField::UpdateLines() {
    std::vector<Vec2> corners;
    for (const Object* child : Host().Children())
        if (const auto* point = child->Get<IndicatorPoint>(); point && point->Counts(*Host().Parent()))
            corners.push_back(child->WorldPosition().xy());
    Lines.clear();
    for (std::size_t i = 0; i < corners.size(); ++i) Lines.push_back({corners[i], corners[(i + 1) % corners.size()]});
}

std::optional<Vec2> IndicatorField::Exit(Vec2 from, Vec2 to) const {
    std::optional<Vec2> nearest;
    for (const IndicatorLine& line : Lines)
        if (const auto point = CoordUtils::SectionIntersectionPoint(from, to, line.Point1, line.Point2))
            if (!nearest || (*point - from).Length() < (*nearest - from).Length()) nearest = point;
    return nearest;
}

// The point itself when it is within the field, else the nearest one on the field's edge.
Vec2 IndicatorField::FreePoint(Vec2 to) const {
    bool inside = false;
    std::optional<Vec2> nearest;
    for (const auto& [from, end] : Lines) {
        const Vec2 way = end - from, there = to - from;
        if ((from.y > to.y) != (end.y > to.y) && there.x < there.y / way.y * way.x) inside = !inside;
        const float length = way.Length();
        const float part = length > 0 ? std::clamp((there.x * way.x + there.y * way.y) / length / length, 0.f, 1.f) : 0;
        const Vec2 point = from + way * part;
        if (!nearest || (point - to).Length() < (*nearest - to).Length()) nearest = point;
    }
    return inside || !nearest ? to : *nearest;
}

// The direction in which an arrow there can move along the edge: {1, 0} at the upper and lower edge, {0, 1} at the sides.
Vec2 IndicatorField::AlongEdge(Vec2 at) const {
    Vec2 low = Lines[0].Point1, high = low;
    for (const auto& [corner, next] : Lines) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    const bool across = std::min(high.y - at.y, at.y - low.y) < std::min(high.x - at.x, at.x - low.x);
    return across ? Vec2{1, 0} : Vec2{0, 1};
}

// ---- the arrows in it

void IndicatorField::LateUpdate() {
    const GameUI* screen = GameUI::Here();
    if (!screen || !screen->Indicators) return;
    FadeWhereUseless(*screen->Indicators->Get<CanvasGroup>());
    const std::vector<Object*> arrows = ShownArrows(*screen->Indicators);
    if (Lines.empty() || arrows.empty()) return;
    KeepApart(arrows);
    for (Object* arrow : arrows) KeepOffBubbles(*arrow, arrows);
    KeepBelowSigns(arrows);
}

void IndicatorField::Move(Object& arrow, Vec2 by) const { arrow.SetWorldPosition(FreePoint(arrow.WorldPosition().xy() + by)); }

// Arrows to things in the same direction would cover each other. This moves them apart along the edge.
void IndicatorField::KeepApart(Arrows arrows) const {
    constexpr int kPasses = 30;  // enough for a column that ends at a button
    const float apart = arrows[0]->Rect->Width() * arrows[0]->Parent()->ToWorld().d;
    for (int pass = 0; pass < kPasses; ++pass)
        for (std::size_t i = 0; i < arrows.size(); ++i)
            for (std::size_t j = i + 1; j < arrows.size(); ++j) {
                const Vec2 way = (arrows[j]->WorldPosition() - arrows[i]->WorldPosition()).xy();
                const float half = (apart - way.Length()) / 2;
                if (half <= 0) continue;
                const bool across = std::abs(way.x) >= std::abs(way.y);
                const Vec2 aside = across ? Vec2{std::copysign(half, way.x), 0} : Vec2{0, std::copysign(half, way.y)};
                Move(*arrows[i], -aside);
                Move(*arrows[j], aside);
            }
}

// Moves an arrow that covers a bubble to the nearest place along the edge where it covers neither a bubble nor another arrow.
void IndicatorField::KeepOffBubbles(Object& arrow, Arrows others) const {
    constexpr float kGap = 1;
    const Rect at = Disc(arrow);
    if (!BubbleIn(at)) return;
    const auto coveredAfter = [&](Vec2 step) -> std::optional<Rect> {
        const Rect place{at.x + step.x, at.y + step.y, at.w, at.h};
        if (const auto bubble = BubbleIn(place)) return bubble;
        for (const Object* other : others)
            if (const Rect its = Disc(*other); other != &arrow && its.Touches(place)) return its;
        return std::nullopt;
    };
    const Vec2 along = AlongEdge(at.Center()), from = arrow.WorldPosition().xy();
    std::optional<Vec2> nearest;
    for (const Vec2 way : {along, -along}) {
        Vec2 step;
        while (const auto its = coveredAfter(step)) {  // next, try the place beside that
            const Vec2 apart = Vec2{at.w + its->w, at.h + its->h} / 2 + Vec2{kGap, kGap};
            step = (its->Center() - at.Center()) * along + apart * way;
        }
        step = FreePoint(from + step) - from;
        if (!coveredAfter(step) && (!nearest || step.Length() < nearest->Length())) nearest = step;
    }
    if (nearest) arrow.SetWorldPosition(from + *nearest);
}

// Moves the arrows below what hangs from the screen's upper edge: the guide's request and the gauges of barn and silo, which
// slide in and out.
void IndicatorField::KeepBelowSigns(Arrows arrows) const {
    constexpr float kWithPoint = 1.35f;
    const auto counter = [&](std::string_view name) { return Host().Parent()->Need(name).Rect->OnScreen(); };
    for (const Rect& sign : {KeptClear(), counter("Barn"), counter("Silo")})
        for (Object* arrow : arrows) {
            Rect at = arrow->Rect->OnScreen();
            at.h *= kWithPoint;
            if (sign.w > 0 && at.Touches(sign)) Move(*arrow, {0, sign.y - at.Top()});
        }
}

template Component& AddNamed<IndicatorField>(Object&);
template Component& AddNamed<IndicatorPoint>(Object&);
