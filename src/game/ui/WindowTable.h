#pragma once

#include <span>
#include <string_view>

#include "base/TypeName.h"
#include "engine/Names.h"
#include "engine/Object.h"
#include "engine/ui/Templates.h"

// The properties of a window. Its template and its class both have its name.
struct WindowRow {
    int Group = 20;         // a higher group is drawn above a lower one; 255: above everything
    int Order = -1;         // its place in the queue, lower first; -1: given by the caller
    bool Spared = false;    // CloseAll leaves it open
    bool Notifies = false;  // only a message: the player may tap buildings behind it
    bool Talks = false;     // a person talks: the next line in the queue follows at once
    bool IsNews = false;    // opens by itself, so it waits for a pause in the player's actions

    std::string_view Name;
    Component& (*Add)(Object&) = nullptr;
};

// Instantiated in the source file of the window's class:
//
//     template Component& AddNamed<DialogSale>(Object&);     // with game/ui/WindowClass.h
template <class T>
Component& AddNamed(Object& object);

template <class T>
constexpr WindowRow Window(WindowRow row = {}) {
    row.Name = TypeName<T>();
    row.Add = AddNamed<T>;
    return row;
}

// The table is in game/farm/Windows.cpp.
std::span<const WindowRow> WindowRows();
const WindowRow* FindWindowRow(std::string_view name);

// A class with the same name in templates and in the code.
template <class T>
constexpr TemplateClass Named() {
    return {TypeName<T>(), AddNamed<T>};
}

// The classes of cells and small components. The table is in game/farm/Cells.cpp.
std::span<const TemplateClass> CellClasses();
