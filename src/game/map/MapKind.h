#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Collider.h"
#include "engine/ui/Templates.h"

// An element of templates/map/<kind>.xml: a part of the look or an add-on.
struct MapPart {
    std::string Kind;
    Attributes Values;
    std::vector<MapPart> Children;
};

// What all buildings of a kind share; read once.
struct MapKind {
    std::string Id;
    Sprite Picture;             // empty for one that is a figure only
    std::vector<Sprite> Looks;  // map/<kind>.1, .2 …: for a kind without one picture each object takes one of them
    bool HasFigure = false;     // animations/<kind>.json
    int Width = 1, Height = 1;  // of the footprint in cells: along data x and y
    SortingLayer Layer = SortingLayer::Building;
    Vec2 Front;  // the footprint's front corner, from the place of its anchor
    std::vector<MapPart> Parts;

    // Null when there is neither a picture nor a figure of the kind.
    static const MapKind* Find(std::string_view kind);
    static void Clear();  // between tests

    // The look called so: map/<kind>.<skin>; the picture itself for "default". Empty when there is none.
    Sprite Skin(std::string_view skin) const;
    // The outline of a sprite in world units from its front pixel, all its parts joined.
    static const Outline& OutlineOf(Sprite sprite);
};
