#include "web/Connections.h"

#include <linux/tcp.h>
#include <netinet/in.h>
#include <sys/ioctl.h>
#include <sys/socket.h>

#include <algorithm>
#include <utility>

namespace {

using Clock = Connection::Clock;

constexpr int kForgets = 100;             // seconds after which a second of used time is forgotten
constexpr std::uint64_t kSlowest = 1000;  // bytes per second that even a phone with a bad connection can receive

std::uint64_t ReceivedFrom(int socket) {
    tcp_info info{};
    socklen_t size = sizeof info;
    getsockopt(socket, IPPROTO_TCP, TCP_INFO, &info, &size);
    return info.tcpi_bytes_acked;
}

}  // namespace

Clock::duration Connection::Used(Clock::time_point now) const {
    return std::max(Clock::duration(), _used - (now - _usedAt) / kForgets);
}
void Connection::AddUsed(Clock::time_point now, Clock::duration took) {
    _used = Used(now) + took;
    _usedAt = now;
}

// Allows twice as many as `_perAddress`, because those that MakeRoom closes still count for a moment.
bool Connections::MayOpen(const std::string& address) const {
    const auto open = _byAddress.find(address);
    return open == _byAddress.end() || std::ssize(open->second) < 2 * _perAddress || address == _proxy;
}

Connection& Connections::Open(int socket, const std::string& address) {
    Connection& connection = _all.emplace_front();
    connection.place = _all.begin();
    connection.socket = socket;
    connection.address = address;
    WaitForRequest(connection);
    auto& ofAddress = _byAddress[address];
    ofAddress.push_back(&connection);
    MakeRoom(ofAddress);
    return connection;
}

void Connections::Close(Connection& connection) {
    const auto open = _byAddress.find(connection.address);
    std::erase(open->second, &connection);
    if (open->second.empty()) _byAddress.erase(open);
    _all.erase(connection.place);
}

// If the address has too many connections, closes the one that has been silent for longest. So one client cannot lock
// out the others of its address. A game whose connection was closed connects again.
void Connections::MakeRoom(const std::vector<Connection*>& ofAddress) {
    if (std::ssize(ofAddress) <= _perAddress || ofAddress.front()->address == _proxy) return;
    Connection& oldest =
        **std::ranges::min_element(ofAddress, {}, [](const Connection* one) { return std::pair(one->isClosing, one->deadline); });
    if (oldest.isClosing || oldest.deadline == Clock::time_point::max()) return;  // all are being closed or wait for a reply
    oldest.isClosing = true;
    shutdown(oldest.socket, SHUT_RDWR);
}

void Connections::WaitForRequest(Connection& connection) const { connection.deadline = Clock::now() + _idleTimeout; }
void Connections::StartReply(Connection& connection) const {
    WaitForRequest(connection);
    connection.received = ReceivedFrom(connection.socket);
}

void Connections::CloseExpired() {
    const auto now = Clock::now();
    for (Connection& connection : _all) {
        if (connection.deadline >= now) continue;
        int unsent = 0;
        if (ioctl(connection.socket, TIOCOUTQ, &unsent) == 0 && unsent > 0) {
            const std::uint64_t received = ReceivedFrom(connection.socket);
            if (received >= std::exchange(connection.received, received) + kSlowest * std::uint64_t(_idleTimeout.count())) {
                WaitForRequest(connection);
                continue;
            }
            const linger none{1, 0};  // drops the rest of the reply, which the system would keep in memory
            setsockopt(connection.socket, SOL_SOCKET, SO_LINGER, &none, sizeof none);
        }
        shutdown(connection.socket, SHUT_RDWR);
    }
}
