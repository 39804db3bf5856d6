#include "engine/ui/Templates.h"

#include <pugixml.hpp>

#include <algorithm>
#include <charconv>
#include <map>
#include <memory>
#include <set>
#include <utility>

#include "base/Log.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/ui/Build.h"
#include "engine/ui/Label.h"

inline namespace Engine {

// ---- attributes ------------------------------------------------------------------------------

const std::string* Attributes::Find(std::string_view name) const {
    for (auto& attribute : All)
        if (attribute.name == name) return attribute.read = true, &attribute.value;
    return nullptr;
}
std::string Attributes::Text(std::string_view name, std::string_view otherwise) const {
    const std::string* value = Find(name);
    return value ? *value : std::string(otherwise);
}
float Attributes::Number(std::string_view name, float otherwise) const {
    const std::string* value = Find(name);
    return value ? ToNumber(*value, otherwise) : otherwise;
}
bool Attributes::Flag(std::string_view name, bool otherwise) const {
    const std::string* value = Find(name);
    return value ? IsYes(*value) : otherwise;
}
Vec2 Attributes::Pair(std::string_view name, Vec2 otherwise) const {
    const std::string* value = Find(name);
    if (!value) return otherwise;
    auto words = Words(*value);
    if (words.empty()) return otherwise;
    float first = ToNumber(words[0], 0);
    return {first, words.size() > 1 ? ToNumber(words[1], 0) : first};
}
Color Attributes::Colour(std::string_view name, Color otherwise) const {
    const std::string* value = Find(name);
    return value ? ColorOf(*value) : otherwise;
}
void Attributes::Set(std::string_view name, std::string value) {
    for (auto& attribute : All)
        if (attribute.name == name) return void(attribute.value = std::move(value));
    All.push_back({std::string(name), std::move(value)});
}
void Attributes::SetMissing(const Attributes& others) {
    for (auto& other : others.All)
        if (std::none_of(All.begin(), All.end(), [&](auto& own) { return own.name == other.name; }))
            All.push_back({other.name, other.value});
}

// ---- the files ---------------------------------------------------------------------------------

namespace {

// Limits against parts that contain each other many times. Real windows stay far below them.
constexpr int kMostElements = 20'000;
constexpr std::size_t kLongestValue = 4096;

// An element as it stands in the file. Its string_views point into File::text.
struct Written {
    std::string_view name;
    int line = 0;
    std::vector<std::pair<std::string_view, std::string_view>> attributes;
    std::vector<Written> children;

    const std::string_view* Find(std::string_view attribute) const {
        for (auto& [own, value] : attributes)
            if (own == attribute) return &value;
        return nullptr;
    }
};
struct File {
    std::string name, text;
    std::vector<Written> elements;
};
// Converts the parser's nodes to Written elements. Goes through the text only once to count its lines.
struct Reader {
    std::string_view text;
    std::size_t offset = 0;
    int line = 1;

    std::vector<Written> ChildrenOf(pugi::xml_node parent) {
        std::vector<Written> children;
        children.reserve(std::size_t(std::distance(parent.begin(), parent.end())));
        for (pugi::xml_node xml : parent.children()) {
            if (xml.type() != pugi::node_element) continue;
            const auto begin = std::size_t(xml.offset_debug());
            line += int(std::count(text.begin() + std::ptrdiff_t(offset), text.begin() + std::ptrdiff_t(begin), '\n'));
            offset = begin;
            Written& child = children.emplace_back(xml.name(), line);
            child.attributes.reserve(std::size_t(std::distance(xml.attributes_begin(), xml.attributes_end())));
            for (pugi::xml_attribute attribute : xml.attributes())
                child.attributes.emplace_back(attribute.name(), attribute.value());
            child.children = ChildrenOf(xml);
        }
        return children;
    }
};
struct Source {
    const File* file;
    const Written* element;
    bool part;  // <Part name="..." parameter="default">: its only child is the template

    const Written& Outermost() const { return part && !element->children.empty() ? element->children.front() : *element; }
};
struct Library {
    std::vector<std::unique_ptr<File>> files;
    std::map<std::string, Source, std::less<>> sources;
    std::map<std::string, std::unique_ptr<Element>, std::less<>> ready;
    std::map<std::string, Attributes, std::less<>> styles;
    std::map<std::string, TextColorSet, std::less<>> colors;
    std::set<std::string, std::less<>> warned;
    int elements = 0;  // how many the template that is being read has so far
};
Library& The() {
    static Library library;
    return library;
}

using Parameters = std::map<std::string, std::string, std::less<>>;

// Replaces {name} by the value of that parameter.
std::string WithValues(std::string_view text, const Parameters& parameters) {
    std::string out;
    for (std::size_t at = 0; at < text.size() && out.size() < kLongestValue;) {
        std::size_t open = text.find('{', at), close = open == text.npos ? text.npos : text.find('}', open);
        if (close == text.npos) return out += text.substr(at);
        out += text.substr(at, open - at);
        auto value = parameters.find(text.substr(open + 1, close - open - 1));
        out += value == parameters.end() ? text.substr(open, close + 1 - open) : std::string_view(value->second);
        at = close + 1;
    }
    return out;
}

// An element that includes a part. Its children take the place of the part's <Slot>. `parameters` are those of the children.
struct Inset {
    const File& file;
    const Written& element;
    const Parameters& parameters;
    const Inset* outer;
    mutable bool placed = false;
};

void ReadChildren(const File& file, const Written& from, const Parameters& parameters, const Inset* inset, int depth,
                  Element& to);

void ReadElement(const File& file, const Written& written, const Parameters& parameters, const Inset* inset, int depth,
                 Element& to) {
    Library& library = The();
    const std::string kind(written.name);
    to.where = file.name + ":" + std::to_string(written.line) + " <" + kind + ">";
    Attributes own;
    for (auto& [name, value] : written.attributes) own.Set(name, WithValues(value, parameters));

    // Styles give the attributes that the element doesn't set itself. A style called "Label" applies to all labels, and so on.
    std::string styles = own.Text("style");
    for (std::string_view name : Words(styles)) {
        auto style = library.styles.find(name);
        if (style != library.styles.end())
            own.SetMissing(style->second);
        else
            LogLine(LogLevel::Warning, to.where + ": there is no style \"" + std::string(name) + "\"");
    }
    if (auto style = library.styles.find(kind); style != library.styles.end()) own.SetMissing(style->second);

    if (IsBasicKind(kind)) {
        to.kind = kind;
        to.attributes = std::move(own);
        ReadChildren(file, written, parameters, inset, depth, to);
        return;
    }
    auto source = library.sources.find(kind);
    if (source == library.sources.end() || depth > 20) {
        LogLine(LogLevel::Error,
                to.where + (depth > 20 ? ": contains itself" : ": there is neither such an element nor such a template"));
        to.kind = "Object";
        return;
    }
    // Attributes of the including element set the part's parameters. All others go to the part's outermost element.
    const Source& part = source->second;
    Parameters inner;
    if (part.part) {
        for (auto& [name, value] : part.element->attributes)
            if (name != "name") inner.insert_or_assign(std::string(name), value);
        std::erase_if(own.All, [&](auto& attribute) {
            auto parameter = inner.find(attribute.name);
            return parameter != inner.end() && (parameter->second = attribute.value, true);
        });
    }
    Inset slot{file, written, parameters, inset};
    std::string where = to.where;
    ReadElement(*part.file, part.Outermost(), inner, &slot, depth + 1, to);
    to.where = where;
    std::string classes = to.attributes.Text("class");
    if (const std::string* added = own.Find("class"); added && !classes.empty()) own.Set("class", classes + " " + *added);
    own.SetMissing(to.attributes);
    to.attributes = std::move(own);
    if (!to.attributes.Find("name")) to.attributes.Set("name", kind);
    if (!slot.placed) ReadChildren(file, written, parameters, inset, depth + 1, to);
}

void ReadChildren(const File& file, const Written& from, const Parameters& parameters, const Inset* inset, int depth,
                  Element& to) {
    for (const Written& child : from.children) {
        if (const std::string_view* condition = child.Find("if"))
            if (!IsYes(WithValues(*condition, parameters))) continue;
        if (child.name == "Slot") {
            if (!inset) continue;
            inset->placed = true;
            ReadChildren(inset->file, inset->element, inset->parameters, inset->outer, depth + 1, to);
            continue;
        }
        if (++The().elements > kMostElements) return;
        Element& made = to.children.emplace_back();
        ReadElement(file, child, parameters, inset, depth, made);
        std::erase_if(made.attributes.All, [](auto& attribute) { return attribute.name == "if"; });
    }
}

const Element* Resolved(std::string_view name) {
    Library& library = The();
    if (auto ready = library.ready.find(name); ready != library.ready.end()) return ready->second.get();
    auto source = library.sources.find(name);
    if (source == library.sources.end()) return nullptr;
    auto element = std::make_unique<Element>();
    const Source& from = source->second;
    Parameters parameters;
    if (from.part)
        for (auto& [parameter, value] : from.element->attributes) parameters.insert_or_assign(std::string(parameter), value);
    library.elements = 0;
    ReadElement(*from.file, from.Outermost(), parameters, nullptr, 0, *element);
    if (library.elements > kMostElements)
        LogLine(LogLevel::Error, element->where + ": the template is too large; its end is left out");
    element->attributes.Set("name", std::string(name));
    FindPlaces(*element, nullptr);
    return library.ready.emplace(name, std::move(element)).first->second.get();
}

}  // namespace

void Templates::Open(const std::string& folder) {
    for (const std::string& name : Files::List(folder))
        if (name.ends_with(".xml"))
            if (auto text = Files::Read(folder + "/" + name)) AddText(name, *text);
}

void Templates::AddText(const std::string& name, std::string_view xml) {
    Library& library = The();
    auto file = std::make_unique<File>();
    file->name = name;
    file->text = xml;
    pugi::xml_document document;
    auto result = document.load_buffer_inplace(file->text.data(), file->text.size(), pugi::parse_default | pugi::parse_fragment,
                                               pugi::encoding_utf8);
    if (!result) {
        auto line = 1 + std::count(xml.begin(), xml.begin() + std::min(result.offset, std::ptrdiff_t(xml.size())), '\n');
        LogLine(LogLevel::Error, name + ":" + std::to_string(line) + ": " + result.description());
        return;
    }
    file->elements = Reader{xml}.ChildrenOf(document);
    const std::string own = name.substr(0, name.find('.'));
    for (const Written& top : file->elements) {
        const std::string_view* named = top.Find("name");
        const std::string id(named ? *named : "");
        if (top.name == "Style") {
            Attributes& style = library.styles[id];
            for (auto& [attribute, value] : top.attributes)
                if (attribute != "name") style.Set(attribute, std::string(value));
        } else if (top.name == "Colors") {
            auto color = [&](std::string_view which) {
                const std::string_view* value = top.Find(which);
                return value ? ColorOf(*value) : Color{0, 0, 0, 0};
            };
            library.colors[id] = {id, color("face"), color("underline"), color("shadow")};
        } else if (top.name == "Part") {
            library.sources[id] = {file.get(), &top, true};
        } else {
            library.sources[own] = {file.get(), &top, false};
        }
    }
    library.files.push_back(std::move(file));
    library.ready.clear();
}

bool Templates::Has(std::string_view name) { return The().sources.contains(name); }

std::vector<std::string> Templates::Names() {
    std::vector<std::string> names;
    for (auto& [name, source] : The().sources) names.push_back(name);
    return names;
}

Object* Templates::Make(std::string_view name, Object* parent) {
    const Element* element = Resolved(name);
    if (!element) {
        LogLine(LogLevel::Error, "There is no template \"" + std::string(name) + "\"");
        return nullptr;
    }
    Object* made = nullptr;
    {
        Assembly assembly;
        made = &BuildElement(*element, parent);
        made->Tag = name;
    }
    if (!element->checked) ReportUnread(*element);
    return made;
}

const TextColorSet* Templates::Colors(std::string_view id) {
    auto& library = The();
    auto found = library.colors.find(id);
    if (found != library.colors.end()) return &found->second;
    if (library.warned.emplace(id).second) LogLine(LogLevel::Warning, "There is no colour set \"" + std::string(id) + "\"");
    return nullptr;
}

void Templates::Clear() { The() = {}; }

}  // namespace Engine
