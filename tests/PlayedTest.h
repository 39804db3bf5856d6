#pragma once

#include <atomic>

#include "app/InsideServer.h"
#include "base/Json.h"
#include "base/Paths.h"
#include "engine/App.h"
#include "engine/Moments.h"
#include "engine/Play.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Templates.h"
#include "game/GameTest.h"
#include "game/core/Global.h"
#include "game/farm/StartGame.h"
#include "game/net/RequestManager.h"
#include "records/Player.h"
#include "records/Social.h"
#include "web/WebServer.h"

// The whole game with a server of its own, played by the test as a person plays it:
//
//     TEST_F(PlayedTest, BuysABarn) {
//         EnterFarm();
//         Tap("ButtonShop");
//         ...
//     }
//
// At the end of each test the game's record of the farm has to equal the server's.
class PlayedTest : public GameTest, public Play {
 protected:
    PlayedTest() {
        Options::Current().SkipIntro = true;
        App::Open({.Offscreen = true, .Width = 1440, .Height = 810});
        Sprites::Open(BuildFolder("/sprites"));
        Templates::Open(Files::Content("templates"));
    }
    ~PlayedTest() override {
        if (Global* global = Global::Existing(); global && global->IsAuth && server) ExpectTheServerAgrees();
        World::Clear();
        Http::Close();  // nobody asks the server any more
        App::Close();
    }
    // A farm that begins otherwise comes with a content folder of its own (FarmContent). The game asks the server by a plain
    // call, with a port by HTTP. Farms outlast the server in a folder.
    void OpenServer(int port = 0, const std::string& content = ContentFolder(), const std::string& folder = {}) {
        server = std::make_unique<GameServer>(ServerOptions{.Content = content, .Data = folder, .Key = "test", .Seed = seed});
        Http::AnswerInside(
            kInside, [this](const HttpRequest& request) { return isCutOff ? HttpAnswer{} : AnswerInside(*server, request); });
        Options::Current().Server = port ? "127.0.0.1:" + std::to_string(Port(port)) : LocalServer::kAddress;
        Files::Write(Files::Data("ProjectData.json"), R"({"SKey": "test"})");
        Files::Write(Files::Data("store.json"), R"({"pays": true})");  // whatever is bought
    }
    // Where others can reach the server, by HTTP.
    int Port(int port = 0) {
        if (!web) web = std::make_unique<WebServer>(*server, WebOptions{.Port = port});
        return web->Port();
    }
    // From the start of the program until the farm can be played.
    void EnterFarm() {
        if (!server) OpenServer();
        StartGame();
        Until("farm");
    }
    // As if the player had closed the game and opened it again, and done something in between.
    void Reopen(const std::function<void()>& meanwhile = [] {}) {
        World::Clear();
        Moments::Clear();
        meanwhile();
        ProgramRun::BeginAnew();
        StartGame();
    }

    static Net::AuthResponse::Player& Player() { return *Global::Instance()->MyProfile; }
    // What the player has, with what still flies to its counter.
    static std::int64_t Amount(const std::string& type) {
        const auto& amounts = Global::Instance()->Total_Consums;
        const auto found = amounts.find(type);
        return found == amounts.end() ? 0 : found->second;
    }
    static std::int64_t Landed(const std::string& type) {
        const auto found = Player().Consums.find(type);
        return found == Player().Consums.end() ? 0 : found->second;
    }

    // The first whom the game proposes; neighbours always agree.
    std::int64_t MakeFriend() {
        Tap("ButtonFriends");
        Tap("ButtonDialogAddFriend");
        Until("the proposals", [&] { return Sees("ButtonAdd"); });
        Wait(1);  // somebody may ask to be a friend, and all moves down
        Tap("ButtonAdd");
        Until("a friend", [] { return Player().Friends->List.size() == 1; });
        Tap("ButtonClose");
        Wait(1);
        return Player().Friends->List.begin()->first;
    }

    // Waits until the server has answered everything and the last reward has landed, then compares member by member. Times may
    // differ by the way of a reply.
    void ExpectTheServerAgrees() {
        Until("the last answer", [] { return !RequestManager::Existing() || RequestManager::Existing()->IsIdle(); }, 30);
        Until("the last reward", [] { return Global::Instance()->AnimatedConsumTimeouts.empty(); });
        const auto theirs = server->PlayerOf(Global::Instance()->UserID());
        ASSERT_TRUE(theirs) << "the server knows no such player";
        ForEachDifference(Player(), *theirs, [](const std::string& path, const std::string& game, const std::string& server) {
            // What others do is heard later: who bought, who asks for friendship, who has filled his stall, who has written.
            const bool stall = path.starts_with("market[") || path.starts_with("friendsMarket[");
            if (path.starts_with("friends.active") || path.starts_with("friends.incoming") || path.ends_with(".market") ||
                (path.starts_with("giftMails[") && game.empty()) ||
                (stall && (path.ends_with(".uid") || path.ends_with(".name") || path.ends_with(".seq"))))
                return;
            char *endOfGame = nullptr, *endOfServer = nullptr;
            const double ours = std::strtod(game.c_str(), &endOfGame), its = std::strtod(server.c_str(), &endOfServer);
            const bool times =
                !game.empty() && !server.empty() && !*endOfGame && !*endOfServer && ours > 1e9 && std::abs(ours - its) <= 2;
            if (!times) ADD_FAILURE() << path << " is " << game << " in the game and " << server << " on the server";
        });
    }

    std::uint64_t seed = 1;  // of the server's dice
    std::unique_ptr<GameServer> server;
    std::atomic<bool> isCutOff = false;  // no request reaches the server
    std::unique_ptr<WebServer> web;
};
