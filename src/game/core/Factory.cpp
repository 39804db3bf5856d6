#include "game/core/Factory.h"

#include "engine/Files.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/ProjectData.h"

namespace Objects {

namespace {
// Returns the first of these sprites that exists, or an empty one.
Sprite First(std::initializer_list<std::string> ids) {
    for (const std::string& id : ids)
        if (Sprites::Has(id)) return Sprites::Get(id);
    return {};
}
std::string In(const char* folder, std::string_view id) { return folder + std::string(id); }

struct ToolDelta {
    std::string_view id;
    Vec2 delta;
};
constexpr ToolDelta kToolDeltas[] = {
    {"sickle", {0, 6}},  // the middle of the blade is under the finger
};
}  // namespace

Factory::Factory() {
    AppData.version = ProjectData::Instance().Version();
    AppData.number = std::to_string(ProjectData::Instance().BuildNumber());
}

Factory& Factory::Instance() {
    static Factory factory;
    return factory;
}

Object* Factory::GetSeasonGuiIcon(std::string_view id, Object* parent) const {
    if (Templates::Has(id)) return Templates::Make(id, parent);
    Sprite picture = id.starts_with("gui_icon_") ? GetSeasonLogo(id.substr(9)) : Sprite();
    if (!picture) return nullptr;
    RectTransform& icon = RectTransform::Make(std::string(id), parent);
    icon.Fill();
    Image& image = icon.Host().Add<Image>();
    image.SetSprite(picture);
    image.KeepAspect = true;
    return &icon.Host();
}

Sprite Factory::GetIcon(std::string_view name) const { return First({In("icons/", name)}); }
Sprite Factory::GetShopIcon(std::string_view kind) const {
    return First({In("shop/", kind), In("map/", kind), In("icons/", kind)});
}
Sprite Factory::GetLanguageSprite(int language) const {
    constexpr std::string_view kIds[] = {"ru", "en", "fr", "jp", "de", "es"};
    return language >= 0 && language < 6 ? First({In("icons/language_", kIds[language])}) : Sprite();
}
Sprite Factory::GetCustomerBackSprite(std::string_view id) const { return First({In("people/back_", id)}); }
Sprite Factory::GetSeasonLogo(std::string_view id) const { return First({In("seasons/", id)}); }
Sprite Factory::GetCustomSprite(std::string_view id) const {
    return First({In("custom/", id), In("story/", id), In("icons/", id)});
}
Sprite Factory::GetVegetableIcon(std::string_view id) const { return First({In("vegetables/", id), In("icons/", id)}); }
Sprite Factory::GetStiker(std::string_view id) const {
    return First({In("stickers/", id), In("stickers/", In("withdrawn/", id))});
}

std::vector<std::string> Factory::GetStikers() const {
    std::vector<std::string> ids = Sprites::List("stickers/sticker_");  // without the players' portraits and withdrawn stickers
    for (std::string& id : ids) id = id.substr(9);
    std::stable_sort(ids.begin(), ids.end(),
                     [](auto& a, auto& b) { return a.size() < b.size(); });  // sticker_2 before sticker_10
    return ids;
}

std::string Factory::GetSound(std::string_view id) const {
    return Files::Exists(Files::Content("sounds/" + std::string(id) + ".ogg")) ? std::string(id) : "";
}

std::optional<Vec2> Factory::GetToolDelta(std::string_view id) const {
    for (const ToolDelta& tool : kToolDeltas)
        if (tool.id == id) return tool.delta;
    return {};
}

TextColorSet Factory::GetTextColorSet(std::string_view id) const {
    if (const TextColorSet* set = Templates::Colors(id)) return *set;
    return {std::string(id), {1, 1, 1, 1}, {0, 0, 0, 1}, {0, 0, 0, 0.4f}};
}

}  // namespace Objects
