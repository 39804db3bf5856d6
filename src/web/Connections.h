#pragma once

#include <chrono>
#include <cstdint>
#include <list>
#include <map>
#include <string>
#include <vector>

struct Connection {
    using Clock = std::chrono::steady_clock;

    int socket = -1;
    std::string address;         // of the client
    Clock::time_point deadline;  // when the server closes it
    std::string session;         // the last session that was answered on this connection
    bool isClosing = false;      // closed to make room for another, but libmicrohttpd still has to notice
    std::uint64_t received = 0;  // bytes that the client had received at the last check
    std::list<Connection>::iterator place;

    // How much of the server's time its requests have taken lately.
    Clock::duration Used(Clock::time_point now) const;
    void AddUsed(Clock::time_point now, Clock::duration took);

 private:
    Clock::duration _used = std::chrono::milliseconds(2);  // at `_usedAt`; not 0, so that older connections go first
    Clock::time_point _usedAt = Clock::now();
};

// All connections of a server. Each address may have `perAddress` of them, but the proxy any number, because all players share
// those. A connection is closed when it has been silent for `idleTimeout`.
class Connections {
 public:
    Connections(int perAddress, std::chrono::seconds idleTimeout, std::string proxy)
        : _perAddress(perAddress), _idleTimeout(idleTimeout), _proxy(std::move(proxy)) {}

    bool MayOpen(const std::string& address) const;
    Connection& Open(int socket, const std::string& address);
    void Close(Connection& connection);

    void WaitForRequest(Connection& connection) const;  // starts the idle timeout
    void StartReply(Connection& connection) const;      // the same, but a client that is still receiving gets more time
    void CloseExpired();                                // call it regularly

 private:
    void MakeRoom(const std::vector<Connection*>& ofAddress);

    const int _perAddress;
    const std::chrono::seconds _idleTimeout;
    const std::string _proxy;
    std::list<Connection> _all;
    std::map<std::string, std::vector<Connection*>> _byAddress;
};
