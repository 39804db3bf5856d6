#pragma once

#include <cstdint>
#include <memory>
#include <string>

class GameServer;
class Stock;

struct WebOptions {
    std::string Host = "127.0.0.1";  // nobody else's machine may reach it unless told otherwise
    int Port = 0;                    // 0: any free one
    std::string Proxy;               // the address of a proxy whose X-Forwarded-For and X-Country are believed
    bool StoreForAll = false;  // the stand-in for the app store, where anybody signs in as anybody, answers only this machine
    std::shared_ptr<const Stock> Content;  // what games may get here that they lack; null: nothing
    int LinesOfOne = 200;                  // open connections from one address
    int SecondsToAsk = 30;                 // for a whole request, from its first line to its last
    int SecondsToRest = 60;                // without a request, or without taking the answer
};

// Brings requests to a game server by HTTP, on a thread of its own, while the object lives. Requests that arrive together are
// answered together. Nobody can hold it up: by many connections, slow or endless requests.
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
