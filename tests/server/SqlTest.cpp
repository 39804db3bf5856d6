#include "server/Sql.h"

#include <gtest/gtest.h>

#include "server/Cluster.h"
#include "server/Schema.h"
#include "server/Sqlite.h"

using namespace Server;

namespace {

// Checks what the server relies on. Both database engines must pass.
void Keeps(Sql& sql) {
    MakeTables(sql);
    MakeTables(sql);  // as at the server's second start
    const std::string odd = "a'b\"c\\d\n\t{}$1 ünï 🐔";
    WriteEntry(sql, "test", "odd", odd);
    EXPECT_EQ(ReadEntry(sql, "test", "odd"), odd);

    EXPECT_EQ(sql.Next("seq", 100), 1);
    EXPECT_EQ(sql.Next("seq"), 101);
    EXPECT_EQ(sql.Query("SELECT name FROM counter WHERE value IN LIST $1", {SqlNumbers{5, 101}}).size(), 1u);
    EXPECT_TRUE(sql.Query("SELECT name FROM counter WHERE value IN LIST $1", {SqlNumbers{}}).empty());
    EXPECT_EQ(sql.Do("UPDATE counter SET value = $2 WHERE name = $1 AND value < $2 - 3600", {"seq", 1'000'000'000'000}), 1);
    EXPECT_EQ(sql.Do("UPDATE counter SET value = $2 WHERE name = $1 AND value < $2 - 3600", {"seq", 1'000'000'000'000}), 0);

    const auto news = [&] { return sql.Query("SELECT seq, event FROM news ORDER BY id"); };
    const std::string_view add = "INSERT INTO news (seq, event, data) VALUES ($1, $2, $3)";
    {
        SqlTransaction transaction(sql);
        sql.Later(add, {1, "kept", ""}, 1);
        transaction.Commit();
    }
    {
        SqlTransaction transaction(sql);
        sql.Later(add, {2, "undone", ""}, 1);
        EXPECT_EQ(news().size(), 2u);
    }
    ASSERT_EQ(news().size(), 1u);
    EXPECT_EQ(news()[0].Text(1), "kept");

    struct Case {
        const char* why;
        void (*work)(Sql& sql);
        bool conflict;
    };
    const Case cases[] = {
        {"nothing has changed, and a new statement was on its way",
         [](Sql& sql) {
             sql.Later("DELETE FROM news WHERE seq = $1", {9}, 1);
             sql.Later("DELETE FROM news WHERE seq = $1 AND id = $1", {9});
         },
         true},
        {"a key that is taken", [](Sql& sql) { sql.Later("INSERT INTO counter (name, value) VALUES ($1, $2)", {"seq", 1}); },
         true},
        {"an id that is too long",
         [](Sql& sql) {
             sql.Later("INSERT INTO player (seq, version, login, seen, name, level, data) VALUES (1, 0, $1, 0, '', 0, '')",
                       {std::string(65, 'a')});
         },
         true},
        {"no such table", [](Sql& sql) { sql.Later("DELETE FROM nothing", {}); }, false},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.why);
        bool conflict = false, failed = false;
        try {
            SqlTransaction transaction(sql);
            sql.Later(add, {3, "undone", ""}, 1);
            one.work(sql);
            sql.Later(add, {4, "undone", ""}, 1);
            transaction.Commit();
        } catch (const SqlConflict& why) {
            conflict = failed = true;
            EXPECT_EQ(std::string_view(why.what()).find("aaa"), std::string_view::npos) << "login ids must not get into the log";
        } catch (const SqlError&) {
            failed = true;
        }
        EXPECT_TRUE(failed);
        EXPECT_EQ(conflict, one.conflict);
        EXPECT_EQ(news().size(), 1u) << "the whole transaction must be undone";
        EXPECT_NO_THROW(sql.Query("SELECT $1 AS " + std::string(1, char('a' + (&one - cases))), {1}))
            << "the connection must still work";
    }
}

}  // namespace

TEST(Sql, SqliteKeepsTheRules) {
    Sqlite sql("");
    Keeps(sql);
}

TEST(Sql, PostgresKeepsTheRulesAndReconnects) {
    Cluster& cluster = Cluster::One();
    const auto sql = OpenPostgres(cluster.NewDatabase());
    Keeps(*sql);

    cluster.Kill();
    const auto asks = [&] {  // the process that served the connection lives a moment longer
        for (int i = 0; i < 500; ++i) {
            sql->Query("SELECT 1");
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    };
    EXPECT_THROW(asks(), SqlLost);
    cluster.Start();
    std::this_thread::sleep_for(std::chrono::seconds(1));  // it tries to reconnect only once a second
    SqlTransaction transaction(*sql);
    EXPECT_EQ(ReadEntry(*sql, "test", "odd").size(), 24u);
}
