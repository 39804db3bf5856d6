#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "records/Player.h"

struct ServerOptions {
    std::string Content;             // the folder with config/ and texts/
    std::string Data;                // its own files; empty: everything is forgotten at the end
    std::string Key;                 // signs the ids of guests; empty: kept among its files, made at the first start
    std::string Host = "127.0.0.1";  // nobody else's machine may reach it unless told otherwise
    int Port = 0;                    // 0: any free one
    double Speed = 1;                // of its clock
    std::uint64_t Seed = 0;          // of its dice; 0: nobody can know
    std::string Developer;           // who logs in with this id may use the developers' methods
};

// The game server: POST and GET /api, the configuration, and the stand-in for the app store under /store. It runs on a
// thread of its own while the object lives. All methods may be called from any thread.
class GameServer {
 public:
    // Listens when it returns; throws std::runtime_error when it can't.
    explicit GameServer(const ServerOptions& options);
    ~GameServer();

    int Port() const;
    const std::string& Key() const;

    std::int64_t Now() const;
    void SetSpeed(double speed);
    void SkipTime(std::int64_t seconds);

    // Logins are refused while it lasts.
    void SetMaintenance(bool on);
    // Tells everybody who plays that the server will restart.
    void AnnounceRestart(int secondsLeft);

    // A copy of a player's record, by the id he logs in with or, without one, of the only player; null when there is none.
    std::shared_ptr<Net::AuthResponse::Player> PlayerOf(const std::string& loginId = {}) const;
    // The id by which a guest logged in last; empty when there is none.
    std::string LastGuest() const;

 private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};
