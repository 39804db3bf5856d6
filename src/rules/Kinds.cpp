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
     .SpeedUpAdvert = Advert::Produce,
     .Reminder = "plants",
     .ShopTab = ShopTab::Buildings,
     .IsAnnounced = true},
    {.Group = "produce",
     .Work = Work::Queue,
     .IsCollected = true,
     .SpeedUpAdvert = Advert::Produce,
     .Reminder = "produce",
     .ShopTab = ShopTab::Buildings,
     .IsAnnounced = true},
    {.Group = "yard", .Work = Work::Each, .IsCollected = true, .ShopTab = ShopTab::Buildings, .IsAnnounced = true},
    {.Group = "hive", .Work = Work::Itself, .IsCollected = true, .ShopTab = ShopTab::Buildings, .IsAnnounced = true},
    {.Group = "flower", .Work = Work::Itself, .DriesUp = true, .ShopTab = ShopTab::Plants, .IsAnnounced = true},
    {.Group = "fruit_tree",
     .Work = Work::Itself,
     .IsCollected = true,
     .DriesUp = true,
     .SkipFactor = "treeAxelFactor",
     .Fertilizer = "fertilizer_tree",
     .FertilizedBonus = "treeFertCount",
     .ShopTab = ShopTab::Plants,
     .IsAnnounced = true},
    {.Group = "site", .Work = Work::Site, .SkipFactor = "buildAxelFactor", .SpeedUpAdvert = Advert::Build, .Reminder = "build"},
    {.Group = "chest", .SkipFactor = "chestAxelFactor", .SpeedUpAdvert = Advert::OpenChest},

    {.Group = "market", .ShopTab = ShopTab::Buildings, .IsAnnounced = true},
    {.Group = "catalyst", .ShopTab = ShopTab::Buildings, .IsAnnounced = true},
    {.Group = "sprinkle", .ShopTab = ShopTab::Buildings},
    {.Group = "greenhouse", .ShopTab = ShopTab::Buildings},

    {.Group = "decor", .CanBeStored = true, .ShopTab = ShopTab::Decor},
    {.Group = "fence", .CanBeStored = true, .Joins = true, .ShopTab = ShopTab::Decor},
    {.Group = "vegetable", .CanBeStored = true, .ShopTab = ShopTab::Vegetables},
    {.Group = "flag", .CanBeStored = true, .ShopTab = ShopTab::Flags},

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
