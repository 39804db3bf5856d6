// Several servers share a database. Each change counts for all of them, and exactly once, also when servers are killed.
#include <gtest/gtest.h>

#include <random>

#include "FarmContent.h"
#include "base/Lookup.h"
#include "base/Paths.h"
#include "records/Errors.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "server/Cluster.h"
#include "server/Friendships.h"
#include "server/Playmate.h"
#include "server/Schema.h"
#include "server/Sqlite.h"
#include "server/World.h"

using namespace Server;

namespace {

const std::string kAnn = "gen_0123456789abcdef0123456789abcdef", kBob = "gen_fedcba9876543210fedcba9876543210";

// The parts of a server that store farms.
struct Keeper {
    explicit Keeper(const std::string& address) : sql(OpenPostgres(address)) {}
    Content content{ContentFolder()};
    std::unique_ptr<Sql> sql;
    Clock clock{1, 0};
    StandInStore store{content, *sql, clock};
    World world{content, *sql, store, clock, SecureSeed()};
};

// Players sell wheat to each other, one grain for one coin. `what` chooses what the player does.
void TradeOnce(World& world, std::int64_t player, int what) {
    Sql& sql = world.sql;
    SqlTransaction transaction(sql);
    auto& goods = world.Change(player)->Player.Consums;
    if (what == 0 && goods["wheat"] > 0) {
        --goods["wheat"];
        sql.Do(
            "INSERT INTO offer (seller, slot, type, amount, price, until, radio, buyer) VALUES ($1, $2, 'wheat', 1, 1, 0, 1, 0)",
            {player, sql.Next("slot")});
    } else if (what == 1 && goods["coins"] > 0) {
        const auto offers = sql.Query("SELECT seller, slot FROM offer WHERE buyer = 0 ORDER BY slot LIMIT 1");
        if (offers.empty()) return;
        const std::int64_t seller = offers[0].Number(0), slot = offers[0].Number(1);
        if (!sql.Do("UPDATE offer SET buyer = $1 WHERE seller = $2 AND slot = $3 AND buyer = 0", {player, seller, slot})) return;
        --goods["coins"], ++goods["wheat"];
        sql.Next("sold");
        world.Push(seller, "marketBuy", std::to_string(slot));
    } else {
        goods["coins"] += sql.Do("DELETE FROM offer WHERE seller = $1 AND buyer <> 0", {player});
    }
    world.Save();
    transaction.Commit();
}

// A process that trades until it is killed, and reports each trade that was committed.
struct Trader {
    pid_t process;
    int told;

    Trader(const std::string& address, const std::vector<std::int64_t>& players) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        process = fork();
        told = ends[0];
        if (process != 0) {
            close(ends[1]);
            return;
        }
        std::unique_ptr<Keeper> keeper;
        for (std::mt19937 dice(std::random_device{}());;) {
            try {
                if (!keeper) keeper = std::make_unique<Keeper>(address);
                TradeOnce(keeper->world, players[dice() % players.size()], int(dice() % 3));
                keeper->world.Saved();
                if (write(ends[1], "", 1) != 1) _exit(0);
            } catch (const SqlError&) {
                if (keeper) keeper->world.Forget();
            }
        }
    }
    // Waits for that many further trades.
    void Await(int deeds) {
        char deed;
        while (deeds-- > 0 && read(told, &deed, 1) == 1) {
        }
        EXPECT_LT(deeds, 0) << "the process has stopped trading";
    }
    ~Trader() {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        close(told);
    }
};

}  // namespace

TEST(SharedWorld, PlayersMoveBetweenServers) {
    const ServerOptions options{.Content = ContentFolder(), .Database = Cluster::One().NewDatabase(), .Key = "key"};
    GameServer first(options);
    Playmate here(first, "1234567890");
    here.LogIn(kAnn, "key");
    EXPECT_EQ(here.Send(Requests::PlayerChangeName{"Ann"}).error.Code, -1);
    GameServer second(options);  // started while Ann plays
    Playmate there(second, "1234567890"), bob(second, "1234567891"), phone(second, "1234567892");
    bob.LogIn(kBob, "key");
    EXPECT_EQ(there.Send(Requests::PlayerChangeName{"Anna"}).error.Code, -1);
    EXPECT_EQ(first.PlayerOf(kAnn)->Name, "Anna") << "the first server must notice that its copy is outdated";
    EXPECT_EQ(here.Send(Requests::PlayerStep{"seed", false}).error.Code, -1);
    EXPECT_EQ(second.PlayerOf(kAnn)->Oneoff.back(), "seed");
    EXPECT_EQ(second.PlayerOf(kAnn)->Name, "Anna");

    first.AnnounceRestart(60);
    EXPECT_TRUE(bob.Send(Requests::PlayerPing{}).reply.Event);
    EXPECT_FALSE(bob.Send(Requests::PlayerPing{}).reply.Event);

    phone.LogIn(kAnn, "key");
    EXPECT_EQ(here.Send(Requests::PlayerPing{}).error.Code, ErrorConsts::OTHER_DEVICE);
}

