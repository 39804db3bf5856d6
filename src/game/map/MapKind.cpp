#include "game/map/MapKind.h"

#include <pugixml.hpp>

#include <map>
#include <set>
#include <unordered_map>

#include "base/Log.h"
#include "engine/Files.h"
#include "game/core/Global.h"
#include "game/map/CoordUtils.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace {

struct Library {
    std::map<std::string, std::unique_ptr<MapKind>, std::less<>> kinds;
    std::unordered_map<const SpriteData*, Outline> outlines;
    std::set<std::string, std::less<>> figures;
    bool listed = false;
};
Library& The() {
    static Library library;
    return library;
}

bool HasFigure(std::string_view name) {
    Library& library = The();
    if (!std::exchange(library.listed, true))
        for (const std::string& file : Files::ListContent("animations"))
            if (file.ends_with(".json")) library.figures.insert(file.substr(0, file.size() - 5));
    return library.figures.contains(name);
}

MapPart Read(pugi::xml_node xml) {
    MapPart part;
    part.Kind = xml.name();
    for (pugi::xml_attribute attribute : xml.attributes()) part.Values.Set(attribute.name(), attribute.value());
    for (pugi::xml_node child : xml.children())
        if (child.type() == pugi::node_element) part.Children.push_back(Read(child));
    return part;
}

void ReadTemplate(MapKind& kind) {
    const std::string path = Files::Content("templates/map/" + kind.Id + ".xml");
    if (!Files::Exists(path)) return;
    const auto text = Files::Read(path);
    pugi::xml_document document;
    if (const auto result = document.load_string(text ? text->c_str() : ""); !result)
        return LogLine(LogLevel::Warning, path + ": " + result.description());
    const MapPart root = Read(document.first_child());
    kind.Layer = LayerByName(root.Values.Text("layer", "Building"));
    kind.HasFigure = root.Values.Flag("figure", kind.HasFigure);
    if (!root.Values.Flag("picture", true)) kind.Picture = {};
    kind.Parts = root.Children;
}

}  // namespace

const MapKind* MapKind::Find(std::string_view name) {
    Library& library = The();
    if (const auto known = library.kinds.find(name); known != library.kinds.end()) return known->second.get();
    auto kind = std::make_unique<MapKind>();
    kind->Id = name;
    const std::string sprite = "map/" + kind->Id;
    if (Sprites::Has(sprite)) kind->Picture = Sprites::Get(sprite);
    for (int i = 1; !kind->Picture && Sprites::Has(sprite + "." + std::to_string(i)); ++i)
        kind->Looks.push_back(Sprites::Get(sprite + "." + std::to_string(i)));
    if (!kind->Looks.empty()) kind->Picture = kind->Looks.front();
    kind->HasFigure = ::HasFigure(name);
    const Global* global = Global::Instance();
    const auto* data = global && global->Static ? global->Static->FindBuild(name) : nullptr;
    if (data) {
        kind->Width = std::max(1, int(data->Width));
        kind->Height = std::max(1, int(data->Height));
    }
    const Vec2 right = IsometricUtils::CartesianToIsometric(0, -IsometricUtils::kTileHeight);  // a step along data x
    kind->Front = right * float(kind->Width - 1) - Vec2{0, IsometricUtils::kTileHeight / 2};
    ReadTemplate(*kind);
    if (!kind->Picture && !kind->HasFigure && kind->Parts.empty()) {
        LogLine(LogLevel::Warning, "Nothing shows the kind \"" + kind->Id + "\" on the map: there is no sprite " + sprite);
        kind.reset();
    }
    return library.kinds.emplace(name, std::move(kind)).first->second.get();
}

void MapKind::Clear() { The() = {}; }

Sprite MapKind::Skin(std::string_view skin) const {
    if (skin.empty() || skin == "default") return Picture;
    const std::string id = "map/" + Id + "." + std::string(skin);
    return Sprites::Has(id) ? Sprites::Get(id) : Sprite();
}

const Outline& MapKind::OutlineOf(Sprite sprite) {
    const auto [at, isNew] = The().outlines.try_emplace(sprite.Data());
    if (isNew && sprite) {
        std::vector<Outline> paths = sprite.Outline();
        if (paths.empty()) {  // no outline yet: all of the picture can be touched
            const Vec2 low = Vec2{} - sprite.Front(), high = sprite.Size() - sprite.Front();
            paths = {{low, {high.x, low.y}, high, {low.x, high.y}}};
        }
        for (Outline& path : paths)
            for (Vec2& point : path) point = point / kSpritePixels;
        at->second = paths.size() == 1 ? std::move(paths.front()) : JoinPaths(paths);
    }
    return at->second;
}
