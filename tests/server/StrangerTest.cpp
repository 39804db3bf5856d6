// Attacks by strangers on a server.
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <thread>

#include "FarmContent.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "records/Buildings.h"
#include "records/Errors.h"
#include "records/Slots.h"
#include "records/Social.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "records/requests/Shop.h"
#include "records/requests/Social.h"
#include "server/Limits.h"
#include "server/Playmate.h"
#include "server/Sqlite.h"

namespace {

const std::string kAnn = "gen_0123456789abcdef0123456789abcdef", kBob = "gen_fedcba9876543210fedcba9876543210";

struct StrangerTest : testing::Test {
    Playmate From(const std::string& address, const std::string& session, const std::string& secret = {}) {
        Playmate mate(server, session);
        mate.request.From = address;
        mate.request.Secret = secret;
        return mate;
    }
    static int Code(const Playmate::Answer& answer) { return answer.error.Code; }

    GameServer server{{.Content = ContentFolder(), .Key = "key"}};
};

TEST_F(StrangerTest, FindNoSessionsByTryingIds) {
    const std::string secret(22, 's');
    Playmate old = From("10.0.0.1", "1234567890"), ours = From("10.0.0.1", "1234567891", secret);
    old.LogIn(kAnn, "key");
    ours.LogIn(kBob, "key");
    EXPECT_EQ(Code(From("10.0.0.9", "1234567891").Send(Requests::PlayerPing{})), ErrorConsts::UNKNOWN_SESSION)
        << "without its secret";

    for (int i = 0; i < 300; ++i)
        EXPECT_EQ(Code(From("10.0.0.1", std::to_string(2'000'000'000 + i)).Send(Requests::PlayerPing{})),
                  ErrorConsts::UNKNOWN_SESSION);
    EXPECT_EQ(Code(From("10.0.0.1", "1234567890").Send(Requests::PlayerPing{})), ErrorConsts::UNKNOWN_SESSION)
        << "after so many wrong guesses even the right id is refused";
    old.request.Known = "1234567890";
    EXPECT_EQ(Code(old.Send(Requests::PlayerPing{})), -1) << "a player who was there before can go on with the same connection";
    EXPECT_EQ(Code(ours.Send(Requests::PlayerPing{})), -1) << "a session with a secret can't be guessed";
    EXPECT_EQ(Code(From("10.0.0.2", "1234567890").Send(Requests::PlayerPing{})), -1) << "other addresses don't suffer";
}

TEST_F(StrangerTest, CannotUseASessionOfSomebodyElse) {
    Playmate ann = From("10.0.0.1", "1234567890");
    ann.LogIn(kAnn, "key");
    const std::string id(65, 'x');
    struct Case {
        const char* why;
        std::string session, secret;
    };
    for (const Case& one : {Case{"too short", "123", ""}, Case{"too long", std::string(1000, '1'), ""},
                            Case{"odd letters", "1234567890'--", ""}, Case{"a poor secret", "1234567890", "x"}})
        EXPECT_EQ(Code(From("10.0.0.1", one.session, one.secret).LogIn(kBob, "key")), ErrorConsts::REFUSED) << one.why;
    Playmate bob = From("10.0.0.1", "1234567890");
    EXPECT_EQ(Code(bob.LogIn(kBob, "key")), ErrorConsts::UNKNOWN_SESSION) << "this session belongs to Ann";
    EXPECT_FALSE(server.PlayerOf(kBob)) << "a refused login leaves no farm behind";
    const auto logIn = [&](std::int64_t session) { return Code(From("10.0.0.1", std::to_string(session)).LogIn(kBob, "key")); };
    for (int i = 0; i < 300; ++i) logIn(2'000'000'000 + i);
    EXPECT_EQ(logIn(1234567890), logIn(1234567899)) << "after many tries the answer doesn't show which sessions exist";
    EXPECT_EQ(Code(bob.LogIn("gen_" + id, "key")), ErrorConsts::REFUSED);
}

TEST_F(StrangerTest, CannotSetNamesThatDisturbOthers) {
    Playmate ann = From("10.0.0.1", "1234567890");
    for (const std::string& name :
         {std::string(3'000'000, 'a'), std::string("a\nb"), std::string("<size=900>Ann"), std::string("  ")}) {
        EXPECT_EQ(Code(ann.Send(Requests::SessionAuth{})), ErrorConsts::REFUSED);
        ann.LogIn(kAnn, "key");
        EXPECT_EQ(Code(ann.Send(Requests::PlayerChangeName{name})), ErrorConsts::REFUSED) << name.substr(0, 20);
    }
    EXPECT_EQ(Code(ann.Send(Requests::PlayerStep{"anything", false})), ErrorConsts::REFUSED) << "the guide has no such step";
    std::vector<std::string> many(251, Requests::PackEntry({1, "player.ping", 0}, Requests::PlayerPing{}));
    Requests::BaseData pack{.Rid = 99, .Sid = "1234567890"};
    for (const std::string& one : many) pack.Pack.push_back({one});
    EXPECT_NE(ann.PostText(ToJson(pack)).reply.Error.Text, "");
}

TEST_F(StrangerTest, CannotForgeOrFloodTheLog) {
    std::vector<std::string> lines;
    const int sink = AddLogSink([&lines](LogLevel, std::string_view line) { lines.emplace_back(line); });
    Playmate ann = From("10.0.0.1", "1234567890");
    for (int i = 0; i < 100; ++i)
        ann.PostText(R"({"pack":[{"method":"x\nerror: the farms are damaged )" + std::to_string(i) +
                     R"("}],"_sid":"1234567890"})");
    RemoveLogSink(sink);
    EXPECT_LT(lines.size(), 20);
    for (const std::string& line : lines) EXPECT_EQ(line.find('\n'), line.npos) << line;
}

TEST_F(StrangerTest, CannotSpendTheFirstCoinsOfNewFarmsAtOthers) {
    const FarmContent content(
        {.Level = 3, .Consums = {{"coins", 250}, {"ruby", 25}, {"egg", 5}}, .Builds = {{46, -15, "market"}}});
    GameServer server({.Content = content.Path, .Key = "key"});
    Playmate ann(server, "1234567890"), guest(server, "1234567891");
    ann.LogIn(kAnn, "key"), guest.LogIn(kBob, "key");
    const auto her = server.PlayerOf(kAnn);
    for (const bool forFriends : {false, true}) {
        const std::int64_t slot = (forFriends ? her->FriendsMarket : her->Market)[0]->Id;
        EXPECT_EQ(Code(ann.Send(Requests::TradesSell{slot, "egg", 1, forFriends, 16})), -1);
        EXPECT_EQ(Code(guest.Send(Requests::TradesBuy{slot, her->Uid, true, forFriends, her->ShortUid})), ErrorConsts::REFUSED)
            << "a new farm has no radio, and may not visit anybody yet";
    }
    EXPECT_EQ(Code(guest.Send(Requests::BuildBuyForFriend{her->ShortUid, "wooden_fence"})), ErrorConsts::REFUSED);
    EXPECT_EQ(Code(guest.Send(Requests::FriendsAddRequest{her->ShortUid})), ErrorConsts::REFUSED);
}

// In the first levels skipping a wait is free. Without a limit, a player who stays there could harvest any number of times at
// once.
TEST_F(StrangerTest, CannotHarvestWithoutLimitInTheFirstLevels) {
    const FarmContent content({.Level = 2, .Consums = {{"wheat", 9}, {"xp", 0}}, .Builds = {{52, -16, "field"}}});
    GameServer server({.Content = content.Path, .Key = "key", .Speed = 0});
    Playmate ann(server, "1234567890");
    ann.LogIn(kAnn, "key");
    ann.now = server.Now();
    const std::int64_t slot = server.PlayerOf(kAnn)->Slots[0]->Id;
    int harvests = 0;
    while (harvests < 1000 && Code(ann.Send(Requests::SlotsProduce{slot, "wheat"}, Requests::SlotsAccelerate{slot, 60, false},
                                            Requests::SlotsCollect{slot})) == -1)
        ++harvests;
    EXPECT_GT(harvests, 10) << "beginners need some free skips";
    EXPECT_LT(harvests, 300);
}

TEST_F(StrangerTest, CannotCreateAnyNumberOfFarms) {
    const auto status = [&](const std::string& address, int i) {
        return From(address, std::to_string(2'000'000'000 + i)).LogIn("gen_guest_" + std::to_string(i), "key").status;
    };
    int made = 0;
    for (int i = 0; i < 100; ++i) made += status("10.0.0.1", i) == 200;
    EXPECT_GE(made, 60) << "a whole school may begin at once";
    EXPECT_LT(made, 80);
    EXPECT_EQ(status("10.0.0.1", 99), 429);
    EXPECT_FALSE(server.PlayerOf("gen_guest_99"));
    EXPECT_EQ(status("10.0.0.1", 0), 200) << "players who already have a farm can log in";
    EXPECT_EQ(status("10.0.0.2", 99), 200) << "other addresses can, too";
}

// A stranger asks all the time, by connections that stay open and by many others that are closed at once. Ann and Ben ask once
// a second.
TEST(GuestLimit, AllowsTheOneWhoHasWaitedLongest) {
    constexpr int kHeld = 100;
    Server::GuestLimit limit;
    std::int64_t now = 1'000'000, served[2] = {};
    int strangers = 0;
    const auto allows = [&](const std::string& who) { return limit.Allows("10.0.0.1", who, now); };
    std::vector<std::string> lines(kHeld);
    for (int second = 0; second < 400; ++second, ++now) {
        for (std::string& line : lines)
            if (line.empty() || allows(line)) line = "stranger " + std::to_string(++strangers);
        for (int i = 0; i < 200; ++i) allows("stranger " + std::to_string(++strangers));
        for (int i = 0; i < 2; ++i)
            if (second >= 50 + 100 * i && !served[i] && allows(i ? "Ben" : "Ann")) served[i] = second;
    }
    EXPECT_GT(served[0], 0);
    EXPECT_LT(served[0], 50 + kHeld + 20) << "at most one per open connection comes before her";
    EXPECT_GT(served[1], served[0]);
    EXPECT_LT(served[1], 150 + kHeld + 20);
}

TEST(GuestLimit, AllowsTheLastOneASecondTime) {
    Server::GuestLimit limit;
    int guests = 0;
    while (limit.Allows("10.0.0.1", std::to_string(guests), 1)) ++guests;
    EXPECT_TRUE(limit.Allows("10.0.0.1", std::to_string(guests - 1), 1));
    EXPECT_FALSE(limit.Allows("10.0.0.1", std::to_string(guests - 1), 1))
        << "otherwise a player could delete a farm again and again to get a new one";
    EXPECT_FALSE(limit.Allows("10.0.0.1", std::to_string(guests), 1));
}

TEST(Server, DeletesFarmsThatWereLeftInTheirFirstMinutesAWeekAgo) {
    struct Case {
        const char* who;
        int daysAgo, minutes;
        bool stays, pays = false;
    };
    constexpr Case kCases[] = {{"gen_visitor_a", 8, 5, false},
                               {"gen_visitor_b", 3, 5, true},
                               {"gen_visitor_c", 300, 30, true},
                               {"gen_visitor_d", 300, 5, true, true},
                               {"gen_visitor_e", 8, -5, true}};  // the machine's clock was ahead at the first visit
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    {
        GameServer server(options);
        for (const Case& one : kCases) {
            Playmate visitor(server, "123456789" + std::string(1, one.who[12]));
            visitor.request.From = "10.0.0.1";
            visitor.LogIn(one.who, "key");
            if (!one.pays) continue;
            const AppStore::Purchase paid = visitor.Pay("ruby_1");
            const Requests::PlayerPurchaseIAP brought{.Receipt = {paid.PackageName, paid.ProductId, paid.PurchaseToken}};
            EXPECT_EQ(visitor.Send(brought).error.Code, -1);
        }
    }
    {
        Server::Sqlite tables(data.Path + "/farms.db");
        for (const Case& one : kCases) {
            const std::int64_t came = std::time(nullptr) - one.daysAgo * 86400;
            tables.Do("UPDATE player SET since = CASE since WHEN 0 THEN 0 ELSE $2 END, seen = $3 WHERE login = $1",
                      {one.who, came, came + one.minutes * 60});
        }
        tables.Do("DELETE FROM counter WHERE name = 'who left at once'", {});
    }
    GameServer server(options);
    server.Tidy();
    for (const Case& one : kCases) EXPECT_EQ(bool(server.PlayerOf(one.who)), one.stays) << one.who;
}

TEST(Server, AnOldSessionCannotDeleteAFarmAfterARestart) {
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    const auto comeIn = [](GameServer& server) {
        Playmate mate(server, "1234567890");
        mate.request.From = "10.0.0.1";
        return mate;
    };
    {
        GameServer server(options);
        comeIn(server).LogIn(kAnn, "key");
    }
    GameServer server(options);  // this server hasn't seen her log in
    EXPECT_EQ(comeIn(server).Send(Requests::PlayerPing{}).error.Code, -1);
    EXPECT_EQ(comeIn(server).Send(Requests::PlayerNullMe{}).error.Code, ErrorConsts::UNKNOWN_SESSION);
    EXPECT_TRUE(server.PlayerOf(kAnn));
}

// One player's farm can't be read, and there is no copy of it.
TEST(Server, AnUnreadableFarmAffectsNoOtherPlayer) {
    const TempFolder data;
    {
        const GameServer server({.Content = ContentFolder(), .Data = data.Path, .Key = "key"});
    }
    std::filesystem::remove_all(data.Path + "/copies");
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    {
        GameServer server(options);
        Playmate ann(server, "1234567890"), bob(server, "1234567891");
        ann.LogIn(kAnn, "key"), bob.LogIn(kBob, "key");
    }
    std::filesystem::remove_all(data.Path + "/copies");
    Server::Sqlite(data.Path + "/farms.db").Do("UPDATE player SET data = '{' WHERE login = $1", {kBob});
    GameServer server(options);
    Playmate ann(server, "1234567890"), bob(server, "1234567891");
    const GameServer::Request both[] = {bob.Ready(Requests::SessionSave{}), ann.Ready(Requests::PlayerChangeName{"Ann"})};
    const auto replies = server.Answer(both);
    EXPECT_NE(replies[0].Text.find("error"), std::string::npos);
    EXPECT_EQ(replies[1].Text.find("error"), std::string::npos) << replies[1].Text;
    EXPECT_EQ(server.PlayerOf(kAnn)->Name, "Ann");
}

// Runs in a process of its own, whose files can't grow any more.
TEST(Server, ARequestThatAFullDiskDidNotSaveIsUndone) {
    const FarmContent content({.Level = 5, .Consums = {{"ruby", 1000}}, .Custom = {{"siloCapacity", 1000}}});
    const TempFolder data;
    const pid_t process = fork();
    if (process == 0) {
        signal(SIGXFSZ, SIG_IGN);
        GameServer server({.Content = content.Path, .Data = data.Path, .Key = "key"});
        Playmate ann(server, "1234567890");
        ann.LogIn(kAnn, "key");
        rlimit files{};
        getrlimit(RLIMIT_FSIZE, &files);
        const rlimit full{4096, files.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        const Requests::ConsumsBuy wheat{{{"wheat", 1}}};
        const GameServer::Request health{.Path = "/api/health"};
        const bool refused = ann.Send(wheat).status == 500 && ann.PostText(std::string(ann.lastText)).status == 500 &&
                             server.Answer({&health, 1})[0].Status == 503;
        setrlimit(RLIMIT_FSIZE, &files);
        const bool done =
            ann.PostText(std::string(ann.lastText)).status == 200 && ann.PostText(std::string(ann.lastText)).status == 200;
        _exit(!refused ? 1 : !done ? 2 : server.PlayerOf(kAnn)->Consums["wheat"] != 1 ? 3 : 0);
    }
    int status = 0;
    waitpid(process, &status, 0);
    EXPECT_EQ(WEXITSTATUS(status), 0);
}

}  // namespace
