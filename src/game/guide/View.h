#pragma once

#include "game/map/GameMode.h"

struct GuidePart;

// What is on the screen while the guide is at a part.
struct GuideScene {
    enum On { Farm, Panel, Window, Phrase };  // what lies on top; Phrase: the window in which the guide speaks

    On Top = Farm;
    ::GameMode Mode = GameMode::Normal;
    double Rested = 0;           // seconds since the last touch, but not more than the top window has been open
    bool IsFree = true;          // no animation has to be watched to its end (Stage), and no conversation is waiting
    bool LevelWaits = false;     // the window of a new level is about to open
    bool IsPhraseShown = false;  // the part's phrase is on the screen
    bool HasPress = false;       // the next widget to press is visible
    bool HasWayOut = false;      // GuidePresses::WayOut() has found something
    bool HasPlace = false;       // the part has a place on the map
    bool IsNewPlace = false;     // the camera hasn't gone there yet
    bool IsCovered = false;      // a panel lies over the place
    bool IsInPanel = false;      // the action panel shows the place's own tools
    bool IsOwnView = false;      // the player has moved the camera since it last flew anywhere
    bool Collides = false;       // something is in the way of the building that the player is placing
};

// What the guide does in such a scene.
struct GuideView {
    enum At { Nothing, Press, WayOut, Place };

    At Arrow = Nothing;
    bool Speaks = false;        // shows the part's phrase or hint
    bool MovesCamera = false;   // moves the camera to the place
    bool ClosesPanels = false;  // closes the panels that cover the place
    bool MakesRoom = false;     // moves the building that is being placed back to a free spot

    bool operator==(const GuideView&) const = default;
};

GuideView Decide(const GuidePart& part, const GuideScene& now);
