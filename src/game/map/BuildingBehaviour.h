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
    bool IsDragged = false;                                      // a hold has turned into a move
    std::shared_ptr<Net::AuthResponse::Build> DynamicDataCache;  // a copy for those who hear of its removal
    BuildingBehaviourState State() const { return _state; }

    // ---- the steps. What is not overridden costs nothing.
    virtual void Activate() {}  // it was tapped
    // Something else has led the player here, perhaps for a product that is made here. A building with a panel selects itself and
    // opens it.
    virtual void Click(const Net::Static::ProductData* product = nullptr) { CenterCamOnMe(); }
    virtual void Start() {}            // once, before its first frame
    virtual void Update() {}           // every frame
    virtual void OneSecondUpdate() {}  // once a second, also out of sight
    virtual void Destroy() {}          // the object leaves the map
    virtual void OnEnable() {}         // it comes into sight; it begins as seen
    virtual void OnDisable() {}        // it leaves the sight
    virtual void OnMouseDown() {}
    virtual void OnMouseMove() {}
    virtual void OnMouseUp();  // opens it when this was a tap

    // The release does not count as a tap: the finger moved, or came from elsewhere, or this is a friend's farm.
    bool IsNotUP() const;
    virtual bool WorksOnFriendFarm() const { return false; }
    bool CanDropLuckyCoin() const;  // when it is cleared
    void Select() const;            // shows the frame around it if it can be moved, hides the frame otherwise
    static void Deselect();
    bool IsSelected() const;                     // by the frame, which goes with the panels: those that are open now are its own
    void ShowText(std::string_view text) const;  // above it, for a moment
    enum class Zoom { Kept, Near, Own };         // as it is; near enough for a finger; back to the player's own
    void CenterCamOnMe(Zoom zoom = Zoom::Kept) const;
    void ComeToMe(Zoom zoom = Zoom::Kept) const;  // the player was elsewhere; what he had open there closes
    // After a tap: moves the view only as far as needed to show the building with all of its panels, so that what the player taps
    // next is still where he saw it.
    void StayInView(Zoom zoom = Zoom::Kept) const;
    // Shows how something that the player has sent leaves from here, unless he has turned to something else since he asked for
    // it.
    void SeeOff(float seconds) const;

    BuildingView& View() const;
    const Net::Static::BuildData* StaticData() const;

 protected:
    void SetState(BuildingBehaviourState state) { _state = state; }

 private:
    BuildingBehaviourState _state = BuildingBehaviourState::Start;
};

// What tools and panels may ask of a behaviour: `building.As<ICanSowed>()`.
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
    virtual void Axelerate() = 0;                         // for rubies
    virtual void AdvAxelerate() {}                        // after an advert
    virtual bool TryInitProcessPanel() { return false; }  // shows the next of its works, if there is one
};
