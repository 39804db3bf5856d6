#pragma once

#include <map>
#include <string>

#include "base/Json.h"
#include "rules/Farm.h"
#include "rules/Inventory.h"
#include "server/Sqlite.h"
#include "server/World.h"

// A patient player with all evening: he reaps and sows, feeds, bakes, serves customers, builds what he can pay, and never buys
// anything for money. The server's own rules say what he may do and what comes of it; each action costs him some seconds.
class PatientPlayer {
 public:
    explicit PatientPlayer(const Server::Content& content, std::uint64_t seed);

    void PlayUntil(std::int64_t second);

    // What happened since it was last cleared.
    struct Log {
        std::int64_t Idle = 0;  // seconds in which there was nothing to do
        std::int64_t BarnFull = 0, SiloFull = 0;
        int Orders = 0, Skipped = 0;
        std::int64_t CoinsFromOrders = 0, XpFromOrders = 0;
        std::string News;  // what he built, repaired or bought
    } log;

    const Net::AuthResponse::Player& Record() const { return _account.Player; }
    const Net::Static::Static& Config() const { return _world.ConfigOf(_account); }
    std::int64_t Now() const { return _now - _start; }
    OwnFarm TheFarm() { return {_account.Player, Config(), _now, _books}; }
    double FillOf(StorageType storage);

 private:
    static constexpr double kStroke = 0.3, kTap = 1.5, kWindow = 4;  // seconds: a field under the sickle, a tap, a choice

    // True when the server did it.
    template <class Request>
    bool Do(const Request& request, double seconds) {
        return Ask(Request::kMethod.Code, ToJson(request), seconds);
    }
    bool Ask(std::string_view method, const std::string& request, double seconds);

    bool Round();  // one look over the farm; false when there was nothing to do
    void CarryNectar();
    bool Harvest();
    bool Serve();
    bool Make();
    bool Sow();
    bool Grow();  // levels, buildings, land, storage
    bool Build();
    bool Clear();
    bool Trade();
    bool Fertilize();
    const Net::Static::ProductData* Surplus();
    void Plan();  // what is wanted of each product
    double Missing(const std::string& product);
    bool CanSpare(const std::vector<Net::AuthResponse::Consum>& goods);
    std::int64_t Owned(const std::string& product) const;

    Server::Sqlite _sql;
    Server::Clock _clock;
    Server::StandInStore _store;
    Server::World _world;
    Server::Account& _account;
    Effects _books;
    std::map<std::int64_t, std::int64_t> _seen;  // orders, and since when
    std::int64_t _start, _now, _nextNectar = 0;
    double _part = 0;  // of a second that an action took
    std::map<std::string, double, std::less<>> _wanted;
};
