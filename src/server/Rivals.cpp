#include "server/Rivals.h"

#include "records/static/Orders.h"
#include "rules/Inventory.h"
#include "rules/PlayerIds.h"
#include "rules/Rewards.h"

namespace Server {

namespace Rivals {

std::vector<Rival> Neighbours(World& world) {
    std::vector<Rival> all;
    for (const SqlRow& row : world.sql.Query("SELECT seq, name FROM player WHERE neighbour = 1 ORDER BY seq"))
        all.push_back({row.Number(0), "neighbour" + std::to_string(row.Number(0)), row.Text(1)});
    return all;
}

std::vector<Rival> Draw(World& world, Dice& dice, std::size_t count) {
    auto rivals = Neighbours(world);
    for (std::size_t i = 0; i + 1 < rivals.size(); ++i)
        std::swap(rivals[i], rivals[std::size_t(dice.Below(std::int64_t(i), std::int64_t(rivals.size())))]);
    rivals.resize(std::min(rivals.size(), count));
    return rivals;
}

std::vector<Rival> Players(World& world, const Farm& farm, std::string_view kind, std::int64_t round,
                           std::optional<std::int64_t> ownScore) {
    std::vector<Rival> all;
    for (const SqlRow& row : world.sql.Query(
             "SELECT rating.seq, player.name, rating.points FROM rating JOIN player ON player.seq = rating.seq "
             "WHERE rating.kind = $1 AND rating.round = $2 AND (rating.seq = $3 OR rating.points >= (SELECT min(points) FROM "
             "(SELECT points FROM rating WHERE kind = $1 AND round = $2 ORDER BY points DESC LIMIT 20) AS best))",
             {kind, round, farm.player.ShortUid})) {
        const std::int64_t seq = row.Number(0), points = row.Number(2);
        if (seq == farm.player.ShortUid)
            all.push_back({seq, farm.player.Uid, row.Text(1), points});
        else
            all.push_back({seq, "player" + std::to_string(seq), ProjectUtils::GetUserName(seq, row.Text(1)), points});
    }
    auto own = std::ranges::find(all, farm.player.ShortUid, &Rival::Seq);
    if (own == all.end()) {
        if (!ownScore) return all;
        own = all.insert(own, {farm.player.ShortUid, farm.player.Uid, farm.player.Name, *ownScore});
    }
    for (const SqlRow& row :
         world.sql.Query("SELECT count(*) FROM rating WHERE kind = $1 AND round = $2 AND points > $3", {kind, round, own->Score}))
        own->LeftOut = row.Number(0) - std::ranges::count_if(all, [&](const Rival& one) { return one.Score > own->Score; });
    return all;
}

std::vector<Net::AuthResponse::Consum> RewardOf(const Farm& farm, std::string_view gifts, std::int64_t place) {
    const auto* set = Rewards::FindGift(farm, std::string(gifts) + std::to_string(place));
    return set ? ProjectUtils::GetRewards(farm, set->Gifts) : std::vector<Net::AuthResponse::Consum>();
}

}  // namespace Rivals

}  // namespace Server
