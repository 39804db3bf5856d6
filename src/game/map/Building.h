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

// Anything that stands on the farm: what the configuration says of its kind, what the player's record says of it, its slots, what
// it looks like and how it behaves. Its view owns it.
class Building final : public Owner {
 public:
    Building(BuildingView& view, const Net::Static::BuildData* staticData, std::shared_ptr<Net::AuthResponse::Build> dynamicData,
             SharedList<Net::AuthResponse::PlayerSlot> slots);
    ~Building() override;

    static constexpr std::int64_t kOnCursor = -1;  // the id of one that is not built yet; it only shows itself

    BuildingView& View;
    const Net::Static::BuildData* const StaticData;  // null when the configuration lacks the kind
    const std::shared_ptr<Net::AuthResponse::Build> DynamicData;
    SharedList<Net::AuthResponse::PlayerSlot> Slots;  // empty on land that is not bought
    std::unique_ptr<BuildingBehaviour> Behavior;      // null for some kinds
    bool IsRemoveNow = false;                         // a removal is under way
    bool IsBlockMove = false;

    std::int64_t Id() const { return DynamicData->Id; }
    const std::string& Type() const { return DynamicData->Type; }
    const std::string& Group() const;  // "" without StaticData
    bool Moveable() const;
    std::shared_ptr<Net::AuthResponse::PlayerSlot> FirstSlot() const;
    std::string ReplacerID() const;  // the kind that takes its place when it is removed
    Object& GetAlertArea() const;    // bubbles and arrows hang here

    // The behaviour as a class or as one of the capabilities: building.As<ICanSowed>(). Null when it is something else.
    template <class T>
    T* As() const {
        return dynamic_cast<T*>(Behavior.get());
    }

    void CollectSlots();             // from the player's record
    void LeaveMap(float stays = 0);  // its record has gone; its picture may stay for some more seconds
    void RaiseRemoval();

 private:
    void Vanish();
};
