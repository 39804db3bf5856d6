#include "game/map/GrassPatch.h"

#include <algorithm>

#include "base/Dice.h"
#include "engine/Object.h"
#include "engine/draw/WorldPicture.h"

// How far tufts are moved at random, in world units; if it were more, there would be gaps between them.
constexpr float kStray = 0.5f;

GrassPatch::GrassPatch() {
    SetLayer(SortingLayer::Ground);
    SetOrder(1);  // over the valley's pages
}

void GrassPatch::SetPlaces(std::vector<Vec2> places) {
    _places = std::move(places);
    std::sort(_places.begin(), _places.end(), [](Vec2 a, Vec2 b) { return a.y != b.y ? a.y > b.y : a.x < b.x; });
    Changed();
}

void GrassPatch::SetPicture(const std::string& sprite, Vec2 front, float scale) {
    _picture = Sprites::Get(sprite);
    _scale = scale;
    _places = {front};
    Changed();
}

void GrassPatch::Compose(std::vector<DrawCommand>& commands, float) {
    if (_picture) {
        commands.push_back(
            PlaceSprite(*_picture.Data(), Host().ToWorld() * Affine{_scale, 0, 0, _scale, _places[0].x, _places[0].y}, Tint()));
        return;
    }
    static const std::vector<std::string> looks = Sprites::List("map/wild_grass.");
    if (looks.empty()) return;
    commands.reserve(_places.size());
    for (Vec2 place : _places) {
        // The look depends only on the place, so each tuft keeps it in every frame.
        Dice dice(std::uint64_t(std::int64_t(place.x * 10)) << 32 ^ std::uint64_t(std::int64_t(place.y * 20)));
        const Sprite look = Sprites::Get(looks[std::size_t(dice.Below(0, std::int64_t(looks.size())))]);
        const float flip = dice.Below(0, 2) ? -1 : 1;
        place += Vec2{float(dice.Share()) - 0.5f, float(dice.Share()) / 2 - 0.25f} * kStray;
        commands.push_back(PlaceSprite(*look.Data(), Host().ToWorld() * Affine{flip, 0, 0, 1, place.x, place.y}, Tint()));
    }
}
