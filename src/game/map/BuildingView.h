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

// What a building looks like and where it is touched. Everything of a kind comes from content/: its picture map/<kind> with the
// outline, its figure animations/<kind>.json, and templates/map/<kind>.xml for what else it needs (docs/map.md).
//
// The kind's looks are its skins: "wheat2" shows map/<kind>.wheat2, "default" shows map/<kind>. What only some kinds have are
// add-ons (ViewAddons.h): view.Get<ProduceView>(), null when the kind lacks it.
class BuildingView final : public Component, public IMapPointer {
 public:
    // A new one at the map's origin, without a record; null, with one warning, when there is no picture of the kind.
    // `look` chooses among the pictures of a kind that has several.
    static BuildingView* Make(std::string_view kind, Object* parent = nullptr, std::uint64_t look = 0);
    // Binds the record and makes the building with its behaviour. Its slots are looked up in the player's record.
    Building& Init(std::shared_ptr<Net::AuthResponse::Build> data);
    Building& Init(std::shared_ptr<Net::AuthResponse::Build> data, SharedList<Net::AuthResponse::PlayerSlot> slots);

    std::string RegionId;  // while it stands on land that is not bought
    int CellWidth = 1, CellHeight = 1;
    Vec3 CenterObject, CenterTopObject,
        CenterBottomObject;  // from its place: the middle of the footprint, the highest and lowest edge

    Building* Owned() const { return _building.get(); }
    std::int64_t Id() const { return _building ? _building->Id() : std::numeric_limits<std::int64_t>::min(); }
    const std::shared_ptr<Net::AuthResponse::Build>& BuildData() const;
    const std::string& Kind() const;
    Object& Content() const { return *_content; }  // its pictures; its origin is the footprint's front corner
    bool Active() const;                           // in sight

    // ---- looks
    void SetCanBuild();
    void SetCanNotBuild();
    void SetSpritesColor(const Color& color);
    void ShowHideShadows(bool shown);
    void SetDragged();            // it hangs on the finger
    void UnsetDragged();          // it is put down, with dust
    Vec2 GetCursorDelta() const;  // from the placement cursor to its place

    // ---- figures: the parts that move, without those that the template excludes
    void SetSkeletonSkin(std::string_view skin, const std::vector<std::string>& excludeNamedObjects = {});
    void SetSkeletonPlayAnimation(std::string_view animation, bool loop, std::function<void()> endCallback = {},
                                  float startProgress = 0);
    void EndSkeletonPlayAnimation(std::string_view animation, bool loop,
                                  std::function<void()> endCallback = {});  // shows its end at once
    float GetSkeletonAnimationDuration(std::string_view animation) const;   // 0 when none has it

    // ---- the pointer; animals in a yard pass theirs on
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
    std::vector<SkeletonAnimator*> Skeletons() const;
    void PlaySkeletons(std::string_view animation, bool loop, std::function<void()> endCallback, float startProgress);

    const MapKind* _kind = nullptr;
    std::unique_ptr<Building> _building;
    Object* _content = nullptr;
    PolygonCollider* _collider = nullptr;
    SpriteRenderer* _picture = nullptr;  // the main one
    std::vector<ViewAddon*> _addons;
};
