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

// Reads a number from an environment variable; `usual` when it isn't set. All played tests know SEED=7, which changes the
// server's random numbers, SLOW=250, which delays each answer by that many milliseconds, and FINGERS=1, which plays on a touch
// screen instead of with the mouse. A test that fails with the first two doesn't wait for the right thing.
int Setting(const char* name, int usual);

// Compares all members. Times may differ by two seconds, because replies take a while.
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
    // To begin with another farm, pass the folder of a FarmContent. The game calls the server directly, or by HTTP when a port
    // is given. Farms are kept in `folder` and outlast the server; without a folder they don't.
    void OpenServer(int port = 0, const std::string& content = ContentFolder(), const std::string& folder = {});
    void CloseServer();      // after it has answered all requests
    int Port(int port = 0);  // the port where other clients reach the server by HTTP
    void EnterFarm();        // from the start of the program until the farm can be played
    void UntilAnswered();    // until the server has nothing left to answer
    // Closes the game, calls `meanwhile`, and starts the game again.
    void Reopen(const std::function<void()>& meanwhile = [] {});

    static Net::AuthResponse::Player& Player();
    static std::int64_t Amount(const std::string& type);  // includes what is still flying to its counter
    static std::int64_t Landed(const std::string& type);

    // Asks the proposed players until one is a friend, and returns their number. Neighbours always agree.
    std::int64_t MakeFriend();
    void Visit(std::int64_t player);  // until that player's farm is on the screen
    void GoHome();                    // until the player's own farm is back on the screen

    static Vec2 CameraPosition();         // on the map
    void SkipTime(std::int64_t seconds);  // moves the clock forward, on the server and in the game; nothing happens in between

    // Waits until the server has answered everything and the last reward has landed, then compares.
    void ExpectTheServerAgrees();

    std::uint64_t seed = std::uint64_t(Setting("SEED", 1));  // for the server's random numbers
    std::unique_ptr<GameServer> server;
    std::atomic<bool> isCutOff = false;  // no request reaches the server
    // 5: one answer in five is lost, mostly after the server has carried out the request. 0: none.
    std::atomic<unsigned> losesOneOf = 0;
    std::atomic<int> lost = 0;  // the number of lost answers
    std::unique_ptr<WebServer> web;

 private:
    std::mt19937 _line;
    const std::chrono::milliseconds _slow{Setting("SLOW", 0)};
};
