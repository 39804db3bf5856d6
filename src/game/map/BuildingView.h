#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Names.h"
#include "engine/Object.h"
#include "engine/draw/MapPointer.h"
#include "engine/draw/Sprite.h"
#include "game/map/Building.h"

class ViewAddon;
struct MapKind;

// The look of a building and the area where it can be touched. All of it comes from content/: the picture map/<kind> with its
// outline, the figure animations/<kind>.json, and templates/map/<kind>.xml for everything else (docs/map.md).
//
// A kind's other looks are its skins: "wheat2" shows map/<kind>.wheat2, "default" shows map/<kind>. Extras that only some kinds
// have are add-ons (ViewAddons.h): view.Get<ProduceView>() is null when the kind lacks it.
class BuildingView final : public Component, public IMapPointer {
 public:
    // Creates a view at the parent's origin, without a record. Null when the kind has no picture; that is logged once. `look`
    // chooses among the pictures of a kind that has several.
    static BuildingView* Make(std::string_view kind, Object* parent = nullptr, std::uint64_t look = 0);
    // Creates the Building for a record. Without `slots` it takes those of the player's record.
    Building& Init(std::shared_ptr<Net::AuthResponse::Build> data);
    Building& Init(std::shared_ptr<Net::AuthResponse::Build> data, SharedList<Net::AuthResponse::PlayerSlot> slots);

    std::string RegionId;  // the region on which it stands while that is not bought, else ""
    int CellWidth = 1, CellHeight = 1;
    // Relative to the view's position: the middle of the footprint, and the picture's upper and lower edge above and below it.
    Vec3 CenterObject, CenterTopObject, CenterBottomObject;

    Building* Owned() const { return _building.get(); }
    std::int64_t Id() const { return _building ? _building->Id() : std::numeric_limits<std::int64_t>::min(); }
    const std::shared_ptr<Net::AuthResponse::Build>& BuildData() const;
    const std::string& Kind() const;
    Object& Content() const { return *_content; }  // the parent of its pictures; its origin is the footprint's front corner
    bool Active() const;                           // at least partly in the camera's view
    // True when a tap on this point, relative to the view, reaches the building. False for example when a house hides it there.
    bool IsTouchedAt(Vec2 point) const;

    // ---- looks
    void SetCanBuild();                        // its usual look
    void SetCanNotBuild();                     // reddish, and what stands on the taken cells shows through it
    void SetSpritesColor(const Color& color);  // not for texts, figures marked as excluded, and goods of an order
    void ShowHideShadows(bool shown);
    void SetDragged();            // call it when the building is taken off the ground to be placed or moved
    void UnsetDragged();          // call it when the building is put down; raises dust
    Vec2 GetCursorDelta() const;  // from the anchor to the footprint's front cell

    // ---- figures (animated parts), except those that the template marks as excluded
    void SetSkeletonSkin(std::string_view skin, const std::vector<std::string>& excludeNamedObjects = {});
    void SetSkeletonPlayAnimation(std::string_view animation, bool loop, std::function<void()> endCallback = {},
                                  float startProgress = 0);
    // Shows the end of the animation at once.
    void EndSkeletonPlayAnimation(std::string_view animation, bool loop, std::function<void()> endCallback = {});
    float GetSkeletonAnimationDuration(std::string_view animation) const;  // in seconds; 0 when no figure has it

    // ---- the pointer. The animals of a yard pass their touches on to these functions.
    void PointerDown() override;
    void PointerDrag() override;
    void PointerUp() override;
    void PointerExit() override;

    ~BuildingView() override;
    void Start() override;
    void OnDestroy() override;

 private:
    void SetUp(const MapKind& kind, std::uint64_t look);
    void Touch(const Sprite& sprite);
    void SetAlpha(float alpha);
    std::vector<ViewAddon*> Addons() const;
    std::vector<SkeletonAnimator*> Skeletons() const;
    void PlaySkeletons(std::string_view animation, bool loop, std::function<void()> endCallback, float startProgress);

    const MapKind* _kind = nullptr;
    std::unique_ptr<Building> _building;
    Object* _content = nullptr;
    PolygonCollider* _collider = nullptr;
    SpriteRenderer* _picture = nullptr;  // null when the kind has only a figure
};
