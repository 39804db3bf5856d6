#include "engine/draw/Sprite.h"

#include <map>

#include "base/Log.h"
#include "content/Pack.h"
#include "engine/draw/SpriteData.h"

inline namespace Engine {

namespace {

struct Catalogue {
    std::map<std::string, std::unique_ptr<SpriteData>, std::less<>> sprites;
};
Catalogue& All() {
    static Catalogue catalogue;
    return catalogue;
}

// The placeholder for missing sprites. Chequered, so that it is not mistaken for a picture of the game.
Picture StandIn() {
    Picture picture(64, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) picture.Row(y)[x] = (x / 16 + y / 16) % 2 ? 0xffff00ff : 0xff202020;
    return picture;
}

SpriteData& Slot(std::string_view id) {
    auto& slot = All().sprites[std::string(id)];
    if (!slot) slot = std::make_unique<SpriteData>();
    slot->id = id;
    slot->version = NewVersion();
    return *slot;
}

const SpriteData* Find(std::string_view id) {
    auto found = All().sprites.find(id);
    return found == All().sprites.end() ? nullptr : found->second.get();
}

}  // namespace

const std::string& Sprite::Id() const {
    static const std::string none;
    return _data ? _data->id : none;
}
Vec2 Sprite::Size() const { return _data ? Vec2{float(_data->width), float(_data->height)} : Vec2{}; }
Vec2 Sprite::Front() const { return _data ? _data->front : Vec2{}; }
Sprite::Edges Sprite::Border() const { return _data ? _data->border : Edges{}; }
const std::vector<std::vector<Vec2>>& Sprite::Outline() const {
    static const std::vector<std::vector<Vec2>> none;
    return _data ? _data->outline : none;
}

void Sprites::Open(const std::string& folder) {
    if (!OpenPack(folder + Pack::kName)) LogLine(LogLevel::Error, "No sprites in '" + folder + "'");
}

bool Sprites::OpenPack(const std::string& file) {
    const auto pack = Pack::Open(file);
    if (!pack) return false;
    for (const PackedSprite& packed : pack->Index.Sprites) {
        PixelRect kept{packed.Kept[0], packed.Kept[1], packed.Kept[2], packed.Kept[3]};
        SpriteData& sprite = Slot(packed.Id);
        sprite.width = packed.Width, sprite.height = packed.Height;
        sprite.kept = kept;
        sprite.pixels = {pack, pack->StripsOf(packed), kept.w, kept.h};
        sprite.opaque = packed.Opaque && kept.w == packed.Width && kept.h == packed.Height;
        sprite.front = {packed.Front[0], packed.Front[1]};
        sprite.outline.clear();
        sprite.border = {};
        if (packed.Border.size() == 4) sprite.border = {packed.Border[0], packed.Border[1], packed.Border[2], packed.Border[3]};
        for (auto& path : packed.Outline) {
            auto& polygon = sprite.outline.emplace_back();
            for (std::size_t i = 0; i + 1 < path.size(); i += 2) polygon.push_back({path[i], path[i + 1]});
        }
    }
    return true;
}

Sprite Sprites::Get(std::string_view id) {
    if (id.empty()) return {};
    if (const SpriteData* found = Find(id)) return Sprite(found);
    LogLine(LogLevel::Warning, "There is no sprite '" + std::string(id) + "'");
    return Add(id, StandIn());
}

bool Sprites::Has(std::string_view id) { return !id.empty() && Find(id); }

std::vector<std::string> Sprites::List(std::string_view prefix) {
    std::vector<std::string> ids;
    for (auto at = All().sprites.lower_bound(prefix); at != All().sprites.end() && at->first.starts_with(prefix); ++at)
        ids.push_back(at->first);
    return ids;
}

Sprite Sprites::Add(std::string_view id, Picture picture, Vec2 front, Sprite::Edges border) {
    SpriteData& sprite = Slot(id);
    sprite.own = std::move(picture);
    sprite.width = sprite.own.Width();
    sprite.height = sprite.own.Height();
    sprite.kept = sprite.own.Area();
    sprite.pixels = Pixels(sprite.own);
    sprite.opaque = false;
    sprite.front = front.x < 0 ? Vec2{float(sprite.width) / 2, float(sprite.height) / 2} : front;
    sprite.border = border;
    return Sprite(&sprite);
}

void Sprites::Clear() { All() = {}; }

}  // namespace Engine
