#include "rules/Repairs.h"

#include "base/Json.h"
#include "base/Log.h"
#include "base/Lookup.h"
#include "records/Bounds.h"
#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Replies.h"
#include "records/Sea.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/Expeditions.h"
#include "rules/Kinds.h"
#include "rules/Lighthouse.h"
#include "rules/Mine.h"
#include "rules/Orders.h"
#include "rules/Regions.h"
#include "rules/Slots.h"

using namespace ProjectUtils;

namespace Repairs {

using Net::AuthResponse::Build;

Refusal MayFinish(const Farm& farm, const Build& site) {
    const auto* kind = farm.config.FindBuild(site.Type);
    if (!kind || Kinds::Of(*kind).Work != Kinds::Work::Site) return ErrorConsts::Builds::MISMATCHED_BID;
    const auto slots = SlotUtils::SlotsOf(farm.player, site.Id);
    if (slots.empty() || !farm.config.FindBuild(slots.front()->Pid)) return ErrorConsts::Builds::NO_BUILDING_SLOT;
    return SlotUtils::IsComplete(*slots.front(), farm.now) ? Refusal() : ErrorConsts::Builds::NOT_COMPLETED;
}

std::string ReplacerOf(const Farm& farm, const Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    if (!kind) return {};
    if (Kinds::Of(*kind).Work != Kinds::Work::Site) return kind->RemoveReplacer;
    const auto slots = SlotUtils::SlotsOf(farm.player, build.Id);
    return slots.empty() ? std::string() : slots.front()->Pid;
}

std::string_view RegionOf(std::string_view kind) {
    if (kind == "metal_bridge_repair") return "_10";
    if (kind == "stone_stairs_repair") return "_8";
    return {};
}

Refusal May(const Farm& farm, const Build& build) {
    const auto* kind = farm.config.FindBuild(build.Type);
    if (!kind || kind->Group != "repair" || !farm.config.FindBuild(kind->RemoveReplacer))
        return ErrorConsts::Builds::MISMATCHED_BID;
    if (farm.player.Level < Buildings::NeededLevel(*kind)) return ErrorConsts::Regions::INSUFFICIENT_PLAYER_LEVEL;
    const bool open = RegionUtils::IsOwned(farm.player, RegionOf(build.Type));
    return open ? Refusal() : ErrorConsts::Regions::NO_REQUIRED_REGION;
}

namespace {

// Reads the JSON into `own`. If that fails, `own` is unchanged.
template <class Record>
bool Take(Record& own, const std::string& text) {
    Record drawn = own;
    const bool read = FromJson(text, drawn);
    Bounds::Keep(drawn);
    if (read) own = std::move(drawn);
    return read;
}

// The kinds whose contents are a separate record of the player. `draw` returns the existing record if there is one.
struct Opening {
    std::string_view kind;
    RawJson (*draw)(const Farm& farm, Dice& dice);
    bool (*take)(Net::AuthResponse::Player& player, const std::string& text);
};
constexpr Opening kOpenings[] = {
    {"mine",
     [](const Farm& farm, Dice& dice) {
         return RawJson{ToJson(farm.player.Mine->Slots.empty() ? MineUtils::DrawField(farm, dice) : *farm.player.Mine)};
     },
     [](auto& player, const std::string& text) { return Take(*player.Mine, text); }},
    {"submarine_pier",
     [](const Farm& farm, Dice& dice) {
         const auto& voyage = *farm.player.Expedition;
         return RawJson{ToJson(voyage.Boxes.empty() ? ExpeditionUtils::DrawBoxes(farm, dice) : voyage)};
     },
     [](auto& player, const std::string& text) { return Take(*player.Expedition, text); }},
    {"lighthouse",
     [](const Farm& farm, Dice& dice) {
         const auto& truck = *farm.player.Lighthouse;
         return RawJson{ToJson(truck.Boxes.empty() ? LighthouseUtils::DrawOrder(farm, dice) : truck)};
     },
     [](auto& player, const std::string& text) { return Take(*player.Lighthouse, text); }},
};

const Opening* OpeningOf(const Net::Static::BuildData& whole) { return FindBy(kOpenings, &Opening::kind, whole.Id); }

}  // namespace

RawJson DrawOpening(const Farm& farm, Dice& dice, const Net::Static::BuildData& whole) {
    if (const Opening* opening = OpeningOf(whole)) return opening->draw(farm, dice);
    return whole.Customers.empty() ? RawJson() : RawJson{ToJson(OrderUtils::DrawOrders(farm, dice, whole, nullptr, false))};
}

std::vector<std::shared_ptr<Net::AuthResponse::Order>> TakeOpening(OwnFarm& farm, const Net::Static::BuildData& whole,
                                                                   const RawJson& drawn) {
    Net::AuthResponse::ReciveDataOrderRecreate orders;
    const std::string text = drawn.Bare();
    bool read = true;
    if (const Opening* opening = OpeningOf(whole))
        read = opening->take(farm.player, text);
    else if (!whole.Customers.empty() && (read = Take(orders, text)))
        OrderUtils::AddOrders(farm, orders, nullptr, false);
    if (!read) LogLine(LogLevel::Warning, "Can't read the first contents of " + whole.Id);
    return orders.Orders;
}

}  // namespace Repairs
