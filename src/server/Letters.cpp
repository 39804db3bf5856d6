#include "server/Letters.h"

#include <limits>

#include "rules/Days.h"

namespace Server {

namespace Letters {

using Net::AuthResponse::GiftMail;

namespace {

GiftMail Read(const SqlRow& row) {
    GiftMail letter;
    std::string error;
    if (!FromJson(row.Text(1), letter, &error)) throw std::runtime_error("letter " + row.Text(0) + ": " + error);
    letter.Id = row.Text(0);
    return letter;
}

}  // namespace

void Send(World& world, std::int64_t seq, GiftMail letter) {
    const auto& timer = letter.ExpirationTimer;
    const bool expires = timer.StartTime > 0 && timer.Duration >= 0;
    letter.Id.clear();
    world.sql.Later("INSERT INTO letter (seq, until, data) VALUES ($1, $2, $3)",
                    {seq, expires ? timer.StartTime + timer.Duration : std::numeric_limits<std::int64_t>::max(), ToJson(letter)});
}

std::vector<GiftMail> Of(World& world, std::int64_t seq) {
    std::vector<GiftMail> letters;
    for (const SqlRow& row :
         world.sql.Ask("SELECT id, data FROM letter WHERE seq = $1 AND until > $2 ORDER BY id", {seq, world.clock.Now()}))
        letters.push_back(Read(row));
    return letters;
}

std::optional<GiftMail> Take(World& world, std::int64_t seq, std::string_view id) {
    const auto number = Shapes::KeyNumber(id);
    if (!number) return {};
    const auto taken = world.sql.Ask("DELETE FROM letter WHERE id = $1 AND seq = $2 AND until > $3 RETURNING id, data",
                                     {*number, seq, world.clock.Now()});
    return taken.empty() ? std::nullopt : std::optional(Read(taken[0]));
}

Net::AuthResponse::Timer Lasting(const World& world) { return {world.clock.Now(), 30 * ProjectUtils::kDay}; }

void ThrowAwayExpired(World& world) { world.sql.Do("DELETE FROM letter WHERE until <= $1", {world.clock.Now()}); }

}  // namespace Letters

}  // namespace Server
