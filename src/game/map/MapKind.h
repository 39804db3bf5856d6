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

// What all buildings of a kind share. Each kind is read once.
struct MapKind {
    std::string Id;
    Sprite Picture;             // empty when the kind has only a figure
    std::vector<Sprite> Looks;  // map/<kind>.1, .2 … of a kind that has no map/<kind>: each object shows one of them
    bool HasFigure = false;     // animations/<kind>.json
    int Width = 1, Height = 1;  // of the footprint in cells, along x and y of the data frame
    SortingLayer Layer = SortingLayer::Building;
    Vec2 Front;  // the footprint's front corner, relative to the position of its anchor
    std::vector<MapPart> Parts;

    // Null when there is neither a picture nor a figure of the kind.
    static const MapKind* Find(std::string_view kind);
    static void Clear();  // call it when the configuration or the content may have changed

    // The sprite map/<kind>.<skin>; Picture for "default". Empty when there is none.
    Sprite Skin(std::string_view skin) const;
    // The outline of a sprite, in world units relative to its front pixel. Several outlines are joined into one.
    static const Outline& OutlineOf(Sprite sprite);
};
