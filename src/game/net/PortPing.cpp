#include "game/net/PortPing.h"

#include <fcntl.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>

#include "base/Fields.h"

PortPing::PortPing(std::string host, int port, int timeoutMilliseconds)
    : _probe(InBackground([=] { return Probe(host, port, timeoutMilliseconds); })) {}

PortPing::PortPing(const std::string& address, int timeoutMilliseconds) {
    const auto colon = address.find(':');
    if (colon == address.npos || address.find(':', colon + 1) != address.npos) return;
    const auto port = Shapes::KeyNumber(address.substr(colon + 1));
    if (port) *this = PortPing(address.substr(0, colon), int(*port), timeoutMilliseconds);
}

PortPing::Result PortPing::Probe(const std::string& host, int port, int timeoutMilliseconds) {
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0) return {};
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> addresses(found, freeaddrinfo);

    const auto start = std::chrono::steady_clock::now();
    const int peer = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (peer < 0) return {};
    Result result;
    // Fails at once without a network.
    int error = connect(peer, found->ai_addr, found->ai_addrlen) == 0 || errno == EINPROGRESS ? 0 : errno;
    pollfd wait{peer, POLLOUT, 0};
    if (error == 0 && poll(&wait, 1, timeoutMilliseconds) == 0) {
        result.status = PPStatus::Timeout;
    } else {
        socklen_t size = sizeof error;
        if (error == 0) getsockopt(peer, SOL_SOCKET, SO_ERROR, &error, &size);
        if (error == 0)
            result = {PPStatus::Ok, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count()};
    }
    close(peer);
    return result;
}
