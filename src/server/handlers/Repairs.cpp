#include "rules/Repairs.h"
#include "records/Sea.h"
#include "records/static/Farm.h"

#include "records/Replies.h"
#include "records/requests/Buildings.h"
#include "rules/Buildings.h"
#include "rules/Expeditions.h"
#include "rules/Inventory.h"
#include "rules/Lighthouse.h"
#include "rules/Mine.h"
#include "rules/Orders.h"
#include "rules/Rewards.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace ProjectUtils;

Refusal ReplaceBuildingSite(Call& call, const Requests::BuildsReplaceBuildingSite& request) {
    OwnFarm& farm = call.farm;
    const BuildPtr site = FindBuild(farm.player, request.Bid);
    if (Refusal refusal = MayBeMeant(site, request.T)) return refusal;
    if (Refusal refusal = MayFinishSite(ABitLater(farm), *site)) return refusal;
    const std::string kind = ReplacerOf(farm, *site);
    const auto price = GetSitePrices(*farm.config.FindBuild(kind), CountStanding(farm.player, kind));
    if (!CheckIsCanBuy(farm, price)) return ErrorConsts::NOT_ENOUGH;

    Net::AuthResponse::ReciveDataReplaceBuildingSite reply;
    reply.RemoveRewards = DrawRemoveRewards(call.world.dice, *farm.config.FindBuild(site->Type));
    Replace(farm, site, price, reply.RemoveRewards, kind);
    if (kind == "greenhouse") reply.Vegetables = *farm.player.Vegetables;
    call.Reply(reply);
    return {};
}

// What a repaired building begins with, as the game expects it from that kind.
RawJson Opening(OwnFarm& farm, Dice& dice, const std::string& kind) {
    if (kind == "mine") {
        MineUtils::Prepare(farm, dice);
        return RawJson{ToJson(*farm.player.Mine)};
    }
    if (kind == "submarine_pier") {
        ExpeditionUtils::Welcome(farm, dice);
        return RawJson{ToJson(*farm.player.Expedition)};
    }
    if (kind == "lighthouse") {
        LighthouseUtils::Welcome(farm, dice);
        return RawJson{ToJson(*farm.player.Lighthouse)};
    }
    const auto& whole = *farm.config.FindBuild(kind);
    if (whole.Customers.empty()) return {};
    const auto orders = OrderUtils::DrawOrders(farm, dice, whole, nullptr, false);
    OrderUtils::File(farm, orders, nullptr, false);
    return RawJson{ToJson(orders)};
}

Refusal RepairBuilding(Call& call, const Requests::BuildsRepairBuilding& request) {
    OwnFarm& farm = call.farm;
    const BuildPtr build = FindBuild(farm.player, request.Bid);
    if (Refusal refusal = MayBeMeant(build, request.T)) return refusal;
    if (Refusal refusal = MayRepair(farm, *build)) return refusal;
    const auto& kind = *farm.config.FindBuild(build->Type);
    if (!CheckIsCanBuy(farm, kind.RemovePrices)) return ErrorConsts::NOT_ENOUGH;

    Net::AuthResponse::ReciveDataRemoveBuilding reply;
    reply.Rewards = DrawRemoveRewards(call.world.dice, kind);
    Replace(farm, build, kind.RemovePrices, reply.Rewards, kind.RemoveReplacer);
    reply.Data = Opening(farm, call.world.dice, kind.RemoveReplacer);
    call.Reply(reply);
    return {};
}

constexpr Handler kHandlers[] = {
    On<ReplaceBuildingSite>,
    On<RepairBuilding>,
};

}  // namespace

std::span<const Handler> RepairHandlers() { return kHandlers; }

}  // namespace Server
