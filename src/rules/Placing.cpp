#include "rules/Placing.h"

#include <algorithm>

#include "records/Buildings.h"
#include "records/Consum.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Inventory.h"
#include "rules/PlayerIds.h"
#include "rules/Regions.h"
#include "rules/Seasons.h"
#include "rules/Slots.h"

using namespace ProjectUtils;

namespace Placing {

// ---- land

namespace {

// A rectangle of cells; endX and endY are exclusive.
struct Span {
    std::int64_t x, y, endX, endY;
    Span(std::int64_t x, std::int64_t y, std::int64_t width, std::int64_t height)
        : x(x), y(y), endX(x + std::max<std::int64_t>(1, width)), endY(y + std::max<std::int64_t>(1, height)) {}
    bool Holds(std::int64_t atX, std::int64_t atY) const { return atX >= x && atX < endX && atY >= y && atY < endY; }
    bool Touches(const Span& other) const { return x < other.endX && other.x < endX && y < other.endY && other.y < endY; }
};

}  // namespace

bool IsUsable(const Farm& farm, const Net::Static::RegionData& region) {
    const auto& player = farm.player;
    return RegionUtils::IsOwned(player, region.Id) && RegionUtils::IsOwned(player, region.NeedRid) &&
           player.Level >= region.NeedLevel && (region.NeedBid.empty() || Buildings::CountStanding(player, region.NeedBid) > 0);
}

Refusal MayStand(const Farm& farm, const BuildData& kind, std::int64_t x, std::int64_t y, std::int64_t own) {
    constexpr std::int64_t kBeyond = 1 << 20;  // far outside the map; prevents overflow in the sums below
    if (std::min(x, y) < -kBeyond || std::max(x, y) > kBeyond) return ErrorConsts::Regions::REGION_IS_UNAVAILABLE;
    const Span place(x, y, kind.Width, kind.Height);
    std::vector<const Net::Static::RegionData*> usable;
    for (const auto& region : farm.config.RegionDatas)
        if (IsUsable(farm, region)) usable.push_back(&region);
    for (const Tile& drop : kSubmarineDropTiles)
        if (place.Holds(drop.x, drop.y)) return ErrorConsts::Regions::REGION_IS_UNAVAILABLE;
    const auto isLand = [&](std::int64_t atX, std::int64_t atY) {
        return std::any_of(usable.begin(), usable.end(), [&](const auto* region) {
            return std::any_of(region->Areas.begin(), region->Areas.end(),
                               [&](const auto& area) { return Span(area.X, area.Y, area.Width, area.Height).Holds(atX, atY); });
        });
    };
    for (std::int64_t atX = place.x; atX < place.endX; ++atX)
        for (std::int64_t atY = place.y; atY < place.endY; ++atY)
            if (!isLand(atX, atY)) return ErrorConsts::Regions::REGION_IS_UNAVAILABLE;
    for (const auto& build : farm.player.Builds) {
        const BuildData* other = build->Id == own ? nullptr : Buildings::KindOf(farm, *build);
        if (other && place.Touches({build->X, build->Y, other->Width, other->Height}))
            return ErrorConsts::Regions::AREA_IS_OCCUPIED;
    }
    return {};
}

// ---- new buildings

Refusal MayBuy(const Farm& farm, const BuildData& kind, Offer& offer) {
    const auto* price = GetCurrentBuildingPrice(farm, kind);
    if (!price) {
        const bool tooEarly =
            std::none_of(kind.Prices.begin(), kind.Prices.end(), [&](const auto& row) { return row.Level <= farm.player.Level; });
        return tooEarly ? ErrorConsts::Builds::NO_LEVEL_PRICE_FOR_BUILDING : ErrorConsts::Builds::BUILDING_LIMIT_REACHED;
    }
    const bool stored = IsEnough(farm, {kind.Id, 1});
    if (!stored && !kind.Salable) return ErrorConsts::Builds::BUILDING_NOT_SALABLE;
    if (!stored && kind.SalableOnlySeason) {
        const auto* season = SeasonUtils::GetActiveSeasonData(farm);
        if (!season || season->Id != kind.SeasonId) return ErrorConsts::Builds::BUILDING_NOT_SALABLE_OUTSIDE_SEASON;
    }
    offer = {stored, stored ? Net::AuthResponse::Consum{kind.Id, 1} : price->Price, price->Duration};
    return {};
}

std::shared_ptr<Build> Make(OwnFarm& farm, const BuildData& kind, std::int64_t duration, std::int64_t x, std::int64_t y) {
    const bool site = duration >= 1;
    auto build = std::make_shared<Build>();
    build->Id = NextId(farm.player);
    build->X = x, build->Y = y;
    build->Type = site ? "buildsite_" + std::to_string(std::max<std::int64_t>(1, kind.Width)) : kind.Id;
    farm.player.Builds.push_back(build);
    SlotUtils::InitAdd(farm, *build, site ? std::string_view(kind.Id) : std::string_view());
    if (site)  // the offer's duration, also if the configuration has changed since
        for (const auto& slot : SlotUtils::SlotsOf(farm.player, build->Id)) slot->Duration = duration;
    return build;
}

// ---- existing buildings

Refusal MayMove(const Farm& farm, const Build& build, std::int64_t x, std::int64_t y) {
    const BuildData* kind = farm.config.FindBuild(build.Type);
    if (!kind || !kind->Draggable) return ErrorConsts::Builds::BUILDING_IS_NOT_MOVABLE;
    return MayStand(farm, *kind, x, y, build.Id);
}

}  // namespace Placing
