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
    std::string Content;     // the folder with config/ and texts/
    std::string Start;       // the file by which new farms begin; empty: config/newPlayer.json
    std::string Data;        // its own files; empty: everything is forgotten at the end
    std::string Database;    // instead of Data: of a database that servers may share, "postgresql://..."
    std::string Key;         // signs the ids of guests; empty: kept among its files, made at the first start
    double Speed = 1;        // of its clock
    std::string Date;        // "2027-03-01" or "2027-03-01T23:55": it begins there, unless it was further already
    std::uint64_t Seed = 0;  // of its dice; 0: nobody can know
    std::string Developer;   // who logs in with this id may use the developers' methods
};

// The game server: answers the game's requests under /api, hands out the configuration, and stands in for the app store (/store)
// and for the service that converts money (/convert). It knows no network: the game calls it directly, and WebServer brings
// others' requests. All methods may be called from any thread.
class GameServer {
 public:
    // Throws std::runtime_error when it cannot use its files.
    explicit GameServer(const ServerOptions& options);
    ~GameServer();

    struct Request {
        bool IsPost = false;
        std::string Path;      // "/api"
        std::string Query;     // "group=Baseline&..."
        std::string Text;      // what was posted; under /api the form's field "msg"
        std::string Secret;    // completes the session's id (X-Session)
        std::string Token;     // of the app store, for its accounts (X-Account)
        std::string KnownTag;  // of a configuration that need not be sent again
        std::string From;      // whose guesses are counted together; empty for the game around this server
        std::string Known;     // `Session` of the last reply that went the way on which it came
        bool IsLocal = false;  // from this machine, which may make as many guests as it likes
        bool MayWait = false;  // others come first; when they have taken long, it is answered with 0
        std::string Country;   // "DE", from who knows it by the address; empty: unknown
    };
    struct Reply {
        // 0: no time was left. 429: one new guest too many. In both cases nothing has happened, and the request may come again.
        int Status = 500;
        std::string Text;
        std::vector<std::string_view> Pieces;  // instead of the text; they last as long as the server
        std::string Tag;
        std::string Session;  // in which the request came, when there is one
        std::chrono::steady_clock::duration Took{};
    };
    // How long it will take, as far as that can be told before.
    static std::chrono::steady_clock::duration Guess(const Request& request);
    // Requests that arrived together are saved together, which is much faster than one by one.
    std::vector<Reply> Answer(std::span<const Request> requests);
    // What it does by itself, some milliseconds at a time. To be called now and then, also when nobody asks for anything.
    void Tidy();

    const std::string& Key() const;

    std::int64_t Now() const;
    void SetSpeed(double speed);
    void SkipTime(std::int64_t seconds);

    // Logins are refused while it lasts.
    void SetMaintenance(bool on);
    // Tells everybody who plays that the server will restart.
    void AnnounceRestart(int secondsLeft);

    // A copy of a player's record, by the id he logs in with or, without one, of whoever played last; null when there is none.
    std::shared_ptr<Net::AuthResponse::Player> PlayerOf(const std::string& loginId = {}) const;
    // The id by which a guest logged in last; empty when there is none.
    std::string LastGuest() const;

 private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};
