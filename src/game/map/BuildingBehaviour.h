#pragma once

#include <memory>
#include <string_view>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "records/Buildings.h"

class Building;
class BuildingView;
namespace Net::Static {
struct BuildData;
struct ProductData;
}  // namespace Net::Static

// How one kind of map object behaves. A feature derives its class, overrides the steps it needs and adds a row to the table in
// game/farm/Behaviours.cpp. Listeners, timers and routines may belong to it and end with it.
//
//     class BenchBehaviour final : public BuildingBehaviour {
//      public:
//         using BuildingBehaviour::BuildingBehaviour;
//         void Activate() override { Select(); }
//     };
class BuildingBehaviour : public Owner {
 public:
    enum class BuildingBehaviourState : int { Start = 0, IsProgress, IsComplete };

    explicit BuildingBehaviour(::Building& building) : Building(building) {}

    ::Building& Building;
    std::shared_ptr<Net::AuthResponse::Build> DynamicDataCache;  // the copy of the record that E_BuildingRemove carries
    BuildingBehaviourState State() const { return _state; }

    // ---- the steps that the map calls; those that are not overridden cost nothing
    virtual void Activate() {}  // it was tapped
    // It was tapped on land that is for sale: offers the land. Objects that also react in their own way override it.
    virtual void ActivateOnLandForSale();
    // Another part of the game has led the player to this building, perhaps for a product that is made here. Buildings with a
    // panel override it: they select themselves and open the panel.
    virtual void Click(const Net::Static::ProductData* product = nullptr) { CenterCamOnMe(); }
    virtual void Start() {}            // once, before its first frame
    virtual void Update() {}           // every frame
    virtual void OneSecondUpdate() {}  // once a second, also out of view
    virtual void Destroy() {}          // the object is removed, or the player leaves the farm
    virtual void OnEnable() {}         // it comes into the camera's view; not called at the start, when it counts as in view
    virtual void OnDisable() {}        // it leaves the camera's view
    virtual void OnMouseDown() {}
    virtual void OnMouseMove() {}
    virtual void OnMouseUp();  // calls Activate or ActivateOnLandForSale when the touch was a tap

    // True when the release doesn't count as a tap: the finger moved or came from elsewhere, or this is a friend's farm.
    bool IsNotUP() const;
    bool IsDragged() const;  // a long press has turned into a move, and the building still follows the finger
    virtual bool WorksOnFriendFarm() const { return false; }
    bool CanDropLuckyCoin() const;  // one may be among the gains when it is cleared
    void Select() const;            // shows the frame around it if it can be moved, hides the frame otherwise
    static void Deselect();
    bool IsSelected() const;                     // the frame is around it, so the open panels are its own
    void ShowText(std::string_view text) const;  // shows a text above it for a moment
    enum class Zoom { Kept, Near, Own };         // unchanged; close enough to tap it; the player's own zoom
    void CenterCamOnMe(Zoom zoom = Zoom::Kept) const;
    void ComeToMe(Zoom zoom = Zoom::Kept) const;  // also closes the panels that the player had open elsewhere
    // After a tap: moves the view only as far as needed to show the building with all of its panels, so that the player finds
    // everything else where it was.
    void StayInView(Zoom zoom = Zoom::Kept) const;
    // Shows how something that the player has sent leaves from here, unless the player has turned to something else since the
    // request.
    void SeeOff(float seconds) const;

    BuildingView& View() const;
    const Net::Static::BuildData* StaticData() const;

 protected:
    void SetState(BuildingBehaviourState state) { _state = state; }

 private:
    BuildingBehaviourState _state = BuildingBehaviourState::Start;
};

// Capabilities that tools and panels look for: `building.As<ICanSowed>()`.
struct ICanRemoved {
    virtual void Remove() = 0;
};
struct ICanRepaired {
    virtual void Repair() = 0;
    virtual bool IsCanRepaired() const = 0;
};
struct ICanSowed {
    virtual void Sow(const Net::Static::ProductData& product) = 0;
    virtual bool IsCanSowed() const = 0;
};
struct ICanHarvested {
    virtual void Harvest() = 0;
    virtual bool IsCanHarvested() const = 0;
};
struct ICanFertilized {
    virtual void Fertilize(bool multiMove) = 0;
    virtual bool IsCanFertilized() const = 0;
};
struct ICanAxelerated {
    virtual void Axelerate() = 0;   // finishes the job for rubies
    virtual void AdvAxelerate() {}  // shortens it after an advert
    // Shows the panel of its next slot in progress; false when there is none.
    virtual bool TryInitProcessPanel() { return false; }
};
