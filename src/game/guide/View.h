#pragma once

#include "game/map/GameMode.h"

struct GuidePart;

// What the player has before him while the guide leads him through a part.
struct GuideScene {
    enum On { Farm, Panel, Window, Words };  // what lies on top; the words are the guide's own

    On Top = Farm;
    ::GameMode Mode = GameMode::Normal;
    double Rested = 0;        // seconds since he has touched anything, or since the window came
    bool IsFree = true;       // nothing is to be seen to its end (Stage), and nobody else is about to speak
    bool LevelWaits = false;  // to be celebrated
    bool IsTold = false;      // the part's words are on the screen
    bool HasPress = false;    // what he is to press is in sight
    bool HasWayOut = false;   // of what he has opened
    bool HasPlace = false;    // on the map,
    bool IsNewPlace = false;  // to which the view has not gone yet,
    bool IsCovered = false;   // by a panel,
    bool IsInPanel = false;   // which may be its own
    bool IsOwnView = false;   // he has moved it himself since it last went anywhere
    bool Collides = false;    // what he is about to build stands in the way of something
};

// What the guide does about it.
struct GuideView {
    enum At { Nothing, Press, WayOut, Place };

    At Arrow = Nothing;
    bool Speaks = false;        // his words or his hint come next
    bool Looks = false;         // the view goes to the place
    bool ClosesPanels = false;  // they lie over it
    bool MakesRoom = false;     // what is about to be built goes back to a free place

    bool operator==(const GuideView&) const = default;
};

GuideView Decide(const GuidePart& part, const GuideScene& now);
