#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Object.h"

inline namespace Engine {

struct TextColorSet;

// The attributes of one element of a template. Those that no code reads are logged as mistakes.
class Attributes {
 public:
    const std::string* Find(std::string_view name) const;  // null when it is not there
    std::string Text(std::string_view name, std::string_view otherwise = {}) const;
    float Number(std::string_view name, float otherwise = 0) const;
    bool Flag(std::string_view name, bool otherwise = false) const;
    Vec2 Pair(std::string_view name, Vec2 otherwise = {}) const;      // "10 20", or "10" for both
    Color Colour(std::string_view name, Color otherwise = {}) const;  // "#ffcc00", "#ffcc0080"

    void Set(std::string_view name, std::string value);
    void SetMissing(const Attributes& others);  // adds only those that it doesn't have yet

    struct Attribute {
        std::string name, value;
        mutable bool read = false;
    };
    std::vector<Attribute> All;
};

// For components that read attributes of their element in the template. Read is called before Awake.
struct IFromTemplate {
    virtual void Read(const Attributes& attributes) = 0;
};

// A component class that templates may name.
struct TemplateClass {
    std::string_view name;
    Component& (*add)(Object&);
};
template <class T>
Component& AddClass(Object& object) {
    return object.Add<T>();
}

// Windows, cells and common parts made from content/templates/*.xml. docs/templates.md describes the format.
class Templates {
 public:
    static void Open(const std::string& folder);
    static void AddText(const std::string& file, std::string_view xml);  // as if it were a file of that name
    static void AddClasses(std::span<const TemplateClass> table);

    static bool Has(std::string_view name);
    // Returns null and logs an error when there is no such template.
    static Object* Make(std::string_view name, Object* parent = nullptr);
    static std::vector<std::string> Names();

    // A colour set of the templates (<Colors name="...">). Returns null and logs a warning when there is no such set.
    static const TextColorSet* Colors(std::string_view id);
    static void Clear();  // between tests
};

}  // namespace Engine
