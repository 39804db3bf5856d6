#pragma once

#include <optional>
#include <string_view>

#include "rules/Farm.h"

enum class Advert;

// What buildings can do. The configuration names the group of each kind; a row here says what the group means, so a new kind of a
// known group needs no code.
namespace Kinds {

enum class Work {
    None,
    Queue,   // its slots wait for each other
    Each,    // they work side by side
    Itself,  // what it bears begins by itself
    Site,    // its slot holds what is built there
};
enum class Shelf { None, Buildings, Plants, Decor, Flags, Vegetables };  // of the shop

struct Abilities {
    std::string_view Group;
    std::string_view Kind = {};  // only this one of the group
    Kinds::Work Work = Work::None;
    bool IsCollected = false;                           // its slots bring goods
    bool Withers = false;                               // it can be cleared away when it bears no more
    bool IsWild = false;                                // it stands in the way until a tool clears it
    bool IsStored = false;                              // the player can put it into storage
    bool Joins = false;                                 // its picture follows its neighbours
    std::string_view SkipFactor = "produceAxelFactor";  // constant by which rubies shorten its work
    std::string_view Fertilizer = {};
    std::string_view FertilizedBonus = {};  // constant: units that the fertilizer adds
    std::optional<Advert> Helps = {};       // the kind of advert that shortens its work
    std::string_view Reminder = {};         // row of the notifications by which its work is announced
    Kinds::Shelf Shelf = Shelf::None;
    bool IsAnnounced = false;  // a new level tells that it can be bought now
};

const Abilities& Of(const Net::Static::BuildData& kind);
const Abilities& Of(const Net::Static::Static& config, std::string_view kind);

// An empty one when the configuration knows none of that name.
const Net::Static::BuildData& Named(const Net::Static::Static& config, std::string_view kind);

}  // namespace Kinds
