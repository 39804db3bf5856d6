#include "server/Shared.h"

#include "base/Log.h"
#include "records/Social.h"
#include "server/Chat.h"
#include "server/Contests.h"
#include "server/Friendships.h"
#include "server/Letters.h"
#include "server/Neighbours.h"
#include "server/Stalls.h"

namespace Server {

namespace {

using Net::AuthResponse::Player;

constexpr std::int64_t kHour = 3600;

void GiftMails(World& world, Player& player) { player.GiftMails = Letters::Of(world, player); }
void Markets(World& world, Player& player) { Stalls::FillIn(world, player); }
void Friends(World& world, Player& player) { player.Friends = Friendships::Lists(world, player.ShortUid); }

constexpr void (*kParts[])(World&, Player&) = {
    Friends,
    GiftMails,
    Markets,
};

struct Chore {
    std::string_view name;  // also in the table `counter`, so don't change it
    std::int64_t every;     // seconds of the server's clock
    void (*run)(World&);
};

constexpr Chore kChores[] = {
    {"expired letters", kHour, Letters::DeleteExpired},
    {"lapsed requests", kHour, Friendships::DeleteExpiredRequests},
    // Before "old messages", which deletes requests that can still be answered.
    {"talk of the neighbours", kHour / 6, Neighbours::Talk},
    {"old messages", kHour, Chat::DeleteExpired},
    {"old contests", kHour, Contests::DeleteOld},
    {"work of the neighbours", kHour, Neighbours::Build},
    {"stalls of the neighbours", kHour / 6, Neighbours::Sell},
    {"purchases of the neighbours", kHour / 30, Neighbours::Buy},
    {"what the bot has sold", kHour, Stalls::DeleteOld},
    {"who left at once", kHour / 60, [](World& world) { world.DeleteVisitors(); }},
};

// Whether the chore is due and this server has to do it. If several servers try, only one changes the row.
bool IsMine(const Chore& chore, World& world) {
    const std::int64_t now = world.clock.Now();
    return world.sql.Do(
               "INSERT INTO counter (name, value) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = $2 WHERE "
               "counter.value <= $3",
               {chore.name, now, now - chore.every}) > 0;
}

}  // namespace

void FillIn(World& world, Player& player) {
    for (const auto part : kParts) part(world, player);
}

void DoChores(World& world, const std::function<void(std::int64_t)>& rescue) {
    for (const Chore& chore : kChores)
        Guarded(chore.name, [&] {
            try {
                SqlTransaction transaction(world.sql);
                if (!IsMine(chore, world)) return;
                chore.run(world);
                world.Save();
                transaction.Commit();
                world.Saved();
            } catch (const SqlConflict&) {  // another server does it, or a player has changed the farm: try again next time
                world.Forget();
            } catch (const BadFarm& bad) {
                world.Forget();
                rescue(bad.Seq);
                throw;
            } catch (...) {
                world.Forget();
                throw;
            }
        });
}

}  // namespace Server
