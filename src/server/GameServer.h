#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "records/Player.h"

struct ServerOptions {
    std::string Content;     // folder with config/ and texts/
    std::string Start;       // file that describes new farms; empty: config/newPlayer.json
    std::string Data;        // folder for the farms; empty: they are kept in memory only
    std::string Database;    // address of a PostgreSQL database to use instead of Data; servers may share it
    std::string Key;         // signs the ids of guests; empty: generated at the first start, and stored
    double Speed = 1;        // of its clock: 2 is twice as fast
    std::string Date;        // "2027-03-01" or "2027-03-01T23:55": its clock starts there, unless it is further already
    std::uint64_t Seed = 0;  // for its random numbers; 0: a different one each time
    std::string Developer;   // login id of a developer, who may use the methods for developers
};

// The game server. It answers the game's requests under /api, delivers the configuration, and replaces the app store (/store)
// and the currency converter (/convert). It does no networking: the game calls it directly, and WebServer passes on requests
// from the network. All methods may be called from any thread.
class GameServer {
 public:
    // Throws std::runtime_error when it cannot open its files or its database.
    explicit GameServer(const ServerOptions& options);
    ~GameServer();

    struct Request {
        bool IsPost = false;
        std::string Path;      // "/api"
        std::string Query;     // "group=Baseline&..."
        std::string Text;      // body of a POST; under /api the form field "msg"
        std::string Secret;    // second part of the session id (header X-Session)
        std::string Token;     // proves who is signed in to the app store (header X-Account)
        std::string KnownTag;  // Reply::Tag of the configuration that the game has already
        std::string From;      // the sender's address, for limits; empty for the game that contains this server
        std::string Known;     // Reply::Session of the last reply on the same connection
        bool IsLocal = false;  // from this machine: no limit on new guests
        bool MayWait = false;  // gets Status 0 when the requests before it have taken too long
        std::string Country;   // "DE", if a proxy has told it
    };
    struct Reply {
        // HTTP status. 0: there was no time left. 429: too many new guests. In both cases nothing has been done, and
        // the request may be tried again.
        int Status = 500;
        std::string Text;
        std::vector<std::string_view> Pieces;  // instead of Text; valid as long as the server
        // Identifies the configuration in this reply, for KnownTag.
        std::string Tag;
        std::string Session;  // the request's session; empty when it has none
        std::chrono::steady_clock::duration Took{};
    };
    // Estimates how long a request will take.
    static std::chrono::steady_clock::duration Guess(const Request& request);
    // Saves the changes of all these requests in one transaction, which is much faster than one by one.
    std::vector<Reply> Answer(std::span<const Request> requests);
    // Does background work for some milliseconds: copies of the farms, neighbours, cleaning up. Call it regularly, also when
    // there are no requests.
    void Tidy();

    const std::string& Key() const;

    std::int64_t Now() const;
    void SetSpeed(double speed);
    void SkipTime(std::int64_t seconds);

    // While it is on, logins are refused.
    void SetMaintenance(bool on);
    // Tells everybody who is playing that the server will restart.
    void AnnounceRestart(int secondsLeft);

    // A copy of the player's record. With an empty login id it is the record of the player who played last. Null when there is
    // no such player.
    std::shared_ptr<Net::AuthResponse::Player> PlayerOf(const std::string& loginId = {}) const;
    // Login id of the guest who played last. Empty when there is none.
    std::string LastGuest() const;

 private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};
