#include "PlayedTest.h"

#include <cstdlib>
#include <thread>

#include "app/InsideServer.h"
#include "base/Json.h"
#include "engine/App.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Input.h"
#include "engine/Moments.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Templates.h"
#include "game/core/Global.h"
#include "game/farm/StartGame.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/net/RequestManager.h"
#include "records/Social.h"
#include "web/WebServer.h"

int Setting(const char* name, int usual) {
    const char* told = std::getenv(name);
    return told && *told ? std::atoi(told) : usual;
}

void ExpectSameFarm(const Net::AuthResponse::Player& inGame, const Net::AuthResponse::Player& onServer) {
    ForEachDifference(inGame, onServer, [](const std::string& path, const std::string& game, const std::string& server) {
        // The game learns only later what other players have done: purchases, friend requests, filled stalls, messages.
        const bool stall = path.starts_with("market[") || path.starts_with("friendsMarket[");
        if (path.starts_with("friends.active") || path.starts_with("friends.incoming") || path.ends_with(".market") ||
            (path.starts_with("giftMails[") && game.empty()) ||
            (path.starts_with("friends.list") && (path.ends_with(".level") || path.ends_with(".seasonPass"))) ||
            (stall && (path.ends_with(".uid") || path.ends_with(".name") || path.ends_with(".seq"))))
            return;
        char *endOfGame = nullptr, *endOfServer = nullptr;
        const double ours = std::strtod(game.c_str(), &endOfGame), its = std::strtod(server.c_str(), &endOfServer);
        const bool times =
            !game.empty() && !server.empty() && !*endOfGame && !*endOfServer && ours > 1e9 && std::abs(ours - its) <= 2;
        if (!times) ADD_FAILURE() << path << " is " << game << " in the game and " << server << " on the server";
    });
}

PlayedTest::PlayedTest() {
    Options::Current().SkipIntro = true;
    App::Open({.Offscreen = true, .Width = 1440, .Height = 810});
    Sprites::Open(BuildFolder("/sprites"));
    Templates::Open(Files::Content("templates"));
    if (Setting("FINGERS", 0)) Input::PretendTouch(true);
}

PlayedTest::~PlayedTest() {
    // There is no player while the game logs in again.
    if (Global* global = Global::Existing(); global && global->IsAuth && global->MyProfile && server) ExpectTheServerAgrees();
    World::Clear();
    Http::Close();  // no thread may ask the server any more
    App::Close();
}

void PlayedTest::OpenServer(int port, const std::string& content, const std::string& folder) {
    CloseServer();
    // The server's day begins at 8:00: some tests play for hours, and midnight should not interrupt them.
    _line.seed(unsigned(seed));
    server = std::make_unique<GameServer>(
        ServerOptions{.Content = content, .Data = folder, .Key = "test", .Date = "2100-01-10T08:00", .Seed = seed});
    Http::AnswerInside(kInside, [this](const HttpRequest& request) {
        const bool isLost = losesOneOf && _line() % losesOneOf == 0;
        lost += isLost;
        if (isCutOff || (isLost && _line() % 4 == 0)) return HttpAnswer{};
        HttpAnswer answer = AnswerInside(*server, request);
        std::this_thread::sleep_for(_slow);
        return isLost ? HttpAnswer{} : answer;
    });
    Options::Current().Server = port ? "127.0.0.1:" + std::to_string(Port(port)) : LocalServer::kAddress;
    Files::Write(Files::Data("ProjectData.json"), R"({"SKey": "test"})");
    Files::Write(Files::Data("store.json"), R"({"pays": true})");  // every purchase is paid
}

void PlayedTest::CloseServer() {
    Http::Flush(5);
    server.reset();
}

int PlayedTest::Port(int port) {
    if (!web) web = std::make_unique<WebServer>(*server, WebOptions{.Port = port});
    return web->Port();
}

void PlayedTest::EnterFarm() {
    if (!server) OpenServer();
    StartGame();
    Until("farm");
}

void PlayedTest::UntilAnswered() {
    Until("the last answer", [] { return !RequestManager::Existing() || RequestManager::Existing()->IsIdle(); }, 30);
}

void PlayedTest::Reopen(const std::function<void()>& meanwhile) {
    World::Clear();
    Moments::Clear();
    meanwhile();
    ProgramRun::BeginAnew();
    StartGame();
}

Net::AuthResponse::Player& PlayedTest::Player() { return *Session::Mine(); }
std::int64_t PlayedTest::Amount(const std::string& type) {
    const auto& amounts = Global::Instance()->Total_Consums;
    const auto found = amounts.find(type);
    return found == amounts.end() ? 0 : found->second;
}

std::int64_t PlayedTest::Landed(const std::string& type) {
    const auto found = Player().Consums.find(type);
    return found == Player().Consums.end() ? 0 : found->second;
}

std::int64_t PlayedTest::MakeFriend() {
    Tap("ButtonFriends");
    Tap("ButtonDialogAddFriend");
    Until("the proposals", [&] { return Sees("ButtonAdd"); });
    Wait(1);                                  // a friend request may arrive and move the list down
    while (Player().Friends->List.empty()) {  // neighbours accept at once, other players of the test don't
        Tap("ButtonAdd");
        Wait(1);
        UntilAnswered();
    }
    Tap("ButtonClose");
    Wait(1);
    return Player().Friends->List.begin()->first;
}

void PlayedTest::Visit(std::int64_t player) {
    Game::Here()->GotoFriend(player);
    Until("the friend's farm", [this] { return Session::OnFriendFarm() && Sees("ButtonHome"); });
}

void PlayedTest::GoHome() {
    Tap("ButtonHome");
    Until("the player's own farm", [this] { return !Session::OnFriendFarm() && Sees("ButtonMoveBuildings"); });
}

Vec2 PlayedTest::CameraPosition() { return Game::Here()->CamController->Host().WorldPosition().xy(); }

void PlayedTest::SkipTime(std::int64_t seconds) {
    server->SkipTime(seconds);
    Global& global = *Global::Instance();
    global.SetupMyTime(global.Time() + seconds);
}

void PlayedTest::ExpectTheServerAgrees() {
    UntilAnswered();
    Until("the last reward", [] { return Global::Instance()->AnimatedConsumTimeouts.empty(); });
    UntilAnswered();  // grass that has grown meanwhile is sent to the server
    const auto theirs = server->PlayerOf(Global::Instance()->UserID());
    ASSERT_TRUE(theirs) << "the server knows no such player";
    ExpectSameFarm(Player(), *theirs);
}
