#include "web/Lines.h"

#include <linux/tcp.h>
#include <netinet/in.h>
#include <sys/ioctl.h>
#include <sys/socket.h>

#include <algorithm>
#include <utility>

namespace {

using Clock = Line::Clock;

constexpr int kForgets = 100;           // seconds after which a second of used time is forgotten
constexpr std::uint64_t kLeast = 1000;  // bytes per second that even a phone with a bad connection can receive

std::uint64_t TakenFrom(int socket) {
    tcp_info info{};
    socklen_t size = sizeof info;
    getsockopt(socket, IPPROTO_TCP, TCP_INFO, &info, &size);
    return info.tcpi_bytes_acked;
}

}  // namespace

Clock::duration Line::Used(Clock::time_point now) const {
    return std::max(Clock::duration(), _used - (now - _usedAt) / kForgets);
}
void Line::Use(Clock::time_point now, Clock::duration took) {
    _used = Used(now) + took;
    _usedAt = now;
}

bool Lines::Admit(const std::string& from) const {
    const auto open = _of.find(from);
    return open == _of.end() || std::ssize(open->second) < 2 * _ofOne || from == _proxy;
}

Line& Lines::Open(int socket, const std::string& from) {
    Line& line = _all.emplace_front();
    line.place = _all.begin();
    line.socket = socket;
    line.from = from;
    Rest(line);
    auto& ofOne = _of[from];
    ofOne.push_back(&line);
    MakeRoom(ofOne);
    return line;
}

void Lines::Close(Line& line) {
    const auto open = _of.find(line.from);
    std::erase(open->second, &line);
    if (open->second.empty()) _of.erase(open);
    _all.erase(line.place);
}

// If the address has too many connections, closes the one that has been silent for longest. So nobody can keep others out who
// share the address. A game whose connection was closed connects again.
void Lines::MakeRoom(const std::vector<Line*>& ofOne) {
    if (std::ssize(ofOne) <= _ofOne || ofOne.front()->from == _proxy) return;
    Line& line = **std::ranges::min_element(ofOne, {}, [](const Line* one) { return std::pair(one->isLeaving, one->ends); });
    if (line.isLeaving || line.ends == Clock::time_point::max()) return;  // all are being closed or wait for a reply
    line.isLeaving = true;
    shutdown(line.socket, SHUT_RDWR);
}

void Lines::Rest(Line& line) const { line.ends = Clock::now() + _rest; }
void Lines::Answer(Line& line) const {
    Rest(line);
    line.taken = TakenFrom(line.socket);
}

void Lines::HangUp() {
    const auto now = Clock::now();
    for (Line& line : _all) {
        if (line.ends >= now) continue;
        int left = 0;
        if (ioctl(line.socket, TIOCOUTQ, &left) == 0 && left > 0) {
            const std::uint64_t taken = TakenFrom(line.socket);
            if (taken >= std::exchange(line.taken, taken) + kLeast * std::uint64_t(_rest.count())) {
                Rest(line);
                continue;
            }
            const linger none{1, 0};  // drops the rest of the reply, which the system would keep in memory
            setsockopt(line.socket, SOL_SOCKET, SO_LINGER, &none, sizeof none);
        }
        shutdown(line.socket, SHUT_RDWR);
    }
}
