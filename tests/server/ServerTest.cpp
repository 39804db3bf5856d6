#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "FarmContent.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "records/AppStore.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Production.h"
#include "records/requests/Social.h"
#include "server/GameServer.h"
#include "server/Playmate.h"
#include "server/Schema.h"
#include "server/Sqlite.h"
#include "server/World.h"
#include "server/handlers/Handlers.h"

namespace {

const std::string kAnn = "gen_0123456789abcdef0123456789abcdef", kBob = "gen_fedcba9876543210fedcba9876543210";

Net::AuthResponse::AuthResponse Read(const Playmate::Answer& answer) {
    Net::AuthResponse::AuthResponse login;
    EXPECT_TRUE(FromJson(answer.reply.Response.Text, login));
    return login;
}

TEST(Server, LogsGuestsIn) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server, "1234567890");
    const auto login = Read(ann.LogIn(kAnn, server.Key()));
    ASSERT_TRUE(login.Player);
    EXPECT_EQ(login.Player->Service.LastVisit, login.Player->Service.InstallTime);
    EXPECT_NEAR(double(login.Time), double(server.Now()), 2);
    EXPECT_FALSE(login.Player->Builds.empty());
    EXPECT_EQ(login.Player->Service.IndexId,
              std::int64_t(login.Player->Builds.size() + login.Player->Slots.size() + login.Player->Orders.size()));
    EXPECT_EQ(ToJson(login).find(kAnn), std::string::npos) << "the login id leaks";
    EXPECT_EQ(ann.Send(Requests::PlayerPing{}).error.Code, -1);

    Playmate thief(server, "1234567891");
    EXPECT_EQ(thief.Send(Requests::PlayerPing{}).error.Code, ErrorConsts::UNKNOWN_SESSION);
    EXPECT_EQ(thief.LogIn(kAnn, "wrong key").error.Code, ErrorConsts::OTHER_KEY);
    Requests::SessionAuth store;
    store.Uid = "somebody";
    EXPECT_EQ(thief.Send(store).error.Code, ErrorConsts::REFUSED) << "a store id without a sign-in";

    Playmate secondPhone(server, "1234567892");
    secondPhone.request.Country = "DE";
    const auto second = Read(secondPhone.LogIn(kAnn, server.Key()));
    EXPECT_EQ(second.Player->ShortUid, login.Player->ShortUid);
    EXPECT_EQ(second.Player->Country, "DE") << "the country decides which adverts are shown";
    EXPECT_NE(second.Player->Service.LastVisit, login.Player->Service.InstallTime) << "the farm would count as new again";
    EXPECT_EQ(ann.Send(Requests::PlayerPing{}).error.Code, ErrorConsts::OTHER_DEVICE) << "only the last login counts";
    EXPECT_EQ(LoggedFaults(), 0);
}

TEST(Server, StopsAPackAtTheFirstRefusal) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server, "1234567890");
    ann.LogIn(kAnn, server.Key());
    Requests::PlayerChangeName good, bad, late;
    good.Name = "Ann";
    late.Name = "Too late";
    const auto answer = ann.Send(good, bad, late, Requests::SessionSave{});
    EXPECT_EQ(answer.status, 200);
    EXPECT_EQ(answer.error.Code, ErrorConsts::REFUSED);
    EXPECT_EQ(answer.error.CommandId, 2);
    EXPECT_EQ(answer.error.UnDone, (std::vector<std::int64_t>{3, 4}));
    EXPECT_EQ(server.PlayerOf(kAnn)->Name, "Ann");

    for (const char* text : {"", "{", "[]", "{\"pack\":[1,{}],\"_sid\":\"1234567890\"}", "{\"pack\":{}}"}) {
        const auto odd = ann.PostText(text);
        EXPECT_EQ(odd.status, 200) << text;
        EXPECT_FALSE(odd.reply.Error.Text.empty()) << text;
    }
}

