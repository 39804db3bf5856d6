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

// An event of the game that ends a part. Ends.h makes them.
struct GuideEnd {
    std::any Fits;                           // bool (*)(const Event&)
    void (*Await)(TutorialPlowmere& guide);  // makes the guide listen to that kind of event
    bool OnlyDuringStep = false;             // counts only while the guide is at the part's step

    template <class Event>
    bool IsMetBy(const Event& event) const {
        const auto* fits = std::any_cast<bool (*)(const Event&)>(&Fits);
        return fits && (*fits)(event);
    }
};

// A part of a step: something that the guide says, shows or waits for. A phrase ends when the player taps to go on, a hint when
// it opens. All others are tasks. A task ends as soon as it or a later task of its step is done, even if that was before the
// guide came to it.
struct GuidePart {
    struct Press {
        std::string_view Widget;  // "PanelActions/sickle"; a path without a window belongs to the main screen
        ArrowSide Side = ArrowSide::TOP;
    };

    // Stored on the player's device: never change it. Ids rise through the script, with gaps for new parts.
    std::int32_t Id = 0;

    std::string_view Says, Who = "alfred";  // a phrase: its text key, or a picture ("guide/seed"); and the person who says it
    std::string_view Hint;                  // an animation that shows how it is done; its text is "tutor." + Hint

    bool (*SkipIf)() = nullptr;  // the phrase or hint is left out if this is true

    std::string_view Over;  // the phrase is about this window, which stays open below it
    // The phrase is about the open friends' list at the lower edge of the screen. It stands above the list, and doesn't wait
    // until the player has read the chat.
    bool OverFriends = false;

    // ---- tasks
    bool (*Done)() = nullptr;           // true when the farm shows that the task is done
    std::optional<GuideEnd> Ends;       // or the event that ends it
    std::string_view Buys;              // a kind of building to buy: arrows lead through the shop
    std::string_view Asks;              // text key of the hint at the top of the screen (InfoAlert) during the task
    Consums (*Needs)() = nullptr;       // goods that the task takes: while some are missing, arrows lead to where they are made
    std::vector<Press> Presses;         // widgets to press: the arrow points at the first visible one
    std::string (*Choice)() = nullptr;  // path of a widget to press before them, such as one of several cards; "" if none
    std::string_view Forbids;           // a tool that is disabled during the task
    bool IsTask() const { return Done || Ends; }
    bool ComesSoon = false;  // the task ends by itself within seconds: the guide doesn't help with other work meanwhile

    // ---- the place: the camera goes there, and during a task an arrow points at it
    std::string_view At;            // the first building of that kind
    Building* (*Find)() = nullptr;  // or the one that this returns
    float Zoom = 1;                 // zoom step of the camera; a higher one shows more of the farm
    bool IsSmall = false;           // what the player touches there is small: the camera zooms in even if the place is in view
    bool HasPlace() const { return Find || !At.empty(); }
    bool LacksGoods() const;
    bool LacksCoins() const;
    Building* Place() const;  // while goods are missing: where they are made. Null when there is none
    bool MustWait() const;    // the player can't go on now: money is missing, or goods are still being made
    // The player can only wait for its end: a boat arrives, a site gets ready, a level is reached.
    bool IsPassive() const { return IsTask() && !HasPlace() && Presses.empty() && Buys.empty(); }
};

struct GuideStep {
    std::string_view Id;
    std::int64_t UpTo;           // players above this level skip the step
    bool (*SkipIf)() = nullptr;  // players for whom this is true when the step begins skip it, too
    bool AtLeisure = false;      // not urgent: begins when the player selects its object or pauses (TutorialPlowmere::IsTime)
    std::vector<GuidePart> Parts;
    bool Closing = false;                       // belongs to the step before it, and is skipped together with it
    void (*Then)(bool skipped) = nullptr;       // called at the end of the step
    bool Rests = false;                         // a longer pause follows, in which the player can explore the new level
    std::string_view Story = "start tutorial";  // category in the statistics; "": not reported
    bool IsMilestone = false;                   // its end is reported as the end of the tutorial
};

// All steps, in the order of rules/GuideSteps.h.
std::span<const GuideStep> GuideScript();
const GuideStep* FindGuideStep(std::string_view id);
// What the guide helps with while its own part has to wait for a boat, a level or money: customers' orders, clearing land and
// work on the fields. Their Ids are negative.
std::span<const GuidePart> GuideSideTasks();
// The order that lacks the least. If there is none: something to clear that yields coins, if the player `lacksCoins`, or else
// work on the fields. Null if there is nothing to do.
const GuidePart* EasiestSideTask(bool lacksCoins);
