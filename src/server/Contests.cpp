#include "server/Contests.h"

#include <cmath>

#include "base/Lookup.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Contest.h"
#include "rules/Days.h"
#include "server/Rivals.h"

namespace Server {

namespace Contests {

namespace {

using Place = Net::AuthResponse::DailyRatingData;

constexpr std::string_view kRating = "contest";
constexpr std::size_t kRivals = 14, kRows = 10;

// The tasks that a contest can have. Each day another one comes first.
std::vector<const Net::Static::TaskData*> TasksOf(const Farm& farm, std::int64_t round) {
    std::vector<const Net::Static::TaskData*> tasks;
    for (const auto& task : farm.config.TaskDatas)
        if (ValueOf(task.ProcBy, "rating")) tasks.push_back(&task);
    if (!tasks.empty()) std::ranges::rotate(tasks, tasks.begin() + round % std::ssize(tasks));
    return tasks;
}

// The first task that the player can do. For example, nobody has to collect milk without having cows.
std::string TaskOf(const Farm& farm, std::int64_t round) {
    const auto tasks = TasksOf(farm, round);
    const auto task = std::ranges::find_if(tasks, [&](const auto* one) { return ContestUtils::CanDo(farm, *one); });
    return task == tasks.end() ? "" : (*task)->Id;
}

// Each task has a rating of its own, as players may have different tasks on the same day.
std::string RatingOf(const std::string& task) { return std::string(kRating) + " " + task; }

// How much of a task players of this level do on a busy day.
double DayOf(const Farm& farm, std::string_view task) {
    constexpr double kStages = 3;  // as much as this many stages of a season ask for
    for (const auto& row : farm.config.SeasonTasksDatas)
        if (row.TaskId == task && Net::Static::AppliesAt(row, farm.player.Level)) return kStages * double(row.Min + row.Max) / 2;
    return 30;
}

// Players who did better in their last contest get stronger rivals.
double StrengthOf(const Farm& farm) {
    const auto& contest = *farm.player.DailyRating;
    return contest.Reward ? std::clamp(double(contest.Reward->Score) / DayOf(farm, contest.PrevTaskId), 0.7, 8.) : 1;
}

// The score of a neighbour after this share of the day. It grows in some steps at random times, up to `evening`.
std::int64_t ScoreAt(double share, double evening, Dice& dice) {
    double all = 0, done = 0;
    for (std::int64_t visit = dice.Between(5, 12); visit > 0; --visit) {
        const double when = dice.Share(), part = 0.5 + dice.Share();
        all += part;
        if (when <= share) done += part;
    }
    return std::int64_t(std::round(evening * done / all));
}

std::vector<Place> PlacesOf(World& world, const Farm& farm, const std::string& task, std::int64_t round, std::int64_t now) {
    std::optional<std::int64_t> ownScore;
    if (farm.player.Level >= ContestUtils::MinLevel(farm)) {
        // An older version stored the player's score under another name in `rating`. The record still has it.
        const Place* known = Rivals::PlaceOf(farm.player.DailyRating->Places, farm.player.Uid);
        ownScore = known ? known->Score : 0;
    }
    std::vector<Place> places;
    for (const Rival& player : Rivals::Players(world, farm, RatingOf(task), round, ownScore))
        places.push_back({.Uid = player.Uid, .Name = player.Name, .Score = player.Score, .Place = player.LeftOut});

    Dice dice(std::uint64_t(round) * 7919);
    const double day = DayOf(farm, task) * StrengthOf(farm);
    const double share = std::min(1., double(now - round * kDay) / double(kDay));
    double rank = 0;
    for (const Rival& rival : Rivals::Draw(world, dice, kRivals)) {
        // The rivals range from one who hardly plays to one who can be beaten only on a very good day.
        const double evening = day * (0.1 + 1.2 * rank * rank + 0.1 * dice.Share());
        places.push_back({.Uid = rival.Uid, .Name = rival.Name, .Score = ScoreAt(share, evening, dice)});
        rank += 1. / double(kRivals - 1);
    }
    Rivals::Rank(places);
    for (Place& place : places) place.Reward = ContestUtils::RewardOf(farm, place.Place);
    return places;
}

// Makes the reward for the player's place ready to be collected. There is none without a score. An earlier reward of the same
// type that was not collected is added to it.
void AddReward(OwnFarm& farm, const std::vector<Place>& places) {
    auto& contest = *farm.player.DailyRating;
    const Place* own = Rivals::PlaceOf(places, farm.player.Uid);
    if (!own || own->Score == 0 || own->Reward.Amount <= 0) return;
    Place result = *own;
    if (ContestUtils::IsRewardAvailable(farm) && contest.Reward->Reward.Type == result.Reward.Type)
        result.Reward.Amount += contest.Reward->Reward.Amount;
    contest.Reward = result;
    contest.PrevTaskId = contest.TaskId;
}

}  // namespace

void Refresh(World& world, OwnFarm& farm) {
    auto& contest = *farm.player.DailyRating;
    const std::int64_t now = world.clock.Now(), round = now / kDay, ends = (round + 1) * kDay;
    if (contest.RewardTimer != ends) {
        const std::int64_t last = contest.RewardTimer / kDay - 1;
        if (contest.RewardTimer > 0) AddReward(farm, PlacesOf(world, farm, contest.TaskId, last, contest.RewardTimer));
        contest.Places.clear();
        contest.TaskId = TaskOf(farm, round);
        contest.RewardTimer = ends;
    }
    contest.Places = PlacesOf(world, farm, contest.TaskId, round, now);
    Rivals::KeepBest(contest.Places, kRows, farm.player.Uid);
}

void SaveScore(World& world, const Farm& farm) {
    const auto& contest = *farm.player.DailyRating;
    const Place* own = Rivals::PlaceOf(contest.Places, farm.player.Uid);
    if (!own) return;
    const std::int64_t round = contest.RewardTimer / kDay - 1;
    world.sql.Do(
        "INSERT INTO rating (kind, round, seq, points) VALUES ($1, $2, $3, $4) ON CONFLICT (kind, round, seq) DO UPDATE SET "
        "points = excluded.points",
        {RatingOf(contest.TaskId), round, farm.player.ShortUid, own->Score});
}

void DeleteOld(World& world) {
    constexpr std::int64_t kKept = 60;  // days
    world.sql.Do("DELETE FROM rating WHERE substr(kind, 1, 7) = $1 AND round < $2", {kRating, world.clock.Now() / kDay - kKept});
}

}  // namespace Contests

}  // namespace Server
