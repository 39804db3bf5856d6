#pragma once

#include <cstdint>
#include <memory>
#include <string>

class GameServer;
class Stock;

struct WebOptions {
    std::string Host = "127.0.0.1";  // only this machine can connect, unless told otherwise
    int Port = 0;                    // 0: any free one
    std::string Proxy;               // address of a proxy whose X-Forwarded-For and X-Country are trusted
    // Whether other machines can use the stand-in for the app store, too. There anybody can sign in as anybody.
    bool StoreForAll = false;
    std::shared_ptr<const Stock> Content;  // content that games can download; null: none
    int ConnectionsPerAddress = 200;       // at most
    int RequestTimeout = 30;               // seconds for receiving a whole request
    int IdleTimeout = 60;                  // seconds after which a silent connection is closed
};

// Makes a game server available over HTTP, on a thread of its own, while the object lives. Requests that arrive together are
// answered together. No client can block it, neither with many connections nor with slow or endless requests.
class WebServer {
 public:
    // Listens when it returns; throws std::runtime_error when it can't.
    WebServer(GameServer& server, const WebOptions& options);
    ~WebServer();

    int Port() const;

 private:
    struct Parts;
    std::unique_ptr<Parts> _parts;
};
