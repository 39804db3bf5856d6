#pragma once

#include <atomic>
#include <chrono>
#include <random>

#include "base/Paths.h"
#include "engine/Play.h"
#include "game/GameTest.h"
#include "records/Player.h"

class GameServer;
class WebServer;

// What the one who starts the test wants. With SEED=7 the server throws other dice, with SLOW=250 each answer takes so many
// milliseconds more: a test that passes only without them knows not what it waits for.
int Setting(const char* name, int usual);

// Member by member. Times may differ by the way of a reply.
void ExpectSameFarm(const Net::AuthResponse::Player& inGame, const Net::AuthResponse::Player& onServer);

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
    PlayedTest();
    ~PlayedTest() override;
    // A farm that begins otherwise comes with a content folder of its own (FarmContent). The game asks the server by a plain
    // call, with a port by HTTP. Farms outlast the server in a folder.
    void OpenServer(int port = 0, const std::string& content = ContentFolder(), const std::string& folder = {});
    void CloseServer();      // once it has answered whoever asks
    int Port(int port = 0);  // where others can reach the server, by HTTP
    void EnterFarm();        // from the start of the program until the farm can be played
    void UntilAnswered();    // until the server has nothing left to answer
    // As if the player had closed the game and opened it again, and done something in between.
    void Reopen(const std::function<void()>& meanwhile = [] {});

    static Net::AuthResponse::Player& Player();
    static std::int64_t Amount(const std::string& type);  // what the player has, with what still flies to its counter
    static std::int64_t Landed(const std::string& type);

    // The first whom the game proposes; neighbours always agree.
    std::int64_t MakeFriend();

    // Waits until the server has answered everything and the last reward has landed, then compares.
    void ExpectTheServerAgrees();

    std::uint64_t seed = std::uint64_t(Setting("SEED", 1));  // of the server's dice
    std::unique_ptr<GameServer> server;
    std::atomic<bool> isCutOff = false;    // no request reaches the server
    std::atomic<unsigned> losesOneOf = 0;  // of so many requests one gets no answer, though most often the server has done it
    std::atomic<int> lost = 0;             // of these
    std::unique_ptr<WebServer> web;

 private:
    std::mt19937 _line;
    const std::chrono::milliseconds _slow{Setting("SLOW", 0)};
};
