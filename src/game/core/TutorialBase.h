#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/Component.h"
#include "game/core/EventManager.h"
#include "game/core/events/TutorialEvents.h"

class Building;
struct Cell;
namespace Net::Static {
struct BuildData;
}

// The guide through the first days, as the rest of the game sees it: Global::Instance()->Tutorial, which exists as long as the
// farm's scene. When the game runs without a guide, that is an object of this base class.
class TutorialBase : public Component {
 public:
    virtual void Init() {}  // called when the farm is ready

    // Sets `at` to the cell where the player should put the new building, moves the camera there, and returns true. Returns
    // false when the player may put it anywhere.
    virtual bool CheckBuyBuilding(const Net::Static::BuildData&, Cell& /*at*/) { return false; }
    virtual std::string_view NextToBuy() { return {}; }            // the kind that the player should buy in the shop now; or ""
    virtual bool IsPaddlerReady(const Building&) { return true; }  // whether this visitor may come
    virtual bool IsBlockShowFreeTry() { return false; }            // true: the delivery boat doesn't offer its first trip yet
    virtual bool IsBlockBoatPierIndicator() { return false; }      // true: the guide's own arrow points to the pier
    virtual bool CanShowIndicatorOnLucas() { return true; }        // despite its name, true hides the paddlers' arrows

    virtual void CompleteTutorialStep(const std::string& /*step*/, bool /*skipped*/) {}
    virtual void CompleteTutorialStepPart(std::int32_t /*part*/, bool /*silent*/) {}
    virtual bool IsShowedArrowUI() const { return false; }
    virtual bool IsLeading() { return false; }  // true while the player has something to do for the guide

    void BoatArrived() { EventManager::TriggerEvent(E_PierBoatArrived{}); }
};
