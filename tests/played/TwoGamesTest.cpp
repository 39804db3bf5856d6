#include <cstdlib>
#include <filesystem>
#include <optional>
#include <thread>

#include "SlowLine.h"
#include "engine/Files.h"
#include "engine/Options.h"
#include "game/core/Global.h"
#include "game/farm/StartGame.h"
#include "played/CuriousChild.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/PlayerIds.h"
#include "server/Cluster.h"
#include "server/Playmate.h"
#include "web/WebServer.h"

namespace {

std::string Told(const char* name) {
    const char* told = std::getenv(name);
    return told ? told : "";
}

const int kSpeed = Setting("SPEED", 10);

// One of the two games, which runs in a process of its own.
struct OneOfTwoGames : CuriousChild {
    OneOfTwoGames() {
        StepClock(false);  // the real clock, because the server's clock runs on
        SetClockSpeed(kSpeed);
        _sink = AddLogSink([](LogLevel level, std::string_view line) {
            if (level != LogLevel::Error || line.find("WWW Error") != line.npos || line.find(" 504") != line.npos) return;
            ADD_FAILURE() << line;
        });
    }
    ~OneOfTwoGames() override {
        RemoveLogSink(_sink);
        SetClockSpeed(1);
    }

 private:
    int _sink = 0;
};

struct TwoGames : testing::Test {
    struct Game {
        std::string folder, guest = "gen_0123456789abcdef";
        int status = -1;
        std::thread run;
    };

    struct Place {
        std::optional<GameServer> server;
        std::optional<WebServer> web;
        int port = 0;
    };

    void Open(Place& place) {
        place.server.emplace(ServerOptions{.Content = ContentFolder(),
                                           .Start = ContentFolder() + "/starts/late.json",
                                           .Data = folder + "/server",
                                           .Database = database,
                                           .Key = "test",
                                           .Speed = double(kSpeed),
                                           .Seed = std::uint64_t(seed)});
        place.web.emplace(*place.server, WebOptions{.Port = place.port});
        place.port = place.web->Port();
        // A server's clock stands still while it is closed, but the games have gone on.
        now = std::max(now, place.server->Now());
        place.server->SkipTime(now - place.server->Now());
    }
    void OpenAll() {
        if (isShared) database = Cluster::One().NewDatabase();
        Open(places[0]);
        if (isShared) Open(places[1]);
    }
    // Closes the first server for a minute of the game. The players must not notice it.
    void CloseOne() {
        now = places[0].server->Now() + 60;
        places[0].web.reset();
        places[0].server.reset();
        std::this_thread::sleep_for(std::chrono::seconds(60 / kSpeed));
        Open(places[0]);
    }
    void MakeFriends() {
        GameServer& server = *places[0].server;
        std::vector<Playmate> mates;
        for (Game& game : games) {
            const std::string number = std::to_string(&game - games);
            game.folder = folder + "/game" + number;
            game.guest += number;
            std::filesystem::create_directories(game.folder);
            Files::Write(game.folder + "/guest.txt", game.guest);
            Files::Write(game.folder + "/ProjectData.json", R"({"SKey": "test"})");
            Files::Write(game.folder + "/store.json", R"({"pays": true})");
            mates.emplace_back(server, "123456789" + number).LogIn(game.guest, "test");
        }
        for (const int i : {0, 1})
            mates[i].Send(Requests::FriendsAddRequest{.Seq = server.PlayerOf(games[1 - i].guest)->ShortUid});
        ASSERT_EQ(server.PlayerOf(games[0].guest)->Friends->List.size(), 1);
    }
    void Start(Game& game, std::int64_t until) {
        std::string command = "GTEST_TOTAL_SHARDS=1 GTEST_SHARD_INDEX=0 GAME_FOLDER=" + game.folder +
                              " PORT=" + std::to_string(places[0].port) + " OTHER_PORT=" + std::to_string(places[1].port) +
                              " LOSES=" + std::to_string(&game == games ? loses : 0) + " UNTIL=" + std::to_string(until) +
                              " SEED=" + std::to_string(2 * seed + (&game - games)) + " ";
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").string() +
                                    " --gtest_filter=OneOfTwoGames.* >>" + game.folder + "/log.txt 2>&1";
        if (trouble && &game == games)
            command += "timeout -s KILL " + std::to_string(seconds / 3) + " " + program + "; " + command;
        game.run = std::thread([&game, command = command + program] { game.status = std::system(command.c_str()); });
    }

    const int seed = Setting("SEED", 1), seconds = Setting("MINUTES", 1) * 60 / kSpeed;
    const int loses = Setting("LOSES", 10);
    const bool trouble = Setting("TROUBLE", 0), isShared = Setting("SHARED", 0);
    const TempFolder temporary;
    const std::string folder = Told("FOLDER").empty() ? temporary.Path : Told("FOLDER");
    std::string database;
    std::int64_t now = 0;
    Place places[2];  // the second one is used only with SHARED=1
    Game games[2];
};

}  // namespace

TEST_F(OneOfTwoGames, IsStartedByTheTestBelow) {
    const std::string folder = Told("GAME_FOLDER");
    if (folder.empty()) GTEST_SKIP();
    Files::SetDataFolder(folder);
    SlowLine line(Setting("PORT", 0), Setting("OTHER_PORT", 0));
    line.LosesOneOf = Setting("LOSES", 0);
    StartGame();
    Until("farm", 600);
    Loves = {"ButtonFriends", "ButtonVisitFriend", "ButtonFriendMarket", "market",
             "Friends1",      "Friends2",          "ButtonSell",         "Offer1",
             "Offer2",        "greenhouse",        "ButtonFeed",         "ButtonPlant"};
    for (const auto& [seq, look] : Player().Friends->List) Loves.push_back(ProjectUtils::GetShortStringID(seq));
    while (GameClock::NowAtHome() < std::atoll(Told("UNTIL").c_str())) Touch();
    Wait(20);  // until the other game has stopped, too
    Rest();
    Wait(20);  // until the other player's news has arrived
    UntilAnswered();
    Files::Write(folder + "/login.txt", Global::Instance()->UserID());
    Files::Write(folder + "/farm.json", ToJson(Player()));
}

// Two friends play on one server, each like a child who touches everything, on a farm with everything on it. At the end both
// games must have the same farms as the server, though the first game loses each tenth answer (LOSES).
// MINUTES=60 SPEED=4 SEED=7 lets them play an hour of the game, four times as fast. With TROUBLE=1 one game is killed in
// between, and the server is closed for a while. With SHARED=1 there are two servers with one database, and requests go to them
// in turn. FOLDER=/tmp/games keeps all files and logs.
TEST_F(TwoGames, AtOneServerAgreeWithIt) {
    OpenAll();
    MakeFriends();
    for (Game& game : games) Start(game, places[0].server->Now() + seconds * kSpeed);
    if (trouble) {
        std::this_thread::sleep_for(std::chrono::seconds(seconds / 2));
        CloseOne();
    }
    for (Game& game : games) game.run.join();
    for (const Game& game : games) {
        SCOPED_TRACE(game.folder);
        EXPECT_EQ(game.status, 0) << Files::Read(game.folder + "/log.txt").value_or("");
        Net::AuthResponse::Player farm;
        ASSERT_TRUE(FromJson(Files::Read(game.folder + "/farm.json").value_or(""), farm));
        ExpectSameFarm(farm, *places[0].server->PlayerOf(*Files::Read(game.folder + "/login.txt")));
    }
}
