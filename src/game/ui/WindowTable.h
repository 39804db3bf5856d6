#pragma once

#include <span>
#include <string_view>

#include "base/TypeName.h"
#include "engine/Names.h"
#include "engine/Object.h"
#include "engine/ui/Templates.h"

// What there is to know of a window besides its template and its class, which both have its name.
struct WindowRow {
    int Group = 20;         // what it is drawn above; 255: above everything else
    int Order = -1;         // its turn in the queue, lower first; -1: as the caller says
    bool Spared = false;    // CloseAll leaves it open
    bool Notifies = false;  // only tells something: buildings may be tapped below it
    bool Talks = false;     // somebody speaks: its queued lines follow each other at once
    bool IsNews = false;    // comes by itself, and leaves the player some time with his farm before it

    std::string_view Name;
    Component& (*Add)(Object&) = nullptr;
};

// Defined where the window's class is:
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

// The table stands in game/farm/Windows.cpp.
std::span<const WindowRow> WindowRows();
const WindowRow* FindWindowRow(std::string_view name);

// A class that templates name as the code does.
template <class T>
constexpr TemplateClass Named() {
    return {TypeName<T>(), AddNamed<T>};
}

// Those of cells and small components; the table stands in game/farm/Cells.cpp.
std::span<const TemplateClass> CellClasses();
