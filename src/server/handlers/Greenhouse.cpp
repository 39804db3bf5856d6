#include "records/requests/Greenhouse.h"

#include "records/Errors.h"
#include "records/static/Orders.h"
#include "rules/Days.h"
#include "rules/Greenhouse.h"
#include "rules/Inventory.h"
#include "server/Friendships.h"
#include "server/Greenhouses.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

using namespace GreenhouseUtils;
using namespace ProjectUtils;

Answer<Requests::GreenhousePlantVegetable> PlantVegetable(Call& call, const Requests::GreenhousePlantVegetable& request) {
    if (!VegetableOf(call.farm.config, request.SeedId)) return ErrorConsts::Vegetables::VEGETABLE_NOT_EXISTS;
    return Perform(call, request);
}

// Enters the final weight in the ratings, and harvests the vegetable.
Answer<Requests::GreenhouseCollectVegetable> CollectVegetable(Call& call, const Requests::GreenhouseCollectVegetable& request) {
    const auto greenhouse = GreenhouseUtils::Find(call.farm.player, request.Bid);
    if (greenhouse && greenhouse->Vegetable && greenhouse->Rewards) {
        Greenhouses::AddLocalReward(call.world, call.farm, *greenhouse);
        Greenhouses::CountForSeason(call.world, call.farm, *greenhouse->Vegetable);
    }
    return Perform(call, request);
}

RefusalOr<Consums> HelpToFriend(Call& call, const Requests::GreenhouseHelpToFriend& request) {
    namespace Errors = ErrorConsts::Vegetables;
    if (Refusal refusal = request.May(call.farm)) return refusal;
    const Account* known = call.world.Find(request.Seq);
    if (!known || known == &call.account) return ErrorConsts::Player::NO_PLAYER_WITH_SEQ;
    const std::int64_t seq = call.farm.player.ShortUid;
    if (!Friendships::Are(call.world, seq, request.Seq)) return ErrorConsts::Friends::PLAYER_NOT_FRIEND;
    auto theirs = GreenhouseUtils::Find(known->Player, request.Bid);
    if (!theirs) return Errors::GREENHOUSE_NOT_EXISTS;
    if (known->Neighbour) theirs = Greenhouses::OfNeighbour(call.farm, *theirs);
    if (!IsGrowing(*theirs, call.farm.now)) return Errors::FRIEND_GREENHOUSE_IS_EMPTY;
    if (!MayHelp(*theirs, seq, call.farm.now)) return Errors::FRIEND_HELP_ALREADY_DONE;

    const auto greenhouse = GreenhouseUtils::Find(call.world.Change(request.Seq)->Player, request.Bid);
    const auto log = HelpOf(call.farm, seq, call.farm.player.Name);
    const Net::AuthResponse::ReciveDataVegetableFriendHelp news{request.Bid, std::int32_t(log.WeightDelta), log};
    if (known->Neighbour) {
        // Today's entries stay, also for a vegetable that was harvested since: they tell who has helped already.
        const std::int64_t old = std::min(theirs->Vegetable->ExpirationTimer.StartTime, GetDayBegin(call.farm.now));
        std::erase_if(greenhouse->Logs, [old](const auto& entry) { return entry.Time < old; });
        greenhouse->Logs.push_back(log);
    } else {
        NoteHelp(*greenhouse, news.WeightInc, log);
        call.world.Push(request.Seq, "vegetablesFriendHelp", ToJson(news));
    }
    return Perform(call, request);
}

constexpr Handler kHandlers[] = {
    On<CollectVegetable>,
    On<HelpToFriend>,
    On<PlantVegetable>,
};

}  // namespace

std::span<const Handler> GreenhouseHandlers() { return kHandlers; }

}  // namespace Server
