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
    std::string from;         // an address
    Clock::time_point ends;   // unless something arrives
    std::string session;      // that was answered here last
    bool isLeaving = false;   // others needed its place
    std::uint64_t taken = 0;  // bytes of answers that had arrived when this was last looked at
    std::list<Line>::iterator place;

    // How much of the server's time it has had. That is forgotten after a while.
    Clock::duration Used(Clock::time_point now) const;
    void Use(Clock::time_point now, Clock::duration took);

 private:
    Clock::duration _used = std::chrono::milliseconds(2);  // at `_usedAt`; a newcomer goes behind those who play
    Clock::time_point _usedAt = Clock::now();
};

// All connections of a server. An address may have only so many, and one that is silent for too long is closed. The proxy in
// front may have any number, for all players share them.
class Lines {
 public:
    Lines(int ofOne, std::chrono::seconds rest, std::string proxy) : _ofOne(ofOne), _rest(rest), _proxy(std::move(proxy)) {}

    bool Admit(const std::string& from) const;
    Line& Open(int socket, const std::string& from);
    void Close(Line& line);

    void Rest(Line& line) const;    // until something arrives
    void Answer(Line& line) const;  // its answer is on the way
    void HangUp();                  // on those whose time is up, unless they are still taking their answer

 private:
    void MakeRoom(const std::vector<Line*>& ofOne);

    const int _ofOne;
    const std::chrono::seconds _rest;
    const std::string _proxy;
    std::list<Line> _all;
    std::map<std::string, std::vector<Line*>> _of;  // by address
};
