#include "game/map/Valley.h"

#include <cmath>

#include "base/EnumerableEx.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/Files.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "game/map/CoordUtils.h"

using IsometricUtils::kTileHeight;

namespace {

constexpr float kWidest = 1000;  // half cells

bool IsPlace(const std::vector<float>& place) {
    return place.size() == 2 && std::abs(place[0]) <= kWidest && std::abs(place[1]) <= kWidest;
}

// Waves, glints and ripples that fade in and out. To cost little time, only a few exist at once, all within the camera's view,
// and they move ten times a second at most.
class MovingWater final : public Component {
 public:
    struct Kind {
        std::vector<std::string> Sprites;
        std::vector<Vec2> Places;
        Vec2 Drift;  // how far it moves while it is shown
        float Seconds = 4, Strength = 1;
        int Count = 4;
    };

    void AddKind(Kind kind) {
        if (kind.Places.empty()) return;
        const std::size_t number = _kinds.size();
        for (int i = 0; i < kind.Count; ++i) {
            Object& object = Object::Make("water", &Host());
            auto& renderer = object.Add<SpriteRenderer>();
            renderer.SetLayer(SortingLayer::Shadow);
            object.SetActive(false);
            _lives.push_back({object, renderer, number, {}, -kind.Seconds * (float(i) + 0.5f) / float(kind.Count)});
        }
        _kinds.push_back(std::move(kind));
    }

    void Update() override {
        _waiting += Time::Delta();
        if (_waiting < kStep || !Time::IsHalfRateFrame()) return;
        const float seconds = std::exchange(_waiting, 0.0f);
        for (Life& life : _lives) Step(life, seconds);
    }

 private:
    struct Life {
        Ref<Object> object;
        Ref<SpriteRenderer> renderer;
        std::size_t kind;
        Vec2 place;
        float age;  // seconds since it appeared; below 0 it is hidden
    };
    static constexpr float kStep = 0.1f;

    void Step(Life& life, float seconds) {
        const Kind& kind = _kinds[life.kind];
        const bool slept = life.age < 0;
        life.age += seconds;
        if (life.age < 0) return;
        if (slept && !Begin(life, kind)) return;
        if (life.age >= kind.Seconds) {
            life.object->SetActive(false);
            life.age = -0.1f - kind.Seconds * 0.3f * float(EnumerableEx::SharedDice().Share());
            return;
        }
        const float share = life.age / kind.Seconds;
        life.object->SetPosition(life.place + kind.Drift * share);
        life.renderer->SetAlpha(kind.Strength * std::sin(share * 3.1415927f));
    }

    bool Begin(Life& life, const Kind& kind) {
        const Camera* camera = Camera::Main();
        Dice& dice = EnumerableEx::SharedDice();
        life.place = EnumerableEx::PickRandom(kind.Places, dice);
        const bool taken = std::any_of(_lives.begin(), _lives.end(), [&](const Life& other) {
            return &other != &life && other.age >= 0 && other.kind == life.kind && other.place == life.place;
        });
        if (taken || !camera || !camera->View().Contains(life.place)) return life.age = -0.5f, false;
        life.renderer->Show(EnumerableEx::PickRandom(kind.Sprites, dice));
        life.renderer->SetAlpha(0);
        life.object->SetActive(true);
        return true;
    }

    std::vector<Kind> _kinds;
    std::vector<Life> _lives;
    float _waiting = 0;
};

}  // namespace

Valley Valley::Load() {
    Valley valley;
    std::string error = "it is missing";
    const auto text = Files::Read(Files::Content("map/valley.json"));
    if (!text || !FromJson(*text, valley, &error)) LogLine(LogLevel::Error, "map/valley.json: " + error);
    const auto& picture = valley.Picture;
    const bool isLand = picture.Width >= 0 && picture.Width <= kWidest && picture.Height >= 0 && picture.Height <= kWidest;
    if (!isLand || !(picture.CellPixels >= 1) || !(picture.Page >= picture.CellPixels) || !IsPlace(valley.Origin)) {
        LogLine(LogLevel::Error, "map/valley.json: the size of the picture, of its pages or of the origin is out of range");
        valley = {};
    }
    for (Places* places : {&valley.Water.Waves, &valley.Water.Glints, &valley.Water.Ripples, &valley.Hidden})
        std::erase_if(*places, [](const auto& place) { return !IsPlace(place); });
    return valley;
}

Vec2 Valley::Size() const { return {Picture.Width * kTileHeight, Picture.Height * kTileHeight / 2}; }

void Valley::LayGround(Object& parent) const {
    const float unit = kCellWidth / Picture.CellPixels;         // world units per pixel
    const Vec2 size = Size(), corner{-size.x / 2, size.y / 2};  // upper left
    for (int row = 0; float(row) * Picture.Page * unit < size.y - 0.01f; ++row)
        for (int column = 0; float(column) * Picture.Page * unit < size.x - 0.01f; ++column) {
            const Sprite page = Sprites::Get("ground/valley_" + std::to_string(column) + "_" + std::to_string(row));
            Object& object = Object::Make("ground", &parent);
            object.SetScale(unit * kSpritePixels);
            const Vec2 fromCorner =
                Vec2{float(column), -float(row)} * Picture.Page + Vec2{page.Front().x, page.Front().y - page.Size().y};
            object.SetPosition(corner + fromCorner * unit);
            auto& renderer = object.Add<SpriteRenderer>();
            renderer.SetLayer(SortingLayer::Ground);
            renderer.Show(page);
        }

    const auto inWorld = [&](const Places& cells) {
        std::vector<Vec2> places;
        for (const auto& cell : cells)
            places.push_back(GridOrigin() +
                             Vec2{kTileHeight * (cell[0] + cell[1] - 1), kTileHeight / 2 * (cell[1] - cell[0] + 1)});
        return places;
    };
    const Vec2 alongX{kTileHeight, -kTileHeight / 2}, alongY{kTileHeight, kTileHeight / 2};
    auto& water = Object::Make("water", &parent).Add<MovingWater>();
    water.AddKind({{"ground/wave"}, inWorld(Water.Waves), -alongY * 0.5f, 5, 0.8f, 4});
    water.AddKind({Sprites::List("ground/glint_"), inWorld(Water.Glints), {}, 3, 0.9f, 16});
    water.AddKind({{"ground/ripple"}, inWorld(Water.Ripples), alongX, 4, 0.8f, 4});
}
