#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Books.h"
#include "base/Json.h"
#include "rules/Action.h"
#include "rules/Inventory.h"
#include "rules/Placing.h"
#include "server/FarmFile.h"
#include "server/World.h"

// A simulated player who uses everything that the game offers, except purchases for real money. Their requests are handled by the
// server's own code. Each action takes some seconds on the program's clock, which only this class advances.
class Farmer {
 public:
    // Plays on a new farm or, with a login, on that player's farm in a server's data folder.
    Farmer(Server::Content& content, std::uint64_t seed, const std::string& folder = {}, const std::string& login = {});

    // One visit. It ends earlier if `enough` returns true.
    void Play(std::int64_t seconds, const std::function<bool()>& enough = [] { return false; });
    void SleepUntil(std::int64_t second);
    void LearnGuide();  // marks the guide's steps up to the current level as done
    void Keep();        // saves the farm to the folder

    // Limits for tests in which somebody else plays on the same farm: the farmer doesn't touch buildings of these kinds, and
    // doesn't level up beyond HighestLevel.
    std::function<bool(const Net::Static::BuildData&)> Leaves = [](const auto&) { return false; };
    std::int64_t HighestLevel = 1000;
    std::int64_t Away = 1800;  // seconds until the next visit: crops that take longer are sown only if they are needed

    // Since the log was last cleared.
    struct Log {
        std::int64_t Played = 0, Idle = 0;  // seconds; Idle: there was nothing to do
        std::int64_t BarnFull = 0, SiloFull = 0;
        int Orders = 0, Skipped = 0;
        int Waited = 0, WaitedServed = 0;             // customers who were there when a visit began, and those who were served
        std::map<std::string, std::int64_t> Lacking;  // seconds for which something was held up only by a lack of these goods
        std::vector<std::string> News;                // what was built, repaired or bought
    } log;
    Books books;
    struct Wait {
        std::int64_t All = 0, Last = 0, Longest = 0;  // seconds played; Last may still be running
    };
    std::map<std::string, Wait> waiting;  // how long more of these goods were needed than there were
    std::map<std::int64_t, std::pair<std::int64_t, std::int64_t>> levels;  // when reached: seconds played, and since the start

    const Net::AuthResponse::Player& Record() const { return _account.Player; }
    const Net::Static::Static& Config() const { return _world.ConfigOf(_account); }
    std::int64_t Now() const { return _clock.Now() - _begin; }
    std::int64_t Played() const { return _played; }
    OwnFarm TheFarm() { return {_account.Player, Config(), _clock.Now(), books}; }
    std::int64_t Owned(const std::string& product) const { return Inventory::Owned(_account.Player, product); }
    double FillOf(StorageType storage);

 private:
    // 2 March 2100, 8:00 UTC. A fixed date, so that weather and seasons are the same in every run.
    static constexpr std::int64_t kBegin = 4'107'657'600;
    static constexpr double kStroke = 0.3, kTap = 1.5, kWindow = 4;  // seconds for a field, a tap, a decision in a window

    // Returns true if the server has run the request. `what` distinguishes uses of the same request in the books.
    template <class Request>
    bool Do(const Request& request, double seconds, std::string_view what = {}) {
        return !Actions::MayOf(request, TheFarm()) && Ask(Request::kMethod.Code, ToJson(request), seconds, what);
    }
    // The same for something that is worth saving for: if goods are missing, adds them to _lacking.
    template <class Request>
    bool Want(const Request& request, double seconds, std::string_view what = {}) {
        const Farm farm = TheFarm();
        return !Actions::MayOf(request, farm) && HasAll(Actions::PriceOf(request, farm)) && Do(request, seconds, what);
    }
    // Collects rewards that cost nothing. Returns true if there was any.
    template <class... Requests>
    bool Take() {
        return (int(Do(Requests{}, kTap)) + ...) > 0;
    }
    bool HasAll(const Consums& price);
    bool Ask(std::string_view method, const std::string& request, double seconds, std::string_view what);
    void Spend(double seconds);
    bool Round();  // tries all habits once; returns false if there was nothing to do
    void Arrive();
    void Leave();

    // The habits: each does what is possible now, and returns whether it did anything.
    bool Harvest(), Make(), Sow(), Serve(), Fertilize(), Hurry();          // Work.cpp
    bool LevelUp(), Extend(), Build(), Clear(), OpenChests(), Decorate();  // Growth.cpp
    bool Dig(), LoadBoxes(), Tend();                                       // Trips.cpp
    bool Sell(), Shop();                                                   // Trade.cpp
    bool TakeRewards();                                                    // Visits.cpp

    void LetGrow();
    std::optional<Placing::Tile> PlaceFor(const Net::Static::BuildData& kind);
    bool Put(const Net::Static::BuildData& kind);
    const Net::Static::ProductData* Surplus();
    void Plan();  // computes _wanted
    double Missing(const std::string& product);
    bool CanSpare(const std::vector<Net::AuthResponse::Consum>& goods);
    void MeetFriends();

    Server::Content& _content;
    Server::FarmFile _file;
    Server::Clock _clock;
    const std::int64_t _begin;
    Server::StandInStore _store;
    Server::World _world;
    Server::Account& _account;
    std::set<std::int64_t> _waiting;             // orders that were open at the beginning of the visit
    std::map<std::int64_t, std::int64_t> _seen;  // orders, and when the farmer first saw them, in seconds played
    std::int64_t _played = 0, _nextDecor = 0, _nextRadio = 0, _left = 0;
    double _playing = 0;  // the same as _played, with its fraction
    std::map<std::string, double, std::less<>> _wanted;
    std::set<std::string> _lacking, _waited;  // in this round
    std::size_t _crowded = 0;                 // number of objects on the farm when it had no room for another
};
