#pragma once

#include <memory>
#include <string>

#include "base/Owner.h"
#include "engine/Names.h"
#include "records/Buildings.h"

class BuildingBehaviour;
class BuildingView;
namespace Net::Static {
struct BuildData;
}

// Any object on the farm: its kind's configuration, its record, its slots, its view and its behaviour. The view owns it.
class Building final : public Owner {
 public:
    Building(BuildingView& view, const Net::Static::BuildData* staticData, std::shared_ptr<Net::AuthResponse::Build> dynamicData,
             SharedList<Net::AuthResponse::PlayerSlot> slots);
    ~Building() override;

    // The id of a building that is not built yet and only shows on the placement cursor.
    static constexpr std::int64_t kOnCursor = -1;

    BuildingView& View;
    const Net::Static::BuildData* const StaticData;  // null when the configuration lacks the kind
    const std::shared_ptr<Net::AuthResponse::Build> DynamicData;
    SharedList<Net::AuthResponse::PlayerSlot> Slots;  // empty on land that is not bought
    std::unique_ptr<BuildingBehaviour> Behavior;      // null for kinds that don't react to taps
    bool IsRemoveNow = false;                         // a removal is under way
    bool IsBlockMove = false;

    std::int64_t Id() const { return DynamicData->Id; }
    const std::string& Type() const { return DynamicData->Type; }
    const std::string& Group() const;  // "" without StaticData
    bool Moveable() const;
    std::shared_ptr<Net::AuthResponse::PlayerSlot> FirstSlot() const;
    std::string ReplacerID() const;  // the kind that takes its place when it is removed
    Object& GetAlertArea() const;    // the parent of bubbles and arrows

    // The behaviour as a class or as one of its capabilities: building.As<ICanSowed>(). Null when it isn't one.
    template <class T>
    T* As() const {
        return dynamic_cast<T*>(Behavior.get());
    }

    void CollectSlots();             // reads Slots again from the player's record
    void LeaveMap(float stays = 0);  // call it when the record is gone; the picture stays for that many more seconds
    void RaiseRemoval();             // raises E_BuildingRemove; only for buildings with a behaviour

 private:
    void Vanish();
};
