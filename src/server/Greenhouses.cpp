#include "server/Greenhouses.h"

#include <algorithm>
#include <functional>

#include "records/static/Orders.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Greenhouse.h"
#include "rules/Inventory.h"
#include "rules/Rewards.h"
#include "rules/Slots.h"
#include "server/Rivals.h"

namespace Server {

namespace Greenhouses {

using namespace GreenhouseUtils;

namespace {

constexpr std::string_view kLocal = "vegLocal", kSeason = "vegSeason";
constexpr std::size_t kRivals = 9, kRows = 10;
constexpr std::int64_t kLongAway = 3600;

// The weight of a neighbour's vegetable at the time `until`. The skill is random: some neighbours hardly care, others are
// very busy.
std::int64_t WeightOf(const Climate& climate, const Net::Static::VegetableData& kind, std::int64_t planted, std::int64_t until,
                      Dice& dice) {
    const double skill = 0.7 + 2.3 * dice.Share() * dice.Share();
    Greenhouse greenhouse;
    Vegetable& vegetable = greenhouse.Vegetable.emplace();
    vegetable.ExpirationTimer = {planted, until - planted};
    vegetable.Weight = kind.StartWeight;
    vegetable.GrowSecPerUnitOffline = float(double(kind.StartGrowSecPerUnitOffline) / skill);
    vegetable.LastUpdate = planted;
    Grow(climate, greenhouse, until, false);
    return std::int64_t(vegetable.Weight);
}

void Rank(const Farm& farm, std::vector<Place>& places, std::string_view gifts) {
    Rivals::Rank(places);
    for (std::size_t i = 0; i < std::min<std::size_t>(places.size(), kPrizes); ++i)
        places[i].Rewards = Rivals::RewardOf(farm, gifts, places[i].Place);
}

std::string RatingOf(const std::string& kind) { return "veg " + kind; }
std::string PaidOf(const std::string& kind) { return "veg paid " + kind; }  // players who have got their reward

void AddReward(OwnFarm& farm, Net::AuthResponse::ReciveVegetablesRatingPlace result) {
    auto& waiting = farm.player.Vegetables->RatingRewards;
    if (std::ranges::find(waiting, result.Id, &Net::AuthResponse::ReciveVegetablesRatingPlace::Id) == waiting.end())
        waiting.push_back(std::move(result));
}

// Each neighbour who is a friend may have helped while the player was away, with a chance of one in kOneIn.
void LetNeighboursHelp(World& world, const Farm& farm, Greenhouse& greenhouse) {
    constexpr std::int64_t kOneIn = 4;
    for (const SqlRow& row : world.sql.Query("SELECT p.seq, p.name FROM friend f JOIN player p ON p.seq = f.other "
                                             "WHERE f.seq = $1 AND p.neighbour = 1 ORDER BY p.seq",
                                             {farm.player.ShortUid})) {
        if (world.dice.Below(0, kOneIn) != 0) continue;
        const auto help = HelpOf(farm, row.Number(0), row.Text(1));
        NoteHelp(greenhouse, std::int32_t(help.WeightDelta), help);
    }
}

}  // namespace

void ComeBack(World& world, OwnFarm& farm, std::int64_t left) {
    farm.player.Vegetables->Weather = WeatherUtils::Forecast(farm.now);  // older farms have none
    CountForLastSeason(world, farm, left);
    for (const auto& greenhouse : farm.player.Vegetables->Greenhouses) {
        const Consequences consequences = GreenhouseUtils::ComeBack(farm, *greenhouse, left, world.dice);
        Inventory::Give(farm, consequences.Gained);
        if (consequences.FinishesProduction) SlotUtils::FinishAllProduction(farm);
        if (farm.now - left >= kLongAway && IsGrowing(*greenhouse, farm.now)) LetNeighboursHelp(world, farm, *greenhouse);
    }
}

std::shared_ptr<Greenhouse> AsFound(const Farm& farm, const Greenhouse& greenhouse, std::int64_t left) {
    const Climate climate(farm);
    const auto found = std::make_shared<Greenhouse>(greenhouse);
    Grow(climate, *found, std::min(left, farm.now));
    Grow(climate, *found, farm.now, false);
    return found;
}

std::shared_ptr<Greenhouse> OfNeighbour(const Farm& farm, const Greenhouse& greenhouse) {
    const auto grown = std::make_shared<Greenhouse>(greenhouse);
    // Leaves out the help of other players, so that the daily limit (MayHelp) doesn't apply: everybody helps the neighbours.
    std::erase_if(grown->Logs, [me = farm.player.ShortUid](const auto& entry) { return entry.Seq != me; });
    const auto& kinds = farm.config.VegetableDatas;
    const std::int64_t grows = std::max(kDay, ProjectUtils::GetConstLong(farm, "vegetablesGrowDuration"));
    const std::int64_t shifted = farm.now + greenhouse.Bid * 7919, round = shifted / grows, planted = farm.now - shifted % grows;
    if (kinds.empty()) return grown;
    const auto& kind = kinds[std::size_t(round + greenhouse.Bid) % kinds.size()];
    Dice dice(std::uint64_t(round * 1000 + greenhouse.Bid));
    Vegetable& vegetable = grown->Vegetable.emplace();
    vegetable.Type = kind.Id;
    vegetable.ExpirationTimer = {planted, grows};
    vegetable.Weight = double(WeightOf(Climate(farm), kind, planted, farm.now, dice));
    vegetable.GrowSecPerUnitOnline = vegetable.GrowSecPerUnitOffline = kind.StartGrowSecPerUnitOffline;
    vegetable.LastUpdate = farm.now;
    for (const auto& entry : greenhouse.Logs)
        if (entry.Time >= planted) vegetable.Weight += double(entry.WeightDelta);
    return grown;
}

std::vector<Place> LocalPlaces(World& world, const Farm& farm, const Greenhouse& greenhouse) {
    const Vegetable& vegetable = *greenhouse.Vegetable;
    const auto* kind = farm.config.FindVegetable(vegetable.Type);
    if (!kind) return {};
    const Climate climate(farm);
    Dice dice(std::hash<std::string>()(greenhouse.LocalRatingId));
    const auto& timer = vegetable.ExpirationTimer;
    const std::int64_t until = std::min(farm.now, timer.StartTime + timer.Duration);
    std::vector<Place> places;
    for (const Rival& rival : Rivals::Draw(world, dice, kRivals))
        places.push_back({.Uid = rival.Uid, .Name = rival.Name, .Score = WeightOf(climate, *kind, timer.StartTime, until, dice)});
    Greenhouse now = greenhouse;
    Grow(climate, now, farm.now);
    places.push_back({.Uid = farm.player.Uid, .Name = farm.player.Name, .Score = std::int64_t(now.Vegetable->Weight)});
    Rank(farm, places, "veg_local_");
    return places;
}

std::vector<Place> SeasonPlaces(World& world, const Farm& farm, const std::string& kindId, std::int64_t season) {
    const auto* kind = farm.config.FindVegetable(kindId);
    if (!kind) return {};
    const std::string name(WeatherUtils::SeasonName(season));
    std::vector<Place> places;
    for (const Rival& player : Rivals::Players(world, farm, RatingOf(kindId), season))
        places.push_back(
            {.Uid = player.Uid, .Name = player.Name, .Score = player.Score, .Place = player.LeftOut, .SeasonType = name});
    // Each neighbour grows one vegetable after the other, also when the season changes. If one is still growing, its present
    // weight counts, as it does for players.
    const Climate climate(farm);
    const std::int64_t grows = std::max(kDay, ProjectUtils::GetConstLong(farm, "vegetablesGrowDuration"));
    const std::int64_t begins = WeatherUtils::SeasonBegin(season),
                       until = std::min(farm.now, WeatherUtils::SeasonBegin(season + 1));
    for (const Rival& rival : Rivals::Neighbours(world)) {
        Dice dice(std::hash<std::string>()(kindId) + std::uint64_t(season * 1000 + rival.Seq));
        std::int64_t best = 0;
        for (std::int64_t planted = begins - dice.Below(0, grows); planted < until; planted += grows)
            best = std::max(best, WeightOf(climate, *kind, planted, std::min(planted + grows, until), dice));
        if (best > 0) places.push_back({.Uid = rival.Uid, .Name = rival.Name, .Score = best, .SeasonType = name});
    }
    Rank(farm, places, "veg_season_");
    Rivals::KeepBest(places, kRows, farm.player.Uid);
    return places;
}

void CountForSeason(World& world, const Farm& farm, const Vegetable& vegetable) {
    world.sql.Do(
        "INSERT INTO rating (kind, round, seq, points) VALUES ($1, $2, $3, $4) ON CONFLICT (kind, round, seq) DO UPDATE SET "
        "points = excluded.points WHERE rating.points < excluded.points",
        {RatingOf(vegetable.Type), WeatherUtils::SeasonNumber(vegetable.LastUpdate), farm.player.ShortUid,
         std::int64_t(vegetable.Weight)});
}

void CountForLastSeason(World& world, const Farm& farm, std::int64_t left) {
    Farm then = farm;
    then.now = WeatherUtils::SeasonBegin(WeatherUtils::SeasonNumber(farm.now)) - 1;
    for (const auto& greenhouse : farm.player.Vegetables->Greenhouses)
        if (IsGrowing(*greenhouse, then.now) && greenhouse->Vegetable->LastUpdate <= then.now)
            CountForSeason(world, farm, *AsFound(then, *greenhouse, left)->Vegetable);
}

void AddLocalReward(World& world, OwnFarm& farm, const Greenhouse& greenhouse) {
    if (!greenhouse.Vegetable || greenhouse.LocalRatingId.empty() || IsGrowing(greenhouse, farm.now)) return;
    const auto places = LocalPlaces(world, farm, greenhouse);
    const Place* own = Rivals::PlaceOf(places, farm.player.Uid);
    if (!own) return;
    const std::string& rating = greenhouse.LocalRatingId;
    const std::int64_t next = own->Place > kPrizes ? places[kPrizes - 1].Score : 0;
    AddReward(farm,
              {rating, std::string(kLocal), greenhouse.Vegetable->Type, rating, own->Score, own->Place, own->Rewards, "", next});
}

void AddSeasonRewards(World& world, OwnFarm& farm) {
    const std::int64_t season = WeatherUtils::SeasonNumber(farm.now), seq = farm.player.ShortUid;
    for (const auto& kind : farm.config.VegetableDatas)
        for (const SqlRow& row : world.sql.Query(
                 "SELECT round FROM rating WHERE kind = $1 AND seq = $2 AND round < $3 AND NOT EXISTS (SELECT 1 FROM rating "
                 "AS paid WHERE paid.kind = $4 AND paid.round = rating.round AND paid.seq = $2)",
                 {RatingOf(kind.Id), seq, season, PaidOf(kind.Id)})) {
            const std::int64_t round = row.Number(0);
            const auto places = SeasonPlaces(world, farm, kind.Id, round);
            if (const Place* own = Rivals::PlaceOf(places, farm.player.Uid); own && !own->Rewards.empty())
                AddReward(farm, {kind.Id + " " + std::to_string(round), std::string(kSeason), kind.Id, "", own->Score, own->Place,
                                 own->Rewards, std::string(WeatherUtils::SeasonName(round))});
            world.sql.Do("INSERT INTO rating (kind, round, seq, points) VALUES ($1, $2, $3, 0)", {PaidOf(kind.Id), round, seq});
        }
}

}  // namespace Greenhouses

}  // namespace Server
