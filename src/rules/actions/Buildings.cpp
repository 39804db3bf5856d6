#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/FarmReplies.h"
#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/requests/Player.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Buildings.h"
#include "rules/Chests.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Greenhouse.h"
#include "rules/Inventory.h"
#include "rules/Kinds.h"
#include "rules/Obstacles.h"
#include "rules/Placing.h"
#include "rules/Repairs.h"
#include "rules/Replacement.h"
#include "rules/Rewards.h"
#include "rules/Tasks.h"

// Actions that buy, move, repair and remove buildings, and the daily presents on the farm.
namespace Requests {

using namespace ProjectUtils;
using Net::AuthResponse::ReciveDataRemoveBuilding;
using Net::AuthResponse::ReciveDataReplaceBuildingSite;

namespace {

// Checks that the building in the request exists and is of the given kind, and then `may`.
Refusal CheckBuildingThen(const Farm& farm, const OfBuilding& meant, auto&& may) {
    const auto build = Buildings::Find(farm.player, meant.Bid);
    if (Refusal refusal = Buildings::CheckKind(build, meant.T)) return refusal;
    return may(farm, *build);
}

const Net::Static::BuildData& KindOf(const Farm& farm, std::string_view kind) { return Kinds::Named(farm.config, kind); }

Outcome Remove(OwnFarm& farm, std::int64_t bid, const Consums& gained, std::string_view replacer = {}) {
    const auto build = Buildings::Find(farm.player, bid);
    Outcome outcome{.Gained = gained, .Steps = {{TaskType::BUILDS_REMOVE, 1, build->Type}}};
    if (!replacer.empty()) outcome.Built = {Replacement::Create(farm, replacer, build->X, build->Y)};
    Replacement::Remove(farm, build);
    return outcome;
}

}  // namespace

// ---- a new building

namespace {

Placing::Offer OfferOf(const Farm& farm, const BuildBuy& request) {
    Placing::Offer offer{.Price = request.Cost.value_or(Net::AuthResponse::Consum()), .Duration = request.Seconds};
    if (!request.Cost) Placing::MayBuy(farm, KindOf(farm, request.Type), offer);
    // When the request was made, a stored one may still have been on its way into storage. Prefer it to a purchase.
    if (const Net::AuthResponse::Consum stored{request.Type, 1}; IsEnough(farm, stored))
        offer.Stored = true, offer.Price = stored;
    return offer;
}

// The player's greenhouses plus a new one for the building that gets the next id.
Net::AuthResponse::Vegetables WithGreenhouse(const Farm& farm) {
    Net::AuthResponse::Vegetables vegetables = *farm.player.Vegetables;
    vegetables.Weather = WeatherUtils::Forecast(farm.now);  // the record has yesterday's until the game begins the new day
    const auto next = GreenhouseUtils::Build(farm, farm.player.Service.IndexId + 1);
    vegetables.Greenhouses.push_back(std::make_shared<Net::AuthResponse::VegetablesGreenhouse>(next));
    return vegetables;
}
void TakeGreenhouses(OwnFarm& farm, const Net::AuthResponse::Vegetables& reply) {
    auto& own = *farm.player.Vegetables;
    auto announced = std::move(own.Weather.Announced);  // replies don't contain it
    own = reply;
    own.Weather.Announced = std::move(announced);
    WeatherUtils::Announce(own.Weather, farm.now);
}

}  // namespace

Refusal BuildBuy::May(const Farm& farm) const {
    const auto* kind = farm.config.FindBuild(Type);
    if (!kind) return ErrorConsts::Builds::NO_BUILDING_INFO;
    Placing::Offer offer;
    if (Refusal refusal = Placing::MayBuy(farm, *kind, offer)) return refusal;
    return Placing::MayStand(farm, *kind, X, Y);
}
Consums BuildBuy::Price(const Farm& farm) const { return {OfferOf(farm, *this).Price}; }
BuildBuy::Reply BuildBuy::Draw(const Farm& farm, Dice&) const {
    const bool greenhouse = KindOf(farm, Type).Group == GreenhouseUtils::kGroup && OfferOf(farm, *this).Duration < 1;
    return greenhouse ? Reply({WithGreenhouse(farm)}) : Reply();
}
Outcome BuildBuy::Do(OwnFarm& farm, const Reply& reply) const {
    const Placing::Offer offer = OfferOf(farm, *this);
    Outcome outcome{.Built = {Placing::Make(farm, KindOf(farm, Type), offer.Duration, X, Y)}};
    if (reply && reply->Vegetables) TakeGreenhouses(farm, *reply->Vegetables);
    if (Type == "sprinkle") SetPlayerCustomLong(farm, Custom::SprinkleGrassTimer, farm.now);
    if (!offer.Stored) outcome.Steps = {{TaskType::BUILDS_BUY, 1, Type}};
    TaskUtils::ProcessBuildsMaxTask(farm, Type);
    return outcome;
}

// ---- clearing grass and wild plants; a wild plant may leave a chest

Refusal BuildsRemoveEnvironmentObject::May(const Farm& farm) const {
    return CheckBuildingThen(farm, *this, ObstacleUtils::MayClear);
}
Consums BuildsRemoveEnvironmentObject::Price(const Farm& farm) const { return KindOf(farm, T).RemovePrices; }
Consums BuildsRemoveEnvironmentObject::Draw(const Farm& farm, Dice& dice) const {
    return Buildings::DrawRemoveRewards(dice, KindOf(farm, T));
}
Outcome BuildsRemoveEnvironmentObject::Do(OwnFarm& farm, const Consums& rewards) const {
    const auto& kind = KindOf(farm, T);
    return Remove(farm, Bid, rewards, ObstacleUtils::IsWildPlant(kind) ? kind.RemoveReplacer : "");
}

// ---- removing a withered fruit tree or bush

Refusal BuildsRemoveFruitTree::May(const Farm& farm) const {
    return CheckBuildingThen(farm, *this, Buildings::MayRemoveFruitTree);
}
Consums BuildsRemoveFruitTree::Price(const Farm& farm) const { return KindOf(farm, T).RemovePrices; }
Consums BuildsRemoveFruitTree::Draw(const Farm& farm, Dice& dice) const {
    return Buildings::DrawRemoveRewards(dice, KindOf(farm, T));
}
Outcome BuildsRemoveFruitTree::Do(OwnFarm& farm, const Consums& rewards) const { return Remove(farm, Bid, rewards); }

// ---- repairing a building

Refusal BuildsRepairBuilding::May(const Farm& farm) const { return CheckBuildingThen(farm, *this, Repairs::May); }
Consums BuildsRepairBuilding::Price(const Farm& farm) const { return KindOf(farm, T).RemovePrices; }
ReciveDataRemoveBuilding BuildsRepairBuilding::Draw(const Farm& farm, Dice& dice) const {
    const auto& broken = KindOf(farm, T);
    return {Buildings::DrawRemoveRewards(dice, broken), Repairs::DrawOpening(farm, dice, KindOf(farm, broken.RemoveReplacer))};
}
Outcome BuildsRepairBuilding::Do(OwnFarm& farm, const ReciveDataRemoveBuilding& reply) const {
    const auto& whole = KindOf(farm, KindOf(farm, T).RemoveReplacer);
    const auto orders = Repairs::TakeOpening(farm, whole, reply.Data);
    Outcome outcome = Remove(farm, Bid, reply.Rewards, whole.Id);
    outcome.Ordered = orders;
    return outcome;
}

// ---- finishing a building site

Refusal BuildsReplaceBuildingSite::May(const Farm& farm) const { return CheckBuildingThen(farm, *this, Repairs::MayFinish); }
Consums BuildsReplaceBuildingSite::Price(const Farm& farm) const {
    const std::string kind = Repairs::ReplacerOf(farm, *Buildings::Find(farm.player, Bid));
    return Buildings::SitePrices(KindOf(farm, kind), Before.value_or(Buildings::CountStanding(farm.player, kind)));
}
ReciveDataReplaceBuildingSite BuildsReplaceBuildingSite::Draw(const Farm& farm, Dice& dice) const {
    ReciveDataReplaceBuildingSite reply{Buildings::DrawRemoveRewards(dice, KindOf(farm, T)), {}};
    if (KindOf(farm, Repairs::ReplacerOf(farm, *Buildings::Find(farm.player, Bid))).Group == GreenhouseUtils::kGroup)
        reply.Vegetables = WithGreenhouse(farm);
    return reply;
}
Outcome BuildsReplaceBuildingSite::Do(OwnFarm& farm, const ReciveDataReplaceBuildingSite& reply) const {
    Outcome outcome = Remove(farm, Bid, reply.RemoveRewards, Repairs::ReplacerOf(farm, *Buildings::Find(farm.player, Bid)));
    if (reply.Vegetables) TakeGreenhouses(farm, *reply.Vegetables);
    return outcome;
}

// ---- chests and crates

Refusal BuildsRemoveChest::May(const Farm& farm) const { return CheckBuildingThen(farm, *this, ChestUtils::MayOpen); }
Consums BuildsRemoveChest::Price(const Farm& farm) const { return KindOf(farm, T).RemovePrices; }
Consums BuildsRemoveChest::Draw(const Farm& farm, Dice& dice) const {
    return ChestUtils::DrawContents(farm, dice, KindOf(farm, T));
}
Outcome BuildsRemoveChest::Do(OwnFarm& farm, const Consums& contents) const {
    IncPlayerDrops(farm.player, contents);
    return Remove(farm, Bid, contents);
}

Refusal BuildsRemoveSubmarineBox::May(const Farm& farm) const {
    return CheckBuildingThen(farm, *this, [](const Farm&, const Net::AuthResponse::Build& box) {
        return box.Type == "box_chest" ? Refusal() : ErrorConsts::Builds::MISMATCHED_BID;
    });
}
Outcome BuildsRemoveSubmarineBox::Do(OwnFarm& farm) const {
    const auto box = Buildings::Find(farm.player, Bid);
    const auto [taken, left] = ChestUtils::TakeFromBox(farm, *box);
    IncPlayerDrops(farm.player, taken);
    if (left.empty()) return Remove(farm, Bid, taken);
    box->RemoveRewards = left;
    return {.Gained = taken};
}

// ---- back into storage

Refusal BuildsPickupDecor::May(const Farm& farm) const {
    return CheckBuildingThen(farm, *this, [](const Farm& farm, const Net::AuthResponse::Build& build) {
        const auto* kind = farm.config.FindBuild(build.Type);
        return kind && Kinds::Of(*kind).CanBeStored ? Refusal() : ErrorConsts::Builds::MISMATCHED_BID;
    });
}
Outcome BuildsPickupDecor::Do(OwnFarm& farm) const {
    Outcome outcome = Remove(farm, Bid, {});
    outcome.Uncounted = {{T, 1}};
    return outcome;
}

// ---- the present on the player's own farm; the server doesn't know its position

Refusal PlayerGetMyGift::May(const Farm& farm) const { return Rewards::MayGetMyGift(farm); }
Consums PlayerGetMyGift::Draw(const Farm& farm, Dice& dice) const {
    const auto gift = Rewards::DrawGift(farm, dice, "my_gift");
    return gift ? Consums{*gift} : Consums();
}
Outcome PlayerGetMyGift::Do(OwnFarm& farm, const Consums& gifts) const {
    IncPlayerDrops(farm.player, gifts);
    SetPlayerCustomLong(farm, Custom::GiftTimer, farm.now);
    return {.Gained = gifts, .Steps = {{TaskType::GIFT_GET_MY}}};
}

// ---- the golden tree, which gives coins once a day

Refusal PlayerGetGoldenTreeReward::May(const Farm& farm) const { return Rewards::MayGetGoldenTreeReward(farm); }
Outcome PlayerGetGoldenTreeReward::Do(OwnFarm& farm) const {
    SetPlayerCustomLong(farm, Custom::GoldenTreeTimer, GetDayBegin(farm.now));
    return {.Gained = {{"coins", GetCoinsWithCoinsMultiplierPerLevel(farm, GetConstInt(farm, "goldenTreeReward"))}}};
}

// ---- moving a building

Refusal BuildsMove::May(const Farm& farm) const {
    const auto build = Buildings::Find(farm.player, Bid);
    return build ? Placing::MayMove(farm, *build, X, Y) : Refusal(ErrorConsts::Builds::NO_SUCH_BUILDING);
}
Outcome BuildsMove::Do(OwnFarm& farm) const {
    const auto build = Buildings::Find(farm.player, Bid);
    build->X = X, build->Y = Y;
    return {.Steps = {{TaskType::BUILDS_MOVE, 1, build->Type}}};
}

}  // namespace Requests