TEST(Server, ARefusalIsNotMistakenForAReplyThatIsANumber) {
    const auto answer = [](bool may) -> Server::RefusalOr<std::int64_t> {
        if (!may) return ErrorConsts::NOT_ENOUGH;
        return 5;
    };
    EXPECT_EQ(answer(false).Code, ErrorConsts::NOT_ENOUGH);
    EXPECT_EQ(answer(true).Code, 0);
    EXPECT_EQ(answer(true).Reply, 5);
}

TEST(Server, KeepsEverythingItAnswered) {
    const TempFolder temporary;
    const std::string& folder = temporary.Path;
    std::string key;
    {
        GameServer server({.Content = ContentFolder(), .Data = folder});
        key = server.Key();
        Playmate ann(server, "1234567890");
        ann.LogIn(kAnn, key);
        Requests::PlayerChangeName name;
        name.Name = "Ann";
        ann.Send(name);
        server.SkipTime(1000);
        ann.Send(Requests::SessionSave{});
        server.AnnounceRestart(60);
    }
    GameServer server({.Content = ContentFolder(), .Data = folder});
    EXPECT_EQ(server.Key(), key);
    EXPECT_EQ(server.PlayerOf(kAnn)->Name, "Ann");
    EXPECT_GE(server.Now(), server.PlayerOf(kAnn)->Service.LastExit) << "the server's clock must not go back";
    Playmate ann(server, "1234567890");
    const auto answer = ann.Send(Requests::PlayerPing{});
    EXPECT_EQ(answer.error.Code, -1) << "the session outlives the server";
    EXPECT_FALSE(answer.reply.Event) << "the announced restart has already happened";
}

TEST(Server, LetsFarmsGrowWhileItIsOffAlsoWhenItsClockIsAhead) {
    struct Case {
        const char *why, *kept;
        std::int64_t now, time;
    };
    constexpr Case kCases[] = {
        {"the server's clock is ahead of the machine's", "9000 1000", 1300, 9300},
        {"the machine's clock was ahead, too, and has been set back", "9000 9000", 1300, 9000},
        {"the machine's clock was unset when the server ended", "1000000 5", 1000300, 1000000},
        {"it was unset, and the server's clock is ahead: a day at most", "9000000 5", 1000300, 9086400},
        {"an older server", "9000", 1300, 9000},
        {"a new one", "", 1300, 0},
    };
    Server::Sqlite sql("");
    Server::MakeTables(sql);
    for (const Case& one : kCases) {
        Server::WriteEntry(sql, "setting", "clock", one.kept);
        EXPECT_EQ(Server::World::SavedTime(sql, one.now), one.time) << one.why;
    }
}

TEST(Server, ASessionEndsWhenTheTablesChange) {
    FarmContent content(NewPlayer{});
    const TempFolder data;
    const auto answer = [&] {
        GameServer server({.Content = content.Path, .Data = data.Path});
        Playmate ann(server, "1234567890");
        ann.request.From = "10.0.0.1";
        const std::int32_t code = ann.Send(Requests::PlayerPing{}).error.Code;
        ann.LogIn(kAnn, server.Key());
        return code;
    };
    answer();
    EXPECT_EQ(answer(), -1) << "the session outlives the server";
    content.SetAfter("buildDatas", "\"amount\": ", "1234");
    EXPECT_EQ(answer(), ErrorConsts::UNKNOWN_SESSION) << "the game would show the old prices";
}

// A wrong date would be permanent, because the server's clock never goes back.
TEST(Server, RefusesAnInvalidDate) {
    for (const char* date : {"2100-02-30", "2100-13-01", "2100-03-01 23:50", "2100-03-01T23", "2100-03-01T24:00", "tomorrow"})
        EXPECT_THROW(GameServer({.Content = ContentFolder(), .Date = date}), std::runtime_error) << date;
    EXPECT_EQ(GameServer({.Content = ContentFolder(), .Speed = 0, .Date = "2100-03-01T23:50"}).Now(), 4'107'628'200);
}

TEST(Server, LeavesTheFarmsOfANewerOneAlone) {
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path};
    GameServer{options};
    Server::Sqlite(data.Path + "/farms.db").Do("UPDATE entry SET value = value + 1 WHERE key = 'tables'", {});
    EXPECT_THROW(GameServer{options}, std::runtime_error);
}

