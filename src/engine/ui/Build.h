#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/ui/Templates.h"

inline namespace Engine {

// An element of a template with its styles, parts and parameters worked in: only basic kinds are left. Used by the templates' own
// files.
struct Element {
    std::string kind;   // "Object", "Image", "Label"
    std::string where;  // for messages: "DialogSale.xml:12 <Button>"
    Attributes attributes;
    std::deque<Element> children;
    mutable bool checked = false;

    // Worked out once from left, right, top, bottom, width, height, x, y.
    Vec2 anchorMin, anchorMax, pivot, position, size, preferred;
};

bool IsBasicKind(std::string_view kind);
void FindPlaces(Element& element, const Element* parent);
Object& BuildElement(const Element& element, Object* parent);
// Warns of attributes that nobody read: they are misspelt or stand at the wrong element.
void ReportUnread(const Element& element);

std::vector<std::string_view> Words(std::string_view text);  // parts of the text itself
std::vector<std::string_view> Words(std::string&& text) = delete;
float ToNumber(std::string_view text, float otherwise);
bool IsYes(std::string_view text);  // neither empty nor "false", "no", "0"

}  // namespace Engine
