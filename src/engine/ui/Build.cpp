#include "engine/ui/Build.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>

#include "base/Log.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"

inline namespace Engine {

std::vector<std::string_view> Words(std::string_view text) {
    std::vector<std::string_view> words;
    for (std::size_t at = text.find_first_not_of(' '); at != text.npos; at = text.find_first_not_of(' ', at)) {
        std::size_t end = std::min(text.find(' ', at), text.size());
        words.push_back(text.substr(at, end - at));
        at = end;
    }
    return words;
}

float ToNumber(std::string_view text, float otherwise) {
    constexpr float kLargest = 100'000;  // nothing on a screen is larger
    if (text.starts_with('+')) text.remove_prefix(1);
    float number = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    return result.ec == std::errc{} && std::abs(number) <= kLargest ? number : otherwise;  // also rejects "nan"
}

bool IsYes(std::string_view text) { return !text.empty() && text != "false" && text != "no" && text != "0"; }

namespace {

const TemplateClass kClasses[] = {
    {"Button", AddClass<Button>},       {"CanvasGroup", AddClass<CanvasGroup>},
    {"Dropdown", AddClass<Dropdown>},   {"EmptyGraphic", AddClass<EmptyGraphic>},
    {"Mask", AddClass<Mask>},           {"ScrollRect", AddClass<ScrollRect>},
    {"Slider", AddClass<Slider>},       {"Tabs", AddClass<Tabs>},
    {"TextField", AddClass<TextField>}, {"Toggle", AddClass<Toggle>},
    {"UIEffect", AddClass<UIEffect>},
};

std::map<std::string_view, Component& (*)(Object&)>& Classes() {
    static std::map<std::string_view, Component& (*)(Object&)> classes;
    if (classes.empty())
        for (auto& row : kClasses) classes[row.name] = row.add;
    return classes;
}

// ---- places ------------------------------------------------------------------------------------

// "12", "50%" or "50%-12": a share of the parent's size plus canvas units.
struct Length {
    float share = 0, units = 0;
    bool given = false;
};

Length LengthOf(const Attributes& attributes, const char* name) {
    const std::string* text = attributes.Find(name);
    if (!text) return {};
    std::size_t percent = text->find('%');
    if (percent == text->npos) return {0, ToNumber(*text, 0), true};
    return {ToNumber(text->substr(0, percent), 0) / 100, ToNumber(text->substr(percent + 1), 0), true};
}

// Computes the lower and the upper end of an element along one axis, each as a share of the parent's size plus canvas units.
void FindEnds(Length low, Length high, Length length, Length centre, float& from, float& to, float& fromUnits, float& toUnits) {
    if (!length.given) {
        from = low.share, fromUnits = low.units;
        to = 1 - high.share, toUnits = -high.units;
        if (centre.given) fromUnits += centre.units, toUnits += centre.units;
    } else if (low.given) {
        from = low.share, fromUnits = low.units;
        to = from + length.share, toUnits = fromUnits + length.units;
    } else if (high.given) {
        to = 1 - high.share, toUnits = -high.units;
        from = to - length.share, fromUnits = toUnits - length.units;
    } else {
        float middle = centre.given && centre.share != 0 ? centre.share : 0.5f;
        from = middle - length.share / 2, fromUnits = centre.units - length.units / 2;
        to = middle + length.share / 2, toUnits = centre.units + length.units / 2;
    }
}

Vec2 AlignOf(const Attributes& attributes, Vec2 otherwise) {
    const std::string* text = attributes.Find("align");
    if (!text) return otherwise;
    Vec2 align = otherwise;
    for (std::string_view word : Words(*text)) {
        if (word == "left") align.x = 0;
        if (word == "center") align.x = 0.5f;
        if (word == "right") align.x = 1;
        if (word == "top") align.y = 1;
        if (word == "middle") align.y = 0.5f;
        if (word == "bottom") align.y = 0;
    }
    return align;
}

// "10", "10 20" (across, down) or "left top right bottom".
Padding PaddingOf(const Attributes& attributes) {
    std::string text = attributes.Text("padding");
    auto words = Words(text);
    auto at = [&](std::size_t i) { return ToNumber(words[i], 0); };
    if (words.size() == 1) return {at(0), at(0), at(0), at(0)};
    if (words.size() == 2) return {at(0), at(1), at(0), at(1)};
    if (words.size() == 4) return {at(0), at(1), at(2), at(3)};
    return {};
}

std::string LayoutOf(const Element& element) { return element.attributes.Text("layout"); }

}  // namespace

bool IsBasicKind(std::string_view kind) {
    return kind == "Object" || kind == "Image" || kind == "Label" || kind == "Figure" || kind == "Row" || kind == "Column" ||
           kind == "Grid";
}

void FindPlaces(Element& element, const Element* parent) {
    Attributes& attributes = element.attributes;
    if (element.kind == "Row" || element.kind == "Column" || element.kind == "Grid") {
        attributes.Set("layout", element.kind == "Row" ? "row" : element.kind == "Column" ? "column" : "grid");
        element.kind = "Object";
    }
    Length width = LengthOf(attributes, "width"), height = LengthOf(attributes, "height");
    if (const std::string* size = attributes.Find("size")) {
        Vec2 both = attributes.Pair("size");
        if (*size != "native") width = {0, both.x, true}, height = {0, both.y, true};
    }
    element.pivot = attributes.Pair("pivot", {0.5f, 0.5f});
    Vec2 low, high;
    FindEnds(LengthOf(attributes, "left"), LengthOf(attributes, "right"), width, LengthOf(attributes, "x"), element.anchorMin.x,
             element.anchorMax.x, low.x, high.x);
    FindEnds(LengthOf(attributes, "bottom"), LengthOf(attributes, "top"), height, LengthOf(attributes, "y"), element.anchorMin.y,
             element.anchorMax.y, low.y, high.y);
    element.size = high - low;
    element.position = low + element.size * element.pivot;
    bool inLayout = !parent || !LayoutOf(*parent).empty();
    std::string fit = attributes.Text("fit");  // the axes along which the content decides the size
    auto preferred = [&](const Length& length, const char* along) {
        return inLayout && length.given && length.share == 0 && fit.find(along) == fit.npos ? length.units : -1;
    };
    element.preferred = {preferred(width, "width"), preferred(height, "height")};
    for (Element& child : element.children) FindPlaces(child, &element);
}

// ---- objects -------------------------------------------------------------------------------------

namespace {

void AddImage(Object& object, const Attributes& attributes) {
    Image& image = object.Add<Image>();
    image.SetSprite(attributes.Text("sprite"));
    image.KeepAspect = attributes.Flag("aspect");
    image.Tiled = attributes.Flag("tiled");
    image.BorderScale = attributes.Number("border", 1);
    if (const std::string* fill = attributes.Find("fill")) {
        constexpr std::string_view kWays[] = {"left", "right", "bottom", "top", "clockwise", "counterclockwise"};
        for (int i = 0; i < 6; ++i)
            if (*fill == kWays[i]) image.Fill.way = Filled::Way(i);
        image.Fill.amount = attributes.Number("amount", 1);
    }
}

void AddFigure(Object& object, const Attributes& attributes) {
    Figure& figure = object.Add<Figure>();
    figure.KeepAspect = attributes.Flag("aspect");
    const std::string animation = attributes.Text("animation"), skin = attributes.Text("skin"), play = attributes.Text("play");
    if (animation.empty() || !figure.Load(animation)) return;
    if (!skin.empty()) figure.SetSkin(skin);
    if (!play.empty()) figure.Play(play);
}

void AddLabel(Object& object, const Attributes& attributes) {
    Label& label = object.Add<Label>();
    TextStyle style;
    std::string fontText = attributes.Text("font");
    auto font = Words(fontText);
    if (!font.empty()) style.Size = ToNumber(font[0], style.Size);
    if (font.size() > 1) style.MinSize = ToNumber(font[1], 0);
    Vec2 align = AlignOf(attributes, {0.5f, 0.5f});
    style.AlignX = align.x;
    style.AlignY = align.y;
    style.Wrap = attributes.Flag("wrap", true);
    style.Tags = attributes.Flag("tags", true);
    style.LineSpacing = attributes.Number("linespacing", 1);
    style.OutlineWidth = attributes.Number("outline", style.OutlineWidth);
    if (const std::string* colors = attributes.Find("colors"))
        if (const TextColorSet* set = Templates::Colors(*colors)) style.Colors = *set;
    label.SetStyle(style);
    label.SetText(attributes.Text("text"));
    if (const std::string* key = attributes.Find("key"); key && !key->empty()) object.Add<LocalizedText>().key = *key;
}

void AddLayout(Object& object, const std::string& layout, const Attributes& attributes) {
    auto common = [&](LayoutGroup& group, Vec2 align) {
        group.Pad = PaddingOf(attributes);
        group.Spacing = attributes.Pair("spacing");
        group.Align = AlignOf(attributes, align);
    };
    for (const char* ofGrids : {"cell", "columns", "rows", "stretch"})
        attributes.Find(ofGrids);  // counts as read: a part may pass them to any layout
    if (layout == "grid") {
        GridLayout& grid = object.Add<GridLayout>();
        common(grid, {0, 1});
        grid.Cell = attributes.Pair("cell", {100, 100});
        grid.Columns = int(attributes.Number("columns"));
        grid.Rows = int(attributes.Number("rows"));
        return;
    }
    LineLayout& line = layout == "row" ? static_cast<LineLayout&>(object.Add<HorizontalLayout>()) : object.Add<VerticalLayout>();
    common(line, {0.5f, 0.5f});
    line.Stretch = attributes.Flag("stretch");
    line.Even = attributes.Flag("even");
}

}  // namespace

Object& BuildElement(const Element& element, Object* parent) {
    const Attributes& attributes = element.attributes;
    RectTransform& rect = RectTransform::Make(attributes.Text("name", element.kind), parent);
    Object& object = rect.Host();
    rect.Set(element.anchorMin, element.anchorMax, element.pivot, element.position, element.size);
    if (!attributes.Flag("active", true)) object.SetActive(false);
    if (attributes.Find("scale")) object.SetScale(attributes.Pair("scale", {1, 1}));
    if (attributes.Find("turn")) object.SetTurn(attributes.Number("turn"));

    if (element.kind == "Image") AddImage(object, attributes);
    if (element.kind == "Label") AddLabel(object, attributes);
    if (element.kind == "Figure") AddFigure(object, attributes);

    const std::string* flexible = attributes.Find("flex");
    const std::string* min = attributes.Find("min");
    bool ignored = attributes.Flag("free");
    if (flexible || min || ignored || element.preferred.x >= 0 || element.preferred.y >= 0) {
        LayoutElement& inLayout = object.Add<LayoutElement>();
        inLayout.Preferred = element.preferred;
        inLayout.Min = min ? attributes.Pair("min") : element.preferred;
        if (flexible) inLayout.Flexible = attributes.Pair("flex");
        inLayout.Ignored = ignored;
    }
    if (std::string layout = attributes.Text("layout"); !layout.empty()) AddLayout(object, layout, attributes);
    if (const std::string* fit = attributes.Find("fit")) {
        SizeFitter& fitter = object.Add<SizeFitter>();
        fitter.Width = fit->find("width") != fit->npos;
        fitter.Height = fit->find("height") != fit->npos;
    }
    if (const std::string* names = attributes.Find("class"))
        for (std::string_view name : Words(*names)) {
            auto known = Classes().find(name);
            if (known == Classes().end()) {
                LogLine(LogLevel::Error, element.where + ": there is no class \"" + std::string(name) + "\"");
                continue;
            }
            Component& component = known->second(object);
            if (auto* reader = dynamic_cast<IFromTemplate*>(&component)) reader->Read(attributes);
        }
    if (Graphic* graphic = object.Get<Graphic>()) {
        graphic->Tint = attributes.Colour("tint", graphic->Tint);
        graphic->Tint.a *= attributes.Number("alpha", 1);
        graphic->RaycastTarget = attributes.Flag("touch", graphic->RaycastTarget);
    }
    for (const Element& child : element.children) {
        Object& made = BuildElement(child, &object);
        if (Figure* figure = object.Get<Figure>())
            if (const std::string* part = child.attributes.Find("on")) figure->Attach(made, *part);
    }
    if (element.kind == "Image" && attributes.Text("size") == "native") object.Get<Image>()->SetNativeSize();
    return object;
}

void ReportUnread(const Element& element) {
    element.checked = true;
    for (auto& attribute : element.attributes.All)
        if (!attribute.read && attribute.name != "style")
            LogLine(LogLevel::Warning, element.where + ": unknown attribute \"" + attribute.name + "\"");
    for (const Element& child : element.children) ReportUnread(child);
}

void Templates::AddClasses(std::span<const TemplateClass> table) {
    for (auto& row : table) Classes()[row.name] = row.add;
}

}  // namespace Engine