// Two players buy wheat, alone and in the same pack of requests, from a server that is killed again and again.
// PLOWMERE_KILLS=1000 kills it a thousand times, which takes about ten minutes.
TEST(Server, LosesAndDoublesNothingWhenItIsKilled) {
    const FarmContent content({.Level = 5, .Consums = {{"ruby", 1000000}}, .Custom = {{"siloCapacity", 1000000}}});
    const TempFolder data;
    const auto wheatOf = [](const GameServer& server, const std::string& who) {
        const auto player = server.PlayerOf(who);
        return player ? player->Consums["wheat"] : 0;
    };
    std::int64_t answered[2] = {};
    const char* told = std::getenv("PLOWMERE_KILLS");
    for (int round = 0, last = told ? std::atoi(told) : 8; round < last; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t process = fork();
        if (process == 0) {
            GameServer server({.Content = content.Path, .Data = data.Path, .Key = "key"});
            const std::string session = "123456789" + std::to_string(round);
            Playmate ann(server, "ann" + session), bob(server, "bob" + session);
            ann.LogIn(kAnn, "key"), bob.LogIn(kBob, "key");
            for (;;) {
                const Requests::ConsumsBuy wheat{{{"wheat", 1}}};
                const GameServer::Request both[] = {ann.Ready(wheat), bob.Ready(wheat)};
                const auto replies = server.Answer(both);
                const char done[] = {char(replies[0].Status == 200), char(replies[1].Status == 200)};
                if (write(ends[1], done, 2) != 2) _exit(1);
            }
        }
        close(ends[1]);
        const auto hear = [&](int most) {
            for (char done[2]; most-- > 0 && read(ends[0], done, 2) == 2;) answered[0] += done[0], answered[1] += done[1];
        };
        hear(round % 50);
        std::this_thread::sleep_for(std::chrono::microseconds(round % 37 * 300));
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        hear(1'000'000);
        close(ends[0]);
        // The last packs may have been saved without being answered, but then both of them.
        const GameServer server({.Content = content.Path, .Data = data.Path, .Key = "key"});
        const std::int64_t kept[] = {wheatOf(server, kAnn), wheatOf(server, kBob)};
        ASSERT_TRUE(kept[0] == answered[0] || kept[0] == answered[0] + 1) << kept[0] << " " << answered[0];
        ASSERT_EQ(kept[0] - answered[0], kept[1] - answered[1]);
        std::copy(kept, kept + 2, answered);
    }
    EXPECT_GT(answered[0], 20);
}

