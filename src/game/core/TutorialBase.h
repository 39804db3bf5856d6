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

// The guide through the first days, as all others see it: Global::Instance()->Tutorial, always there on the farm. What it says
// here is what holds without a guide.
class TutorialBase : public Component {
 public:
    virtual void Init() {}  // the farm is there

    // Where the player should put a building that he has just bought. When it says so, it has moved the camera there.
    virtual bool CheckBuyBuilding(const Net::Static::BuildData&, Cell& /*at*/) { return false; }
    virtual std::string_view NextToBuy() { return {}; }            // the kind for which he sends the player to the shop
    virtual bool IsPaddlerReady(const Building&) { return true; }  // the visitor may come
    virtual bool IsBlockShowFreeTry() { return false; }            // the delivery boat does not offer its first trip yet
    virtual bool IsBlockBoatPierIndicator() { return false; }      // the guide's own arrow shows the way to the pier
    virtual bool CanShowIndicatorOnLucas() { return true; }        // true: paddlers leave their arrows alone

    virtual void CompleteTutorialStep(const std::string& /*step*/, bool /*skipped*/) {}
    virtual void CompleteTutorialStepPart(std::int32_t /*part*/, bool /*silent*/) {}
    virtual bool IsShowedArrowUI() const { return false; }
    virtual bool IsLeading() { return false; }  // the player has something to do for him

    void BoatArrived() { EventManager::TriggerEvent(E_PierBoatArrived{}); }
};
