#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/ui/Templates.h"

inline namespace Engine {

// An element of a template after its styles, parts and parameters have been applied, so that only basic kinds are left. Only
// for the files that implement Templates.
struct Element {
    std::string kind;   // "Object", "Image", "Label" or "Figure"; until FindPlaces also "Row", "Column" or "Grid"
    std::string where;  // for messages: "DialogSale.xml:12 <Button>"
    Attributes attributes;
    std::deque<Element> children;
    mutable bool checked = false;  // ReportUnread has run

    // Computed by FindPlaces from the attributes left, right, top, bottom, width, height, x, y.
    Vec2 anchorMin, anchorMax, pivot, position, size, preferred;
};

bool IsBasicKind(std::string_view kind);
void FindPlaces(Element& element, const Element* parent);
Object& BuildElement(const Element& element, Object* parent);
// Logs a warning for each attribute that no code has read: it is misspelt or belongs to another element.
void ReportUnread(const Element& element);

std::vector<std::string_view> Words(std::string_view text);  // views into `text`
std::vector<std::string_view> Words(std::string&& text) = delete;
float ToNumber(std::string_view text, float otherwise);
bool IsYes(std::string_view text);  // neither empty nor "false", "no", "0"

}  // namespace Engine
