#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/Inventory.h"
#include "game/guide/ArrowUIAlert.h"

class Building;

// What the guide says, shows and waits for. A step is a story of its own; its parts follow each other. A phrase and a hint end
// when the player goes on. Anything else is his to do, and ends as soon as it is done, whenever that was.
struct GuidePart {
    struct Press {
        std::string_view Widget;  // "PanelActions/sickle"; without a window: of the main screen
        ArrowSide Side = ArrowSide::TOP;
    };

    std::int32_t Id = 0;
    std::string_view Says, Who = "alfred";  // a phrase by its key; a picture instead of it: "guide/seed"
    std::string_view Hint;                  // a figure that shows how it is done, with its words

    std::string_view Over;  // a window that may stay open below the phrase

    // ---- what the player does
    bool Waits = false;                          // an event tells that it is done (Happenings.cpp)
    bool (*Done)() = nullptr;                    // the farm shows it
    std::string_view Until;                      // the same: this kind of building stands there
    std::string_view Opens;                      // the same: this window has been opened
    std::int32_t Before = 0;                     // the same: this part, to which it leads, is behind him
    std::string_view Buys;                       // a kind of building: arrows lead through the shop
    std::string_view Asks;                       // what the bubble above the guest house repeats meanwhile
    ProjectUtils::Consums (*Needs)() = nullptr;  // goods that he must have for it: arrows lead to where they are made
    std::vector<Press> Presses;                  // what to press, as soon as it is in sight; the first that is
    std::string (*Choice)() = nullptr;           // goes before them: one of several things in the window
    bool IsTask() const { return Waits || Done || !Until.empty() || !Opens.empty(); }

    // ---- where: the camera goes there, and an arrow stands there while something is to be done
    std::string_view At;            // the first building of that kind
    Building* (*Find)() = nullptr;  // or whatever this finds
    float Zoom = 1;                 // from how far, in steps
    bool HasPlace() const { return Find || !At.empty(); }
};

struct GuideStep {
    std::string_view Id;
    std::int64_t UpTo;  // players above this level are spared it
    bool (*Gone)();     // what it is about is not there; may be null
    std::vector<GuidePart> Parts;
    std::string_view Story = "start tutorial";  // for the statistics
    bool Closing = false;                       // ends the step before it, and is skipped with that
};

// In the order of rules/GuideSteps.h.
std::span<const GuideStep> GuideScript();
const GuideStep* FindGuideStep(std::string_view id);
// While the guide himself has to wait, for a boat or a level: the wish that a customer is granted most easily. Null when there
// is none.
const GuidePart* EasiestWish();
