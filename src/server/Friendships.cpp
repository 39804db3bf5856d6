#include "server/Friendships.h"

#include <algorithm>
#include <ctime>

#include "records/Social.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "server/Limits.h"

namespace Server {

namespace Friendships {

using Net::AuthResponse::Friend;

namespace {

constexpr std::int64_t kPresentEvery = 3;  // days
constexpr std::int64_t kRequestLasts = 3 * kDay;
constexpr std::int64_t kAwayAfter = 7 * kDay;
constexpr std::size_t kOffered = 12;
constexpr std::int64_t kWellKnown = 5;  // friends; a player with at least this many gets no requests from neighbours

// A query for entries of friends lists. $1 is the player who looks, $2 the server's time. `own` are two more columns: when a
// friend request expires, and the day of the last present.
std::string Query(std::string_view own, std::string_view from) {
    std::string text =
        "SELECT p.seq, p.name, p.level, p.seen, p.pass, p.neighbour, "
        "(SELECT count(*) FROM offer o WHERE o.seller = p.seq AND o.radio = 0 AND o.buyer = 0 AND o.until > $2), ";
    return text.append(own).append(" FROM ").append(from);
}

std::int64_t Const(const World& world, std::string_view key) {
    const auto* row = world.content.Of(Content::kEverybody).Config().FindConst(key);
    return row ? Constants::Long(&row->Value, key) : 0;
}

std::int64_t Today(const World& world) { return world.clock.Now() / kDay; }

bool IsRunning(World& world, const std::string& season) {
    if (season.empty()) return false;
    const auto& seasons = world.content.Of(Content::kEverybody).Config().SeasonDatas;
    const std::int64_t now = world.clock.Now();
    return std::any_of(seasons.begin(), seasons.end(),
                       [&](const auto& one) { return one.Id == season && one.StartTime <= now && now <= one.EndTime; });
}

std::shared_ptr<Friend> Read(World& world, const SqlRow& row, bool isFriend) {
    auto entry = std::make_shared<Friend>();
    entry->Name = row.Text(1);
    entry->Level = row.Number(2);
    entry->Inactive = !row.Number(5) && row.Number(3) < std::time(nullptr) - kAwayAfter;
    entry->SeasonPass = IsRunning(world, row.Text(4));
    entry->Market = row.Number(6) > 0;
    entry->Expire = row.Number(7);
    // Players can have friends from the level at which the friends panel appears. Below it there are no presents, so that
    // nobody creates farms with a program just for them.
    const bool givesPresents = row.Number(5) || entry->Level >= Const(world, "friendsPanelMinLevel");
    entry->Gift = isFriend && givesPresents && row.Number(8) + kPresentEvery <= Today(world);
    return entry;
}

std::map<std::int64_t, std::shared_ptr<Friend>> EntriesOf(World& world, const std::string& query, std::int64_t seq,
                                                          bool friends) {
    std::map<std::int64_t, std::shared_ptr<Friend>> found;
    for (const SqlRow& row : world.sql.Query(query, {seq, world.clock.Now()})) found[row.Number(0)] = Read(world, row, friends);
    return found;
}

constexpr std::string_view kStranger =
    "p.seq <> $1 AND NOT EXISTS (SELECT 1 FROM friend f WHERE f.seq = $1 AND f.other = p.seq) "
    "AND NOT EXISTS (SELECT 1 FROM request r WHERE r.seq = $1 AND r.sender = p.seq AND r.until > $2) ";

// Neighbours who are no friends of the player and have not asked to be, in an order that changes every day.
std::vector<std::pair<std::int64_t, std::shared_ptr<Friend>>> StrangeNeighbours(World& world, std::int64_t seq) {
    static const std::string query = Query("0, 0", "player p WHERE p.neighbour = 1 AND " + std::string(kStranger));
    const auto found = EntriesOf(world, query, seq, false);
    std::vector<std::pair<std::int64_t, std::shared_ptr<Friend>>> order(found.begin(), found.end());
    const auto rank = [day = Today(world), seq](std::int64_t other) {
        return Dice(std::uint64_t(day * 1'000'003 + seq * 1009 + other)).Next();
    };
    std::sort(order.begin(), order.end(), [&](const auto& a, const auto& b) { return rank(a.first) < rank(b.first); });
    return order;
}

// Suggestions for new friends: those who have played last, and neighbours until there are enough. Players without a friends
// panel are left out, because they could not answer.
std::map<std::int64_t, std::shared_ptr<Friend>> Offered(World& world, std::int64_t seq) {
    const std::string level = std::to_string(Const(world, "friendsPanelMinLevel"));
    const std::string query = Query("0, 0", "player p WHERE p.seen > 0 AND p.level >= " + level + " AND " +
                                                std::string(kStranger) + "ORDER BY p.seen DESC LIMIT 6");
    auto offered = EntriesOf(world, query, seq, false);
    std::erase_if(offered, [](const auto& one) { return one.second->Inactive; });
    for (auto& neighbour : StrangeNeighbours(world, seq)) {
        if (offered.size() >= kOffered) break;
        offered.insert(std::move(neighbour));
    }
    return offered;
}

}  // namespace

bool Are(World& world, std::int64_t seq, std::int64_t other) {
    return !world.sql.Query("SELECT 1 FROM friend WHERE seq = $1 AND other = $2", {seq, other}).empty();
}

SqlNumbers Of(World& world, std::int64_t seq) {
    SqlNumbers others;
    for (const SqlRow& row : world.sql.Query("SELECT other FROM friend WHERE seq = $1", {seq})) others.push_back(row.Number(0));
    return others;
}

std::int64_t Count(World& world, std::int64_t seq) {
    return world.sql.Query("SELECT count(*) FROM friend WHERE seq = $1", {seq}).at(0).Number(0);
}

void Begin(World& world, std::int64_t seq, std::int64_t other) {
    for (const auto& [one, two] : {std::pair(seq, other), std::pair(other, seq)}) {
        world.sql.Do("INSERT INTO friend (seq, other) VALUES ($1, $2) ON CONFLICT (seq, other) DO NOTHING", {one, two});
        world.sql.Do("DELETE FROM request WHERE seq = $1 AND sender = $2", {one, two});
    }
}

bool End(World& world, std::int64_t seq, std::int64_t other) {
    return world.sql.Do("DELETE FROM friend WHERE (seq = $1 AND other = $2) OR (seq = $2 AND other = $1)", {seq, other}) > 0;
}

Net::AuthResponse::Friends Lists(World& world, std::int64_t seq) {
    static const std::string friends = Query(
        "0, COALESCE(g.day, 0)",
        "friend f JOIN player p ON p.seq = f.other LEFT JOIN present g ON g.seq = f.seq AND g.giver = f.other WHERE f.seq = $1");
    static const std::string incoming =
        Query("r.until, 0", "request r JOIN player p ON p.seq = r.sender WHERE r.seq = $1 AND r.until > $2");
    // If two players have asked each other, the request is only in the incoming list of both, so either can accept it.
    static const std::string outgoing =
        Query("r.until, 0",
              "request r JOIN player p ON p.seq = r.seq WHERE r.sender = $1 AND r.until > $2 "
              "AND NOT EXISTS (SELECT 1 FROM request b WHERE b.seq = $1 AND b.sender = r.seq AND b.until > $2)");
    return {EntriesOf(world, friends, seq, true), Offered(world, seq), EntriesOf(world, incoming, seq, false),
            EntriesOf(world, outgoing, seq, false)};
}

std::shared_ptr<Friend> EntryOf(World& world, std::int64_t seq, std::int64_t other) {
    static const std::string query =
        Query("COALESCE((SELECT r.until FROM request r WHERE r.seq = p.seq AND r.sender = $1), 0), COALESCE(g.day, 0)",
              "player p LEFT JOIN present g ON g.seq = $1 AND g.giver = p.seq WHERE p.seq = $3");
    const auto rows = world.sql.Query(query, {seq, world.clock.Now(), other});
    return rows.empty() ? nullptr : Read(world, rows[0], Are(world, seq, other));
}

// Within kPresentEvery days, players get at most as many presents as they may have friends. So changing friends brings no more
// presents, and those of deleted players count, too.
bool TakePresent(World& world, std::int64_t seq, std::int64_t other) {
    const auto giver = EntryOf(world, seq, other);
    if (!giver || !giver->Gift) return false;
    const std::int64_t today = Today(world);
    world.sql.Do("DELETE FROM present WHERE seq = $1 AND day <= $2", {seq, today - kPresentEvery});
    return world.sql.Do(
               "INSERT INTO present (seq, giver, day) SELECT $1, $2, $3 WHERE (SELECT count(*) FROM present WHERE seq = $1) < $4 "
               "ON CONFLICT (seq, giver) DO NOTHING",
               {seq, other, today, Const(world, "friendsLimit")}) > 0;
}

void AddRequest(World& world, std::int64_t seq, std::int64_t sender) {
    world.sql.Do(
        "INSERT INTO request (seq, sender, until) VALUES ($1, $2, $3) ON CONFLICT (seq, sender) DO UPDATE SET until = $3",
        {seq, sender, world.clock.Now() + kRequestLasts});
    world.sql.Do(
        "DELETE FROM request WHERE seq = $1 AND sender NOT IN "
        "(SELECT sender FROM request WHERE seq = $1 ORDER BY until DESC, sender DESC LIMIT $2)",
        {seq, kMostRequests});
}

bool AddRequestFromNeighbour(World& world, const Account& account) {
    const std::int64_t seq = account.Player.ShortUid, now = world.clock.Now();
    if (Count(world, seq) >= kWellKnown) return false;
    if (!world.sql.Query("SELECT 1 FROM request WHERE seq = $1 AND until > $2", {seq, now}).empty()) return false;
    const auto neighbours = StrangeNeighbours(world, seq);
    if (neighbours.empty()) return false;
    AddRequest(world, seq, neighbours.front().first);
    return true;
}

void DeleteExpiredRequests(World& world) { world.sql.Do("DELETE FROM request WHERE until <= $1", {world.clock.Now()}); }

}  // namespace Friendships

}  // namespace Server