// Two players have asked each other at the same moment, on different servers. So both requests are stored, but no friendship.
TEST(SharedWorld, PlayersWhoAskEachOtherBecomeFriends) {
    const FarmContent content({.Level = 5});
    const ServerOptions options{.Content = content.Path, .Database = Cluster::One().NewDatabase(), .Key = "key"};
    GameServer server(options);
    Playmate ann(server, "1234567890"), bob(server, "1234567891");
    ann.LogIn(kAnn, "key"), bob.LogIn(kBob, "key");
    const std::int64_t anns = server.PlayerOf(kAnn)->ShortUid, bobs = server.PlayerOf(kBob)->ShortUid;
    {
        Keeper keeper(options.Database);
        SqlTransaction transaction(*keeper.sql);
        Friendships::AddRequest(keeper.world, anns, bobs), Friendships::AddRequest(keeper.world, bobs, anns);
        transaction.Commit();
    }
    EXPECT_TRUE(server.PlayerOf(kAnn)->Friends->Incoming.contains(bobs));
    ann.Send(Requests::FriendsAddRequest{bobs});
    EXPECT_TRUE(server.PlayerOf(kBob)->Friends->List.contains(anns));
}

TEST(SharedWorld, FarmsOfAFileCanBeImportedOnce) {
    const TempFolder folder;
    const std::string address = Cluster::One().NewDatabase();
    const ServerOptions file{.Content = ContentFolder(), .Data = folder.Path, .Key = "key"};
    const ServerOptions shared{.Content = ContentFolder(), .Database = address, .Key = "key"};
    const auto play = [](const ServerOptions& options, const std::string& who) {
        GameServer server(options);
        Playmate(server, who.substr(4, 10)).LogIn(who, "key");
    };
    const std::string program = ContentFolder() + "/../tools/to_postgres.py";
    const std::string command = program + " " + folder.Path + "/farms.db '" + address + "' 2> " + folder.Path + "/told";
    play(file, kAnn);
    EXPECT_NE(std::system(command.c_str()), 0) << "a server must have created the tables first";
    GameServer(shared).Now();
    const auto setVersion = [&](const char* change) {
        Sqlite(folder.Path + "/farms.db")
            .Do("UPDATE entry SET value = value + " + std::string(change) + " WHERE key = 'tables'", {});
    };
    setVersion("-1");
    EXPECT_NE(std::system(command.c_str()), 0) << "the server would change the new tables as if they were old";
    setVersion("1");
    Sqlite(folder.Path + "/farms.db").Do("INSERT INTO letter (id, seq, until, data) VALUES (77, 7, 0, '')", {});
    Sqlite(folder.Path + "/farms.db").Do("DELETE FROM letter", {});
    EXPECT_EQ(std::system(command.c_str()), 0);
    EXPECT_TRUE(GameServer(shared).PlayerOf(kAnn));
    constexpr const char* kSend = "INSERT INTO letter (seq, until, data) VALUES (7, 0, '') RETURNING id";
    EXPECT_GT(OpenPostgres(address)->Query(kSend, {}).at(0).Number(0), 77) << "no number is given out twice";
    play(shared, kBob);
    EXPECT_NE(std::system(command.c_str()), 0) << "the farms that are already there would be lost";
    EXPECT_TRUE(GameServer(shared).PlayerOf(kBob));
}

// PLOWMERE_KILLS=1000 kills them a thousand times, which takes about ten minutes.
TEST(SharedWorld, NothingIsLostOrDoubledWhenServersAreKilled) {
    const std::string address = Cluster::One().NewDatabase();
    constexpr int kPlayers = 8;
    std::vector<std::int64_t> players;
    {
        Keeper keeper(address);
        MakeTables(*keeper.sql);
        SqlTransaction transaction(*keeper.sql);
        for (int i = 0; i < kPlayers; ++i) {
            Account& account = keeper.world.Create("trader" + std::to_string(i), {.Consums = {{"wheat", 1000}, {"coins", 1000}}});
            players.push_back(account.Player.ShortUid);
        }
        keeper.world.Save();
        transaction.Commit();
    }
    const char* told = std::getenv("PLOWMERE_KILLS");
    std::mt19937 dice(7);
    std::optional<Trader> traders[2];
    for (auto& trader : traders) trader.emplace(address, players);
    for (int kills = told ? std::atoi(told) : 8; kills > 0; --kills) {
        Trader &victim = *traders[kills % 2], &other = *traders[1 - kills % 2];
        victim.Await(int(dice() % 60));
        if (kills % 8 == 4) {
            Cluster::One().Kill();
            Cluster::One().Start();
        } else {
            traders[kills % 2].emplace(address, players);
        }
        other.Await(20);
    }
    for (auto& trader : traders) trader.reset();

    Keeper keeper(address);
    std::int64_t wheat = 0, coins = 0;
    for (const std::int64_t player : players) {
        wheat += ValueOf(keeper.world.Find(player)->Player.Consums, "wheat");
        coins += ValueOf(keeper.world.Find(player)->Player.Consums, "coins");
    }
    const auto count = [&](const char* what) { return keeper.sql->Query(what).at(0).Number(0); };
    EXPECT_EQ(wheat + count("SELECT count(*) FROM offer WHERE buyer = 0"), kPlayers * 1000);
    EXPECT_EQ(coins + count("SELECT count(*) FROM offer WHERE buyer <> 0"), kPlayers * 1000);
    const std::int64_t sold = count("SELECT value FROM counter WHERE name = 'sold'");
    EXPECT_EQ(count("SELECT count(DISTINCT data) FROM news"), sold);
    EXPECT_EQ(count("SELECT count(*) FROM news"), sold);
    EXPECT_GT(sold, 50);
}
