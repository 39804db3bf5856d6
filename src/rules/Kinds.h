#pragma once

#include <optional>
#include <string_view>

#include "rules/Farm.h"

enum class Advert;

// The abilities of each kind of building. The configuration assigns every kind to a group, and the abilities belong to the
// group (Kinds.cpp). So a new kind of a known group needs no code.
namespace Kinds {

enum class Work {
    None,
    Queue,   // the slots work one after the other
    Each,    // the slots work at the same time
    Itself,  // its only product starts by itself, like fruit on a tree
    Site,    // a building site: the slot holds the kind that is being built
};
enum class ShopTab { None, Buildings, Plants, Decor, Flags, Vegetables };  // the shop's tab

struct Abilities {
    std::string_view Group;
    std::string_view Kind = {};  // if set, the row is only for this kind of the group
    Kinds::Work Work = Work::None;
    bool IsCollected = false;  // the player collects goods from its slots
    bool DriesUp = false;      // after its last harvest it is dry, and the player can remove it
    bool IsWild = false;       // an obstacle that the player removes with a tool
    bool CanBeStored = false;
    bool Joins = false;                                 // its picture connects to its neighbours, as a fence does
    std::string_view SkipFactor = "produceAxelFactor";  // the constant for the price of skipping
    std::string_view Fertilizer = {};
    std::string_view FertilizedBonus = {};     // the constant with the number of units that fertilizer adds
    std::optional<Advert> SpeedUpAdvert = {};  // the advert that shortens its work
    std::string_view Reminder = {};            // the row in the table of notifications that tells when its work is done
    Kinds::ShopTab ShopTab = ShopTab::None;
    bool IsAnnounced = false;  // the window for a new level shows it when it becomes available
};

const Abilities& Of(const Net::Static::BuildData& kind);
const Abilities& Of(const Net::Static::Static& config, std::string_view kind);

// An empty record when the configuration doesn't have that kind.
const Net::Static::BuildData& Named(const Net::Static::Static& config, std::string_view kind);

}  // namespace Kinds
