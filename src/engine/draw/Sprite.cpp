#include "engine/draw/Sprite.h"

#include <sys/stat.h>

#include <deque>
#include <fstream>
#include <map>
#include <sstream>

#include "base/Json.h"
#include "base/Log.h"
#include "engine/draw/SpriteData.h"

namespace {

struct Catalogue {
    std::string folder;
    std::map<std::string, std::unique_ptr<SpriteData>, std::less<>> sprites;
    std::map<std::string, bool, std::less<>> missing;
};
Catalogue& All() {
    static Catalogue catalogue;
    return catalogue;
}

struct SpriteFile {
    std::vector<float> front, border;
    std::vector<std::vector<std::vector<float>>> outline;
    friend void Describe(auto& f, SpriteFile& s) { f("front", s.front)("border", s.border)("outline", s.outline); }
};

// Chequered, so that nobody takes it for a picture of the game.
Picture StandIn() {
    Picture picture(64, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) picture.Row(y)[x] = (x / 16 + y / 16) % 2 ? 0xffff00ff : 0xff202020;
    return picture;
}

const SpriteData* Find(std::string_view id) {
    Catalogue& all = All();
    if (auto found = all.sprites.find(id); found != all.sprites.end()) return found->second.get();
    if (all.folder.empty() || all.missing.contains(id)) return nullptr;
    std::string path = all.folder + "/" + std::string(id);
    struct stat state;
    if (stat((path + ".png").c_str(), &state) != 0) {
        all.missing.emplace(id, false);
        return nullptr;
    }
    Picture picture;
    if (!picture.LoadPng(path + ".png")) return nullptr;
    SpriteFile file;
    if (std::ifstream in(path + ".json"); in) {
        std::ostringstream text;
        text << in.rdbuf();
        std::string error;
        if (!FromJson(text.str(), file, &error)) LogLine(LogLevel::Warning, path + ".json: " + error);
    }
    Vec2 front{-1, -1};
    float height = float(picture.Height());
    if (file.front.size() == 2) front = {file.front[0], height - file.front[1]};
    Sprite::Edges border;
    if (file.border.size() == 4) border = {file.border[0], file.border[1], file.border[2], file.border[3]};
    auto* data = const_cast<SpriteData*>(Sprites::Add(id, std::move(picture), front, border).Data());
    for (auto& polygon : file.outline) {
        auto& path = data->outline.emplace_back();
        for (auto& point : polygon)
            if (point.size() == 2) path.push_back({point[0] - data->front.x, height - point[1] - data->front.y});
    }
    return data;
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

void Sprites::Open(const std::string& folder) { All().folder = folder; }

Sprite Sprites::Get(std::string_view id) {
    if (id.empty()) return {};
    if (const SpriteData* found = Find(id)) return Sprite(found);
    LogLine(LogLevel::Warning, "There is no sprite '" + std::string(id) + "'");
    return Add(id, StandIn());
}

bool Sprites::Has(std::string_view id) { return !id.empty() && Find(id); }

std::vector<std::string> Sprites::List(std::string_view prefix) {
    std::vector<std::string> ids;
    for (auto at = All().sprites.lower_bound(prefix); at != All().sprites.end() && at->first.starts_with(prefix); ++at) ids.push_back(at->first);
    return ids;
}

Sprite Sprites::Add(std::string_view id, Picture picture, Vec2 front, Sprite::Edges border) {
    auto& slot = All().sprites[std::string(id)];
    if (!slot) slot = std::make_unique<SpriteData>();
    slot->id = id;
    slot->own = std::move(picture);
    slot->width = slot->own.Width();
    slot->height = slot->own.Height();
    slot->kept = slot->own.Area();
    slot->pixels = slot->own;
    slot->front = front.x < 0 ? Vec2{float(slot->width) / 2, float(slot->height) / 2} : front;
    slot->border = border;
    ++slot->version;
    return Sprite(slot.get());
}

void Sprites::Clear() { All() = {}; }
