#include "rules/Kinds.h"

#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/AdvertLimits.h"

namespace Kinds {

namespace {

// The first matching row applies.
constexpr Abilities kRows[] = {
    {.Group = "produce",
     .Kind = "field",
     .Work = Work::Each,
     .IsCollected = true,
     .SkipFactor = "fieldAxelFactor",
     .Fertilizer = "fertilizer_crop",
     .FertilizedBonus = "cropFertCount",
     .Helps = Advert::Produce,
     .Reminder = "plants",
     .Shelf = Shelf::Buildings,
     .IsAnnounced = true},
    {.Group = "produce",
     .Work = Work::Queue,
     .IsCollected = true,
     .Helps = Advert::Produce,
     .Reminder = "produce",
     .Shelf = Shelf::Buildings,
     .IsAnnounced = true},
    {.Group = "yard", .Work = Work::Each, .IsCollected = true, .Shelf = Shelf::Buildings, .IsAnnounced = true},
    {.Group = "hive", .Work = Work::Itself, .IsCollected = true, .Shelf = Shelf::Buildings, .IsAnnounced = true},
    {.Group = "flower", .Work = Work::Itself, .Withers = true, .Shelf = Shelf::Plants, .IsAnnounced = true},
    {.Group = "fruit_tree",
     .Work = Work::Itself,
     .IsCollected = true,
     .Withers = true,
     .SkipFactor = "treeAxelFactor",
     .Fertilizer = "fertilizer_tree",
     .FertilizedBonus = "treeFertCount",
     .Shelf = Shelf::Plants,
     .IsAnnounced = true},
    {.Group = "site", .Work = Work::Site, .SkipFactor = "buildAxelFactor", .Helps = Advert::Build, .Reminder = "build"},
    {.Group = "chest", .SkipFactor = "chestAxelFactor", .Helps = Advert::OpenChest},

    {.Group = "market", .Shelf = Shelf::Buildings, .IsAnnounced = true},
    {.Group = "catalyst", .Shelf = Shelf::Buildings, .IsAnnounced = true},
    {.Group = "sprinkle", .Shelf = Shelf::Buildings},
    {.Group = "greenhouse", .Shelf = Shelf::Buildings},

    {.Group = "decor", .IsStored = true, .Shelf = Shelf::Decor},
    {.Group = "fence", .IsStored = true, .Joins = true, .Shelf = Shelf::Decor},
    {.Group = "vegetable", .IsStored = true, .Shelf = Shelf::Vegetables},
    {.Group = "flag", .IsStored = true, .Shelf = Shelf::Flags},

    {.Group = "decor_bush", .IsWild = true},
    {.Group = "decor_fence", .IsWild = true},
    {.Group = "decor_tree", .IsWild = true},
    {.Group = "stone", .IsWild = true},
};

}  // namespace

const Abilities& Of(const Net::Static::BuildData& kind) {
    static constexpr Abilities kNone{};
    for (const Abilities& row : kRows)
        if (row.Group == kind.Group && (row.Kind.empty() || row.Kind == kind.Id)) return row;
    return kNone;
}
const Abilities& Of(const Net::Static::Static& config, std::string_view kind) { return Of(Named(config, kind)); }

const Net::Static::BuildData& Named(const Net::Static::Static& config, std::string_view kind) {
    static const Net::Static::BuildData kNone;
    const auto* known = config.FindBuild(kind);
    return known ? *known : kNone;
}

}  // namespace Kinds