// Older versions saved each farm as a single text in the table of entries.
TEST(Server, ConvertsFarmsOfOlderVersions) {
    const TempFolder before, data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    {
        GameServer server({.Content = ContentFolder(), .Data = before.Path, .Key = "key"});
        Playmate ann(server, "1234567890");
        ann.LogIn(kAnn, "key");
        ann.Send(Requests::PlayerChangeName{"Ann"});
        const auto farm = server.PlayerOf(kAnn);
        Server::Sqlite tables(data.Path + "/farms.db");
        tables.Do("CREATE TABLE entry (kind TEXT, key TEXT, value TEXT, PRIMARY KEY (kind, key))", {});
        tables.Do("INSERT INTO entry VALUES ('player', $1, $2), ('player', '9000', 'spoiled')",
                  {farm->ShortUid, std::string(R"({"loginId": ")") + kAnn + R"(", "player": )" + ToJson(*farm) + "}"});
    }
    GameServer server(options);
    const auto login = Read(Playmate(server, "1234567890").LogIn(kAnn, "key"));
    ASSERT_TRUE(login.Player);
    EXPECT_EQ(login.Player->Name, "Ann");
    EXPECT_FALSE(login.Player->Builds.empty());
    EXPECT_NE(Read(Playmate(server, "1234567891").LogIn(kBob, "key")).Player->ShortUid, login.Player->ShortUid);
}

TEST(Server, AFaultUndoesTheWholePack) {
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    {
        GameServer server(options);
        Playmate(server, "1234567890").LogIn(kAnn, "key");
    }
    Server::Sqlite(data.Path + "/farms.db")
        .Do("INSERT INTO message (id, seq, until, type, remaining, data) "
            "SELECT 999999, seq, 1000000000000, '', 0, 'spoiled' FROM player WHERE login = $1",
            {kAnn});
    GameServer server(options);
    Playmate ann(server, "1234567890");
    ann.LogIn(kAnn, "key");
    const auto answer = ann.Send(Requests::PlayerChangeName{"Bea"}, Requests::MessagesGetMessages{});
    EXPECT_EQ(answer.error.CommandId, 2);
    EXPECT_EQ(answer.error.UnDone, std::vector<std::int64_t>{1});
    EXPECT_NE(server.PlayerOf(kAnn)->Name, "Bea");
}

TEST(Server, AnUnreadableFarmIsRestoredFromACopy) {
    for (const char* damage : {R"([{"id":")", R"([{"id":5},{"id":5}])"}) {
        SCOPED_TRACE(damage);
        const TempFolder data;
        const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
        std::int64_t before = 0;
        for (int visit = 1; visit <= 2; ++visit) {
            GameServer server(options);  // it makes a copy when it ends
            Playmate ann(server, "1234567890"), bob(server, "1234567891");
            before = Read(ann.LogIn(kAnn, "key")).Player->ShortUid;
            bob.LogIn(kBob, "key");
            bob.Send(Requests::PlayerChangeName{"Bob " + std::to_string(visit)});
        }
        Server::Sqlite(data.Path + "/farms.db")
            .Do("UPDATE piece SET data = $2 WHERE list = 'builds' AND seq = $1", {before, damage});
        const std::string copies = data.Path + "/copies";
        for (const auto& copy : std::filesystem::directory_iterator(copies))
            std::filesystem::rename(copy, copies + "/20200101-000000.db");
        std::ofstream(copies + "/20200102-000000.db") << "a damaged copy";
        GameServer server(options);
        Playmate ann(server, "1234567890"), bob(server, "1234567891");
        const auto login = Read(ann.LogIn(kAnn, "key"));
        ASSERT_TRUE(login.Player);
        EXPECT_EQ(login.Player->ShortUid, before);
        EXPECT_FALSE(login.Player->Builds.empty());
        EXPECT_EQ(Read(bob.LogIn(kBob, "key")).Player->Name, "Bob 2") << "other farms are not reset to the copy";
    }
}

TEST(Server, AnUnreadableFarmIsKeptForRepair) {
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    const auto tables = [&] { return std::make_unique<Server::Sqlite>(data.Path + "/farms.db"); };
    std::int64_t lost = 0;
    {
        GameServer server(options);
        lost = Read(Playmate(server, "1234567890").LogIn(kAnn, "key")).Player->ShortUid;
    }
    tables()->Do("UPDATE piece SET data = '}'", {});
    std::filesystem::remove_all(data.Path + "/copies");
    {
        GameServer server(options);
        Playmate ann(server, "1234567890"), bob(server, "1234567891");
        EXPECT_NE(Read(ann.LogIn(kAnn, "key")).Player->ShortUid, lost);
        bob.LogIn(kBob, "key");
        for (int i = 0; i < 3; ++i) bob.Send(Requests::FriendsGetFriendProfile{.Seq = lost});
    }
    EXPECT_EQ(tables()->Query("SELECT login FROM player WHERE seq = $1", {lost}).at(0).Text(0), "broken " + kAnn);
}

TEST(Server, PlayersWhoAreConnectedLoseNothingWhenTheFileIsRebuilt) {
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    const std::string farms = data.Path + "/farms.db";
    for (const char* name : {"Ann at the last copy", "Ann now"}) {
        GameServer server(options);
        Playmate ann(server, "1234567890"), bob(server, "1234567891");
        ann.LogIn(kAnn, "key");
        EXPECT_EQ(ann.Send(Requests::PlayerChangeName{name}).error.Code, -1);
        if (name != std::string("Ann now")) continue;
        bob.LogIn(kBob, "key");
        const auto size = std::filesystem::file_size(farms);
        std::filesystem::resize_file(farms, 4096);
        std::filesystem::resize_file(farms, size);
        std::filesystem::resize_file(farms + "-wal", 0);
        bob.Send(Requests::FriendsGetFriendProfile{.Seq = 1019});  // a farm that has to be read from the file
    }
    EXPECT_EQ(GameServer(options).PlayerOf(kAnn)->Name, "Ann now");
}

TEST(Server, OneFarmThatCannotBeSavedAgainDoesNotStopTheOthers) {
    using namespace Server;
    const Content content{ContentFolder()};
    Sqlite sql("");
    MakeTables(sql);
    Clock clock{1, 0};
    StandInStore store{content, sql, clock};
    World world{content, sql, store, clock, 1};
    const std::int64_t ann = world.Create(kAnn, {}).Player.ShortUid, bob = world.Create(kBob, {}).Player.ShortUid;
    world.Save();
    world.Saved();
    sql.Do("DELETE FROM player WHERE seq = $1", {ann});
    sql.Do("UPDATE player SET login = $1, data = '}'", {kAnn});  // Ann's login is taken, and Bob's farm is damaged
    world.RewriteAll();
    EXPECT_FALSE(world.Find(ann));
    EXPECT_TRUE(world.Find(bob));
}

// A bit has flipped in the index of login ids while the server runs: it no longer finds the player's farm, and creates a new one.
// The next copy shows the damage.
TEST(Server, AFarmThatTheLoginIndexHasLostComesBack) {
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    const std::string farms = data.Path + "/farms.db";
    std::int64_t before = 0;
    {
        GameServer server(options);
        before = Read(Playmate(server, "1234567890").LogIn(kAnn, "key")).Player->ShortUid;
    }
    std::filesystem::remove_all(data.Path + "/copies");  // so that a new copy is due
    GameServer server(options);
    constexpr std::size_t kPage = 4096;
    constexpr char kIndex = 10;  // SQLite's code for a page of an index, in the page's first byte
    std::ostringstream read;
    read << std::ifstream(farms, std::ios::binary).rdbuf();
    const std::string bytes = read.str();
    for (std::size_t at = 0; (at = bytes.find(kAnn, at)) != bytes.npos; ++at)
        if (bytes[at / kPage * kPage] == kIndex)
            std::fstream(farms, std::ios::in | std::ios::out | std::ios::binary).seekp(std::streamoff(at) + 5) << 'x';

    Playmate ann(server, "1234567891");
    const std::int64_t second = Read(ann.LogIn(kAnn, "key")).Player->ShortUid;
    ASSERT_NE(second, before) << "the server still finds the farm, so this tests nothing";
    std::int32_t code = -1;
    for (int i = 0; i < 1000 && code == -1; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        code = ann.Send(Requests::PlayerPing{}).error.Code;
    }
    EXPECT_EQ(code, ErrorConsts::UNKNOWN_SESSION) << "the game has to log in again";
    EXPECT_EQ(Read(ann.LogIn(kAnn, "key")).Player->ShortUid, before);
    for (const auto& file : std::filesystem::directory_iterator(data.Path))
        if (file.path().filename().string().starts_with("farms.db.broken-"))
            EXPECT_EQ(Server::Sqlite(file.path()).Query("SELECT 1 FROM player WHERE seq = $1", {second}).size(), 1)
                << "the second farm is kept in the old file";
}

TEST(Server, AnInvalidLetterDoesNotPreventTheLogin) {
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    std::int64_t seq = 0;
    {
        GameServer server(options);
        seq = Read(Playmate(server, "1234567890").LogIn(kAnn, "key")).Player->ShortUid;
    }
    for (const std::string_view text : {
             R"({"giftMailRewards": [{"seq": -1, "gift": {"type": "coins", "amount": 500}]})",
             R"({"giftMailRewards": [{"seq": -1, "gift": {"type": "coinz", "amount": 500}}]})",
             R"({"giftMailRewards": [{"seq": -1, "gift": {"type": "coins", "amount": 500}}]})",
         })
        Server::Sqlite(data.Path + "/farms.db")
            .Do("INSERT INTO letter (seq, until, data) VALUES ($1, 4000000000, $2)", {seq, text});
    GameServer server(options);
    const auto login = Read(Playmate(server, "1234567890").LogIn(kAnn, "key"));
    ASSERT_TRUE(login.Player);
    ASSERT_EQ(login.Player->GiftMails.size(), 1) << "only the last letter is valid";
    EXPECT_EQ(login.Player->GiftMails[0]->GiftMailRewards.at(0).Gift->Type, "coins");
}

TEST(Server, AnswersARepeatedPackOnce) {
    GameServer server({.Content = ContentFolder(), .Start = ContentFolder() + "/starts/late.json", .Seed = 1});
    Playmate ann(server, "1234567890");
    ann.LogIn(kAnn, server.Key());
    server.SkipTime(86400);
    ann.now = server.Now();
    ann.Send(Requests::PlayerUpdateCountersAndTimers{});
    const std::string first = ann.lastReply, text = ann.lastText;
    Playmate bob(server, "1234567891");
    bob.LogIn(kBob, server.Key());
    bob.Send(Requests::FriendsAddRequest{.Seq = server.PlayerOf(kAnn)->ShortUid});
    ann.PostText(text);
    EXPECT_EQ(ann.lastReply, first);
    EXPECT_TRUE(ann.Send(Requests::PlayerPing{}).reply.Event) << "the news since then is still sent";
    EXPECT_EQ(server.PlayerOf(kAnn)->Service.VisitDay, 2);

    server.SkipTime(86400);
    ann.now = server.Now();
    const GameServer::Request pack = ann.Ready(Requests::PlayerUpdateCountersAndTimers{}), both[] = {pack, pack};
    const auto replies = server.Answer(both);
    EXPECT_EQ(replies[0].Text, replies[1].Text) << "both copies have arrived together";
    EXPECT_EQ(replies[0].Text.find("error"), std::string::npos);

    ann.LogIn(kAnn, server.Key());
    const std::string login = ann.lastText;
    ann.Send(Requests::SessionSave{});
    server.SkipTime(86400);
    EXPECT_EQ(ann.PostText(login).error.Code, ErrorConsts::REFUSED);
    EXPECT_EQ(ann.PostText(text).error.Code, ErrorConsts::REFUSED) << "a repeated pack that arrives too late";
    EXPECT_EQ(server.PlayerOf(kAnn)->Service.VisitDay, 3);
}

TEST(Server, DoesNotSaveFarmsThatWereOnlyVisited) {
    const TempFolder folder;
    constexpr std::int64_t kNeighbour = 1019;  // a neighbour with a large farm
    {
        StepClock(true);  // replies contain the time, so the clock must stand still
        GameServer server({.Content = ContentFolder(), .Data = folder.Path, .Key = "key"});
        Playmate ann(server, "1234567890");
        ann.LogIn(kAnn, "key");
        ann.Send(Requests::PlayerChangeName{"Ann"}, Requests::FriendsGetFriendProfile{kNeighbour}, Requests::PlayerChangeName{});
        const std::string first = ann.lastReply;
        EXPECT_GT(first.size(), 40'000);
        ann.PostText(ann.lastText);
        EXPECT_EQ(ann.lastReply, first) << "the repeated request gets the same reply";
        StepClock(false);
    }
    Server::Sqlite tables(folder.Path + "/farms.db");
    EXPECT_LT(tables.Query("SELECT length(data) FROM player WHERE login = $1", {kAnn}).at(0).Number(0), 10'000);
}

TEST(Server, GuestsMoveToTheStoreAccount) {
    GameServer server({.Content = ContentFolder()});
    const auto ask = [&](const std::string& what, const std::string& body) {
        const GameServer::Request request{.IsPost = true, .Path = "/store/" + what, .Text = body};
        return server.Answer({&request, 1})[0];
    };
    AppStore::Profile profile;
    ASSERT_TRUE(FromJson(ask("signIn", R"({"device":"phone"})").Text, profile));
    Playmate ann(server, "1234567890"), again(server, "1234567891"), bob(server, "1234567892");
    ann.LogIn(kAnn, server.Key());
    bob.LogIn(kBob, server.Key());
    EXPECT_EQ(ann.Send(Requests::PlayerChangeID{profile.Id}).error.Code, ErrorConsts::REFUSED) << "knowing the id isn't enough";
    for (Playmate* one : {&ann, &bob}) one->request.Token = profile.Token;
    EXPECT_EQ(ann.Send(Requests::PlayerChangeID{"never signed in"}).error.Code, ErrorConsts::REFUSED);
    EXPECT_EQ(ann.Send(Requests::PlayerChangeID{profile.Id}).error.Code, -1);
    EXPECT_EQ(bob.Send(Requests::PlayerChangeID{profile.Id}).error.Code, ErrorConsts::Player::ID_TAKEN);

    // The answer was lost: the player logs in as a guest again and must get the old farm, not a new one.
    const auto farm = server.PlayerOf(profile.Id)->ShortUid;
    Playmate unsure(server, "1234567893");
    unsure.request.Token = profile.Token;
    EXPECT_EQ(Read(unsure.LogIn(kAnn, server.Key())).Player->ShortUid, farm);
    EXPECT_EQ(unsure.Send(Requests::PlayerChangeID{profile.Id}).error.Code, -1);

    Requests::SessionAuth login;
    login.Uid = profile.Id;
    EXPECT_EQ(again.Send(login).error.Code, ErrorConsts::REFUSED);
    again.request.Token = profile.Token;
    EXPECT_EQ(Read(again.Send(login)).Player->ShortUid, server.PlayerOf(profile.Id)->ShortUid);
    EXPECT_FALSE(server.PlayerOf(kAnn));

    std::vector<AppStore::Article> articles;
    ASSERT_TRUE(FromJson(ask("catalogue", "{}").Text, articles));
    ASSERT_FALSE(articles.empty());
    AppStore::Purchase purchase;
    ASSERT_TRUE(FromJson(ask("buy", ToJson(AppStore::Buy{profile.Id, "", articles[0].Id})).Text, purchase));
    const std::string user = ToJson(AppStore::Buy{profile.Id, "", ""});
    EXPECT_EQ(ask("pending", user).Text, "[" + ToJson(purchase) + "]");
    ask("confirm", ToJson(purchase));
    EXPECT_EQ(ask("pending", user).Text, "[]");
    EXPECT_EQ(ask("buy", R"({"productId":"the moon"})").Status, 403);
}

TEST(Server, ForgetsADeletedPlayer) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server, "1234567890"), again(server, "1234567891");
    const auto before = Read(ann.LogIn(kAnn, server.Key()));
    server.AnnounceRestart(60);
    EXPECT_EQ(ann.Send(Requests::PlayerNullMe{}).error.Code, -1);
    EXPECT_FALSE(server.PlayerOf(kAnn));
    EXPECT_EQ(ann.Send(Requests::PlayerPing{}).error.Code, ErrorConsts::UNKNOWN_SESSION);
    EXPECT_NE(Read(again.LogIn(kAnn, server.Key())).Player->ShortUid, before.Player->ShortUid) << "a new farm";
}

TEST(Server, GivesEachPresentWhenItIsDue) {
    GameServer server({.Content = ContentFolder(), .Seed = 7});
    Playmate ann(server, "1234567890");
    ann.LogIn(kAnn, server.Key());
    ann.now = server.Now();
    EXPECT_EQ(ann.Send(Requests::PlayerGetMyGift{}).error.Code, ErrorConsts::REFUSED) << "too early, and below the level";
    EXPECT_EQ(ann.Send(Requests::PlayerGetGoldenTreeReward{}).error.Code, ErrorConsts::Player::NO_GOLDEN_TREE);
    EXPECT_EQ(ann.Send(Requests::PlayerAdvTheaterReward{}).error.Code, ErrorConsts::Adv::INSUFFICIENT_LEVEL_FOR_ADV);
}

TEST(Server, StartsEachDayOnce) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server, "1234567890");
    const auto login = Read(ann.LogIn(kAnn, server.Key()));
    auto answer = ann.Send(Requests::PlayerUpdateCountersAndTimers{});
    EXPECT_EQ(answer.error.Code, ErrorConsts::Player::DAY_NOT_CHANGED);
    EXPECT_NE(answer.error.Data.Text.find("correction"), std::string::npos);
    server.SkipTime(86400);
    EXPECT_EQ(ann.Send(Requests::PlayerUpdateCountersAndTimers{}).error.Code, -1);
    EXPECT_EQ(ann.Send(Requests::PlayerUpdateCountersAndTimers{}).error.Code, ErrorConsts::Player::DAY_NOT_CHANGED);
    EXPECT_EQ(server.PlayerOf(kAnn)->Service.VisitDay, login.Player->Service.VisitDay + 1);
}

