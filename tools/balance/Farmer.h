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

// A player who does all that the valley offers: he reaps and sows, feeds, bakes, serves customers, digs, dives, builds what he
// can pay, and never buys anything for money. The server's own rules say what he may do and what comes of it; each action costs
// him some seconds. Time is the program's clock, which only he moves.
class Farmer {
 public:
    // On a new farm, or on that of a player whom a server has left in this folder.
    Farmer(Server::Content& content, std::uint64_t seed, const std::string& folder = {}, const std::string& login = {});

    void Play(std::int64_t seconds, const std::function<bool()>& enough = [] { return false; });  // a visit to the farm
    void SleepUntil(std::int64_t second);
    void LearnGuide();  // all that it shows up to his level
    void Keep();        // in the folder

    // What he leaves to somebody with whom he shares the farm: kinds of buildings, and levels above this one.
    std::function<bool(const Net::Static::BuildData&)> Leaves = [](const auto&) { return false; };
    std::int64_t HighestLevel = 1000;
    std::int64_t Away = 1800;  // seconds after which he looks at his fields again

    // What happened since it was last cleared.
    struct Log {
        std::int64_t Played = 0, Idle = 0;  // seconds; Idle: there was nothing to do
        std::int64_t BarnFull = 0, SiloFull = 0;
        int Orders = 0, Skipped = 0;
        int Waited = 0, WaitedServed = 0;             // customers who waited when he came, and those of them whom he served
        std::map<std::string, std::int64_t> Lacking;  // seconds for which something that he could have waited for these goods
        std::vector<std::string> News;                // what he built, repaired or bought
    } log;
    Books books;
    struct Wait {
        std::int64_t All = 0, Last = 0, Longest = 0;  // seconds played; the last may go on
    };
    std::map<std::string, Wait> waiting;  // how long somebody waited for more of these goods than he had
    std::map<std::int64_t, std::pair<std::int64_t, std::int64_t>> levels;  // when he reached each: seconds played, and gone by

    const Net::AuthResponse::Player& Record() const { return _account.Player; }
    const Net::Static::Static& Config() const { return _world.ConfigOf(_account); }
    std::int64_t Now() const { return _clock.Now() - _begin; }
    std::int64_t Played() const { return _played; }
    OwnFarm TheFarm() { return {_account.Player, Config(), _clock.Now(), books}; }
    std::int64_t Owned(const std::string& product) const { return Inventory::Owned(_account.Player, product); }
    double FillOf(StorageType storage);

 private:
    // A spring morning that nobody has reached yet: so weather and seasons are the same in every run.
    static constexpr std::int64_t kBegin = 4'107'657'600;
    static constexpr double kStroke = 0.3, kTap = 1.5, kWindow = 4;  // seconds: a field under the sickle, a tap, a choice

    // True when the server did it. `what` tells uses of the same request apart in the books.
    template <class Request>
    bool Do(const Request& request, double seconds, std::string_view what = {}) {
        return !Actions::MayOf(request, TheFarm()) && Ask(Request::kMethod.Code, ToJson(request), seconds, what);
    }
    // The same for something that he saves for: notes what he lacks.
    template <class Request>
    bool Want(const Request& request, double seconds, std::string_view what = {}) {
        const Farm farm = TheFarm();
        return !Actions::MayOf(request, farm) && HasAll(Actions::PriceOf(request, farm)) && Do(request, seconds, what);
    }
    // What costs nothing and only has to be taken.
    template <class... Requests>
    bool Take() {
        return (int(Do(Requests{}, kTap)) + ...) > 0;
    }
    bool HasAll(const Consums& price);
    bool Ask(std::string_view method, const std::string& request, double seconds, std::string_view what);
    void Spend(double seconds);
    bool Round();  // one look over the farm; false when there was nothing to do
    void Arrive();
    void Leave();

    // His habits: each does what is to be done now, and tells whether that was anything.
    bool Harvest(), Make(), Sow(), Serve(), Fertilize(), Hurry();          // Work.cpp
    bool LevelUp(), Extend(), Build(), Clear(), OpenChests(), Decorate();  // Growth.cpp
    bool Dig(), LoadBoxes(), Tend();                                       // Trips.cpp
    bool Sell(), Shop();                                                   // Trade.cpp
    bool TakeRewards();                                                    // Visits.cpp

    void LetGrow();
    std::optional<Placing::Tile> PlaceFor(const Net::Static::BuildData& kind);
    bool Put(const Net::Static::BuildData& kind);
    const Net::Static::ProductData* Surplus();
    void Plan();  // what is wanted of each product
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
    std::set<std::int64_t> _waiting;             // orders that were open when he came
    std::map<std::int64_t, std::int64_t> _seen;  // orders, and when he saw them first, in seconds played
    std::int64_t _played = 0, _nextDecor = 0, _nextRadio = 0, _left = 0;
    double _playing = 0;  // the same as _played, with its fraction
    std::map<std::string, double, std::less<>> _wanted;
    std::set<std::string> _lacking, _waited;  // in this round
    std::size_t _crowded = 0;                 // so much stood on the farm when there was no room left
};
