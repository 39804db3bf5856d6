#include <gtest/gtest.h>

#include "records/Buildings.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "server/FarmRows.h"
#include "server/Schema.h"
#include "server/Sqlite.h"

using namespace Server;

namespace {

struct Change {
    const char* what;
    void (*make)(Account& account);
};

void Build(Account& account, std::int64_t id) {
    auto& player = account.Player;
    player.Builds.push_back(std::make_shared<Net::AuthResponse::Build>());
    player.Builds.back()->Id = id;
    player.Slots.push_back(std::make_shared<Net::AuthResponse::PlayerSlot>());
    player.Slots.back()->Id = id;
    player.Service.IndexId = id;
}

constexpr Change kChanges[] = {
    {"many objects",
     [](Account& account) {
         for (int id = 1; id <= 100; ++id) Build(account, id);
     }},
    {"a slot at work", [](Account& account) { account.Player.Slots[40]->Pid = "wheat"; }},
    {"it is fertilized", [](Account& account) { account.Player.Slots[40]->Fertilized = true; }},
    {"all of a row sold",
     [](Account& account) {
         account.Player.Builds.erase(account.Player.Builds.begin() + 15, account.Player.Builds.begin() + 31);
     }},
    {"something built last", [](Account& account) { Build(account, 2000); }},
    {"a long list", [](Account& account) { account.Player.Oneoff.assign(300, "a step of the guide"); }},
    {"the list is short again", [](Account& account) { account.Player.Oneoff.resize(1); }},
    {"nothing is left",
     [](Account& account) {
         account.Player.Builds.clear();
         account.Player.Slots.clear();
     }},
    {"a new id", [](Account& account) { account.FormerLoginId = std::exchange(account.LoginId, "bea"); }},
};

}  // namespace

TEST(FarmRows, ReadsWhatItSaved) {
    Sqlite sql("");
    MakeTables(sql);
    Account account;
    account.Player.ShortUid = 1000;
    account.LoginId = "ann";
    FarmRows rows;
    rows.Add(sql, account);
    for (const Change& change : kChanges) {
        SCOPED_TRACE(change.what);
        change.make(account);
        rows.Save(sql, account);
        Account read;
        FarmRows again;
        ASSERT_TRUE(again.Load(sql, 1000, read));
        EXPECT_EQ(Difference(read, account), "");
        EXPECT_EQ(read.LoginId + read.FormerLoginId, account.LoginId + account.FormerLoginId);
        rows = again;  // continues with the rows as they were loaded
    }
    Account old;
    FarmRows other;
    other.Load(sql, 1000, old);
    rows.Save(sql, account);
    EXPECT_THROW(other.Save(sql, old), SqlConflict) << "another server has saved the farm since";
    ASSERT_TRUE(sql.Do("UPDATE player SET data = replace(data, '1000', '1001') WHERE data LIKE '%1000%'", {}));
    ASSERT_TRUE(other.Load(sql, 1000, old));
    EXPECT_EQ(old.Player.ShortUid, 1000) << "a flipped bit must not lead to another player's farm";
}

TEST(FarmRows, GivesOutNoIdTwiceAfterAFlippedBit) {
    Sqlite sql("");
    MakeTables(sql);
    Account account, read;
    account.Player.ShortUid = 1000;
    FarmRows rows;
    rows.Add(sql, account);
    Build(account, 150);
    account.Player.Orders.push_back(std::make_shared<Net::AuthResponse::Order>());
    account.Player.Orders.back()->Id = 152;
    account.Player.Service.IndexId = 152;
    rows.Save(sql, account);
    ASSERT_TRUE(sql.Do("UPDATE player SET data = replace(data, '\"indexId\":152', '\"indexId\":112')", {}));
    ASSERT_TRUE(rows.Load(sql, 1000, read));
    EXPECT_EQ(read.Player.Service.IndexId, 152);
}

TEST(FarmRows, ReplacesDamagedAndLostRows) {
    struct Case {
        const char *damage, *login;
    };
    constexpr Case kCases[] = {
        {"UPDATE piece SET data = '}'", "ann"},
        {"UPDATE player SET version = 77", "ann"},
        {"DELETE FROM piece", "ann"},
        {"DELETE FROM player", "ann"},
        {"UPDATE player SET login = 'repaired'", "repaired"},
    };
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.damage);
        Sqlite sql("");
        MakeTables(sql);
        Account account, read;
        account.Player.ShortUid = 1000;
        account.LoginId = "ann";
        FarmRows rows;
        rows.Add(sql, account);
        Build(account, 150);
        rows.Save(sql, account);
        sql.Do(one.damage, {});
        account.SessionId = "the last one";
        rows.Replace(sql, account);
        ASSERT_TRUE(FarmRows().Load(sql, 1000, read));
        EXPECT_EQ(Difference(read, account), "");
        EXPECT_EQ(read.LoginId, one.login);
        EXPECT_EQ(read.SessionId, "the last one");
    }
}

TEST(FarmRows, SavesWhenAPlayerWasSeenAlsoAfterTheClockWasAhead) {
    Sqlite sql("");
    MakeTables(sql);
    Account account;
    account.Player.ShortUid = 1000;
    FarmRows rows;
    rows.Add(sql, account, 999'900);
    for (const std::int64_t now : {1'000'000, 1000}) {
        rows.SaveSeen(sql, 1000, now);
        EXPECT_EQ(sql.Query("SELECT seen FROM player", {}).at(0).Number(0), now);
    }
    EXPECT_EQ(sql.Query("SELECT since FROM player", {}).at(0).Number(0), 0)
        << "otherwise the farm could later be deleted like that of a short visitor";
}
