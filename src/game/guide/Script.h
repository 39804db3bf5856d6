#pragma once

#include <any>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/guide/ArrowUIAlert.h"
#include "records/Consum.h"

class Building;
class TutorialPlowmere;

// An event of the game that ends a part; see Ends.h.
struct GuideEnd {
    std::any Fits;                           // bool (*)(const Event&)
    void (*Await)(TutorialPlowmere& guide);  // makes it listen to that kind of event
    bool OnlyNow = false;                    // counts only while the guide is at its step, not before

    template <class Event>
    bool IsMetBy(const Event& event) const {
        const auto* fits = std::any_cast<bool (*)(const Event&)>(&Fits);
        return fits && (*fits)(event);
    }
};

// What the guide says, shows and waits for. A step is a story of its own; its parts follow each other. A phrase and a hint end
// when the player goes on. Anything else is his to do, and ends as soon as it or a later part of the step is done, whenever that
// was.
struct GuidePart {
    struct Press {
        std::string_view Widget;  // "PanelActions/sickle"; without a window: of the main screen
        ArrowSide Side = ArrowSide::TOP;
    };

    std::int32_t Id = 0;  // the player's device remembers it: a part keeps its own, and a new one gets a free one between

    std::string_view Says, Who = "alfred";  // a phrase by its key; a picture instead of it: "guide/seed"
    std::string_view Hint;                  // a figure that shows how it is done, with its words

    bool (*SkipIf)() = nullptr;  // whoever this holds for needs no such words

    std::string_view Over;  // a window that may stay open below the phrase
    bool IsHigh = false;    // the phrase leaves the screen's lower edge free, of which it speaks

    // ---- what the player does
    bool (*Done)() = nullptr;           // the farm shows that it is done
    std::optional<GuideEnd> Ends;       // an event tells it
    std::string_view Buys;              // a kind of building: arrows lead through the shop
    std::string_view Asks;              // what the bubble above the guest house repeats meanwhile
    Consums (*Needs)() = nullptr;       // goods that he must have for it: arrows lead to where they are made
    std::vector<Press> Presses;         // what to press, as soon as it is in sight; the first that is
    std::string (*Choice)() = nullptr;  // goes before them: one of several things in the window
    std::string_view Forbids;           // a tool that he would regret
    bool IsTask() const { return Done || Ends; }
    bool ComesSoon = false;  // the view waits for it where it is

    // ---- where: the camera goes there, and an arrow stands there while something is to be done
    std::string_view At;            // the first building of that kind
    Building* (*Find)() = nullptr;  // or whatever this finds
    float Zoom = 1;                 // from how far, in steps
    bool IsSmall = false;           // what he touches there: the view comes near even if he sees the place already
    bool HasPlace() const { return Find || !At.empty(); }
    bool LacksGoods() const;
    bool LacksCoins() const;
    Building* Place() const;  // for missing goods: where they are made. Null when there is none
    bool MustWait() const;    // it takes something that only time brings, or other work
    // The player does nothing for it: a boat comes, a site gets ready, a level is reached.
    bool IsPassive() const { return IsTask() && !HasPlace() && Presses.empty() && Buys.empty(); }
};

struct GuideStep {
    std::string_view Id;
    std::int64_t UpTo;           // players above this level are spared it
    bool (*SkipIf)() = nullptr;  // so are those for whom this holds when it begins
    bool AtLeisure = false;      // nothing waits for it: it comes when the player turns to it, or looks on
    std::vector<GuidePart> Parts;
    bool Closing = false;                       // it belongs to the step before it, and is skipped with that
    void (*Then)(bool skipped) = nullptr;       // what its end brings with it
    bool Rests = false;                         // a longer pause follows: the new level is to be looked at first
    std::string_view Story = "start tutorial";  // for the statistics; without one they hear nothing
    bool IsMilestone = false;                   // who has come so far is counted as a player won
};

// In the order of rules/GuideSteps.h.
std::span<const GuideStep> GuideScript();
const GuideStep* FindGuideStep(std::string_view id);
// Wishes of customers, and work on the fields. He leads through one while he himself has to wait: for a boat, a level, money.
std::span<const GuidePart> GuideWishes();
// The one that is granted most easily. Where there is none, whoever lacks coins clears what brings some, and all others go to
// their fields.
const GuidePart* EasiestWish(bool lacksCoins);
