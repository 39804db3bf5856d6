#include <cstdlib>
#include <filesystem>
#include <optional>
#include <thread>

#include "engine/Files.h"
#include "engine/Options.h"
#include "game/core/Global.h"
#include "game/farm/StartGame.h"
#include "played/CuriousChild.h"
#include "records/Social.h"
#include "records/requests/Social.h"
#include "rules/PlayerIds.h"
#include "server/Playmate.h"
#include "web/WebServer.h"

namespace {

std::string Told(const char* name) {
    const char* told = std::getenv(name);
    return told ? told : "";
}

const int kSpeed = Setting("SPEED", 10);

// One of the games, a process of its own.
struct OneOfTwoGames : CuriousChild {
    OneOfTwoGames() {
        StepClock(false);  // the server's clock doesn't wait
        SetClockSpeed(kSpeed);
        _sink = AddLogSink([](LogLevel level, std::string_view line) {
            if (level != LogLevel::Error || (Setting("TROUBLE", 0) && line.find("WWW Error") != line.npos)) return;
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

    void Open() {
        server.emplace(ServerOptions{.Content = ContentFolder(),
                                     .Start = ContentFolder() + "/starts/late.json",
                                     .Data = folder + "/server",
                                     .Key = "test",
                                     .Speed = double(kSpeed),
                                     .Seed = std::uint64_t(seed)});
        web.emplace(*server, WebOptions{.Port = port});
        port = web->Port();
    }
    void MakeFriends() {
        std::vector<Playmate> mates;
        for (Game& game : games) {
            const std::string number = std::to_string(&game - games);
            game.folder = folder + "/game" + number;
            game.guest += number;
            std::filesystem::create_directories(game.folder);
            Files::Write(game.folder + "/guest.txt", game.guest);
            Files::Write(game.folder + "/ProjectData.json", R"({"SKey": "test"})");
            Files::Write(game.folder + "/store.json", R"({"pays": true})");
            mates.emplace_back(*server, "123456789" + number).LogIn(game.guest, "test");
        }
        for (const int i : {0, 1})
            mates[i].Send(Requests::FriendsAddRequest{.Seq = server->PlayerOf(games[1 - i].guest)->ShortUid});
        ASSERT_EQ(server->PlayerOf(games[0].guest)->Friends->List.size(), 1);
    }
    void Start(Game& game, std::int64_t until) {
        std::string command = "GTEST_TOTAL_SHARDS=1 GTEST_SHARD_INDEX=0 GAME_FOLDER=" + game.folder +
                              " SERVER=127.0.0.1:" + std::to_string(port) + " UNTIL=" + std::to_string(until) +
                              " SEED=" + std::to_string(2 * seed + (&game - games)) + " ";
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").string() +
                                    " --gtest_filter=OneOfTwoGames.* >>" + game.folder + "/log.txt 2>&1";
        if (trouble && &game == games)
            command += "timeout -s KILL " + std::to_string(seconds / 3) + " " + program + "; " + command;
        game.run = std::thread([&game, command = command + program] { game.status = std::system(command.c_str()); });
    }

    const int seed = Setting("SEED", 1), seconds = Setting("MINUTES", 1) * 60 / kSpeed;
    const bool trouble = Setting("TROUBLE", 0);
    const TempFolder forgotten;
    const std::string folder = Told("FOLDER").empty() ? forgotten.Path : Told("FOLDER");
    int port = 0;
    std::optional<GameServer> server;
    std::optional<WebServer> web;
    Game games[2];
};

}  // namespace

TEST_F(OneOfTwoGames, IsStartedByTheTestBelow) {
    const std::string folder = Told("GAME_FOLDER");
    if (folder.empty()) GTEST_SKIP();
    Files::SetDataFolder(folder);
    Options::Current().Server = Told("SERVER");
    StartGame();
    Until("farm", 600);
    Loves = {"ButtonFriends", "ButtonVisitFriend", "ButtonFriendMarket", "market",
             "Friends1",      "Friends2",          "ButtonSell",         "Offer1",
             "Offer2",        "greenhouse",        "ButtonFeed",         "ButtonPlant"};
    for (const auto& [seq, look] : Player().Friends->List) Loves.push_back(ProjectUtils::GetShortStringID(seq));
    while (GameClock::NowAtHome() < std::atoll(Told("UNTIL").c_str())) Touch();
    Wait(20);  // the other one stops, too
    Rest();
    Wait(20);  // his news arrive
    Files::Write(folder + "/login.txt", Global::Instance()->UserID());
    Files::Write(folder + "/farm.json", ToJson(Player()));
}

// Two friends play at one server, each a child that touches everything on a farm that has everything. At the end both records
// are the server's. MINUTES=60 SPEED=4 SEED=7 lets them play an hour of the game, four times as fast. With TROUBLE=1 one game is
// killed on the way, and the server goes away for a while. FOLDER=/tmp/games keeps all files and logs.
TEST_F(TwoGames, AtOneServerAgreeWithIt) {
    Open();
    MakeFriends();
    for (Game& game : games) Start(game, server->Now() + seconds * kSpeed);
    if (trouble) {
        std::this_thread::sleep_for(std::chrono::seconds(seconds / 2));
        const std::int64_t gone = server->Now();
        web.reset();
        server.reset();
        std::this_thread::sleep_for(std::chrono::seconds(60 / kSpeed));
        Open();
        server->SkipTime(gone + 60 - server->Now());  // a fast clock rests while nobody runs it
    }
    for (Game& game : games) game.run.join();
    for (const Game& game : games) {
        SCOPED_TRACE(game.folder);
        EXPECT_EQ(game.status, 0) << Files::Read(game.folder + "/log.txt").value_or("");
        Net::AuthResponse::Player farm;
        ASSERT_TRUE(FromJson(Files::Read(game.folder + "/farm.json").value_or(""), farm));
        ExpectSameFarm(farm, *server->PlayerOf(*Files::Read(game.folder + "/login.txt")));
    }
}
