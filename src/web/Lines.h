#pragma once

#include <chrono>
#include <cstdint>
#include <list>
#include <map>
#include <string>
#include <vector>

// A connection.
struct Line {
    using Clock = std::chrono::steady_clock;

    int socket = -1;
    std::string from;         // address of the client
    Clock::time_point ends;   // when it is closed, unless something arrives
    std::string session;      // the last session that was answered on this connection
    bool isLeaving = false;   // being closed to make room for another
    std::uint64_t taken = 0;  // bytes that the client had received at the last check
    std::list<Line>::iterator place;

    // How much of the server's time its requests have taken lately.
    Clock::duration Used(Clock::time_point now) const;
    void Use(Clock::time_point now, Clock::duration took);

 private:
    Clock::duration _used = std::chrono::milliseconds(2);  // at `_usedAt`; not 0, so that players who are connected go first
    Clock::time_point _usedAt = Clock::now();
};

// All connections of a server. Each address may have `ofOne` of them, but the proxy any number, because all players share
// those. A connection that is silent for the time `rest` is closed.
class Lines {
 public:
    Lines(int ofOne, std::chrono::seconds rest, std::string proxy) : _ofOne(ofOne), _rest(rest), _proxy(std::move(proxy)) {}

    bool Admit(const std::string& from) const;
    Line& Open(int socket, const std::string& from);
    void Close(Line& line);

    void Rest(Line& line) const;    // call it when the connection waits for a request
    void Answer(Line& line) const;  // call it when a reply is being sent
    void HangUp();                  // closes connections whose time is up, unless the client is still receiving a reply

 private:
    void MakeRoom(const std::vector<Line*>& ofOne);

    const int _ofOne;
    const std::chrono::seconds _rest;
    const std::string _proxy;
    std::list<Line> _all;
    std::map<std::string, std::vector<Line*>> _of;  // by address
};