TEST(Server, DoesNotWaitForADamagedDateInTheFuture) {
    const TempFolder data;
    const ServerOptions options{.Content = ContentFolder(), .Data = data.Path, .Key = "key"};
    const auto tables = [&] { return std::make_unique<Server::Sqlite>(data.Path + "/farms.db"); };
    {
        GameServer server(options);
        Playmate(server, "1234567890").LogIn(kAnn, "key");
    }
    tables()->Do(R"(UPDATE player SET data = json_patch(data, '{"day": 9000000000, "lastNow": 9000000000}'))", {});
    {
        GameServer server(options);
        Playmate ann(server, "1234567890");
        ann.LogIn(kAnn, "key");
        server.SkipTime(86400);
        EXPECT_EQ(ann.Send(Requests::PlayerUpdateCountersAndTimers{}).error.Code, -1)
            << "the next day must begin in spite of the damaged date";
    }
    EXPECT_LT(tables()->Query("SELECT data ->> 'lastNow' FROM player WHERE login = $1", {kAnn}).at(0).Number(0), 9'000'000'000)
        << "the damaged time must be corrected, or the farm would stand still";
}

TEST(Server, SendsNewsOneByOne) {
    GameServer server({.Content = ContentFolder()});
    Playmate ann(server, "1234567890"), bob(server, "1234567891");
    ann.LogIn(kAnn, server.Key());
    bob.LogIn(kBob, server.Key());
    server.AnnounceRestart(65);
    server.AnnounceRestart(60);
    for (Playmate* one : {&ann, &bob})
        for (const char* data : {"{\"timeUntilRestart\":65}", "{\"timeUntilRestart\":60}"}) {
            const auto answer = one->Send(Requests::PlayerPing{});
            ASSERT_TRUE(answer.reply.Event);
            EXPECT_EQ(answer.reply.Event->Type, "serverRestart");
            EXPECT_EQ(answer.reply.Event->Data.Text, data);
        }
    EXPECT_FALSE(ann.Send(Requests::PlayerPing{}).reply.Event);
}

}  // namespace
