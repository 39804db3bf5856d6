#include "server/Letters.h"

#include <algorithm>
#include <limits>
#include <set>

#include "base/Log.h"
#include "records/Progress.h"
#include "records/Social.h"
#include "records/static/Static.h"
#include "rules/Days.h"
#include "rules/Messages.h"
#include "rules/PlayerIds.h"

namespace Server {

namespace Letters {

using Net::AuthResponse::GiftMail;

namespace {

// Empty if the letter was written by hand and has a mistake, or if the tables no longer have its goods. It stays in the table
// until that is corrected.
std::optional<GiftMail> Read(const World& world, const Net::AuthResponse::Player& addressee, const SqlRow& row) {
    const auto& config = world.content.Of(addressee.Group).Config();
    GiftMail letter;
    std::string error;
    if (FromJson(row.Text(1), letter, &error))
        for (const auto& reward : letter.GiftMailRewards)
            if (reward.Gift && !CanBring(config, reward.Gift->Type)) error = "there is no \"" + reward.Gift->Type + '"';
    if (!error.empty()) {
        // Each problem is logged only once, because letters are read at every login and whenever others look at the player.
        thread_local std::set<std::string> told;
        if (const auto [line, isNew] = told.insert("Letter " + row.Text(0) + " cannot be delivered: " + error); isNew)
            LogLine(LogLevel::Error, *line);
        return {};
    }
    letter.Id = row.Text(0);
    return letter;
}

}  // namespace

bool CanBring(const Net::Static::Static& config, std::string_view goods) {
    return config.FindProduct(goods) || config.FindBuild(goods);
}

void Send(World& world, std::int64_t seq, GiftMail letter) {
    const auto& timer = letter.ExpirationTimer;
    const bool expires = timer.StartTime > 0 && timer.Duration >= 0;
    letter.Id.clear();
    world.sql.Later("INSERT INTO letter (seq, until, data) VALUES ($1, $2, $3)",
                    {seq, expires ? timer.StartTime + timer.Duration : std::numeric_limits<std::int64_t>::max(), ToJson(letter)});
}

std::int64_t Count(World& world, std::int64_t seq) {
    return world.sql.Query("SELECT count(*) FROM letter WHERE seq = $1 AND until > $2", {seq, world.clock.Now()}).at(0).Number(0);
}

SharedList<GiftMail> Of(World& world, const Net::AuthResponse::Player& player) {
    SharedList<GiftMail> letters;
    for (const SqlRow& row : world.sql.Query("SELECT id, data FROM letter WHERE seq = $1 AND until > $2 ORDER BY id",
                                             {player.ShortUid, world.clock.Now()}))
        if (auto letter = Read(world, player, row)) letters.push_back(std::make_shared<GiftMail>(std::move(*letter)));
    return letters;
}

bool HasSeasonPass(World& world, const Net::AuthResponse::Player& player, std::string_view season) {
    if (player.Season && player.Season->Id == season && player.Season->SeasonPass) return true;
    return std::ranges::any_of(Of(world, player), [&](const auto& letter) {
        return MessageUtils::GetState(*letter) == MessageUtils::EGiftMailState::SEASON_PASS_GIFT &&
               letter->GiftMailRewards.front().SeasonId == season;
    });
}

void AddTo(World& world, std::int64_t seq, std::int64_t mid, const Net::AuthResponse::GiftMailReward& reward) {
    for (const SqlRow& row : world.sql.Query("SELECT id, data FROM letter WHERE seq = $1 AND told = 0 ORDER BY id", {seq})) {
        GiftMail letter;
        if (!FromJson(row.Text(1), letter) || letter.Mid != mid) continue;
        auto& rewards = letter.GiftMailRewards;
        const auto same = std::ranges::find_if(rewards, [&](const auto& one) {
            return one.ShortUid == reward.ShortUid && one.Gift && one.Gift->Type == reward.Gift->Type;
        });
        if (same == rewards.end())
            rewards.push_back(reward);
        else
            same->Gift->Amount += reward.Gift->Amount;
        world.sql.Do("UPDATE letter SET data = $2 WHERE id = $1", {row.Number(0), ToJson(letter)});
        return;
    }
    GiftMail letter;
    letter.Mid = mid;
    letter.Time = world.clock.Now();
    letter.ExpirationTimer = Lasting(world);
    letter.GiftMailRewards = {reward};
    Send(world, seq, letter);
}

void MarkTold(World& world, OwnFarm& farm) {
    const std::int64_t seq = farm.player.ShortUid;
    const auto fresh = world.sql.Query("SELECT id, data FROM letter WHERE seq = $1 AND told = 0", {seq});
    if (fresh.empty()) return;
    for (const SqlRow& row : fresh)
        if (const auto letter = Read(world, farm.player, row);
            letter && MessageUtils::GetState(*letter) == MessageUtils::EGiftMailState::SEASON_PASS_GIFT)
            MessageUtils::TakeSeasonPass(farm, letter->GiftMailRewards.front().SeasonId);
    world.sql.Do("UPDATE letter SET told = 1 WHERE seq = $1 AND told = 0", {seq});
}

// Also takes a letter that has just expired, because the game may still show it.
std::optional<GiftMail> Take(World& world, const Net::AuthResponse::Player& player, std::string_view id) {
    const auto number = Shapes::KeyNumber(id);
    if (!number) return {};
    const auto found = world.sql.Query("SELECT id, data FROM letter WHERE id = $1 AND seq = $2", {*number, player.ShortUid});
    auto letter = found.empty() ? std::nullopt : Read(world, player, found[0]);
    if (!letter || !world.sql.Do("DELETE FROM letter WHERE id = $1", {*number})) return {};
    return letter;
}

Net::AuthResponse::GiftMailReward From(const Net::AuthResponse::Player& giver, std::optional<Net::AuthResponse::Consum> gift,
                                       std::string season) {
    return {giver.ShortUid, std::move(gift), ProjectUtils::GetUserName(giver.ShortUid, giver.Name), std::move(season)};
}

Net::AuthResponse::Timer Lasting(const World& world) { return {world.clock.Now(), 30 * kDay}; }

void DeleteExpired(World& world) { world.sql.Do("DELETE FROM letter WHERE until <= $1", {world.clock.Now() - 2 * kDay}); }

}  // namespace Letters

}  // namespace Server
