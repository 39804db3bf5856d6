/*
 * Offers a local HTTP server with a fixed answer and PostRatio, which compares the processor time
 * of a request with that of a bare one. The server runs in forked processes, which
 * ProcessorSeconds leaves out because it asks for this process alone. The constructor leaves a
 * listening port and its address in url; the destructor ends the server.
 */
#pragma once

#include <arpa/inet.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <functional>
#include <stdexcept>
#include <string>

#include "Figure.h"
#include "base/Paths.h"

// A server in a process of its own, so that its work is not counted. It answers without looking.
struct OtherServer {
    pid_t process;
    std::string url;

    OtherServer() {
        int listening = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        // The port is left at zero, so the system picks a free one and getsockname finds out
        // which. Listening starts before the fork, so a client can connect before the child
        // reaches accept.
        if (bind(listening, reinterpret_cast<sockaddr*>(&address), size) || listen(listening, 8))
            throw std::runtime_error("no port is free");
        getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/api";
        process = fork();
        if (process < 0) throw std::runtime_error("no process is free");
        if (process == 0) Serve(listening);
        close(listening);
    }
    ~OtherServer() {
        kill(process, SIGKILL);
        // Collects the killed child, which would otherwise stay behind as a zombie.
        waitpid(process, nullptr, 0);
    }
    [[noreturn]] static void Serve(int listening) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        for (int peer; (peer = accept(listening, nullptr, nullptr)) >= 0;) {
            // One process per connection, so that an open one does not hold up the next. The
            // parent closes its copy of the socket; otherwise the connection would stay open after
            // the child has gone.
            if (fork() != 0) {
                close(peer);
                continue;
            }
            // A forked child does not inherit this setting, so it is made again to let the
            // connection's process end with the server.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            char bytes[65536];
            std::string request;
            for (ssize_t count; (count = recv(peer, bytes, sizeof bytes, 0)) > 0;) {
                request.append(bytes, std::size_t(count));
                // A request can arrive in several pieces; answering before the closing boundary
                // would send more than one answer. The loop then waits for the next request on the
                // same connection.
                if (!request.ends_with("--\r\n")) continue;  // the end of the form
                request.clear();
                constexpr char kAnswer[] = "HTTP/1.1 200 OK\r\nContent-Length: 15\r\n\r\n{\"response\":{}}";
                send(peer, kAnswer, sizeof kAnswer - 1, MSG_NOSIGNAL);
            }
            _exit(0);
        }
        _exit(0);
    }
};

// Processor time of one request as a multiple of a bare one.
inline double PostRatio(const std::string& url, const std::string& message, const std::function<void()>& ours) {
    double least = 1e9, bare = 0;
    for (int round = 0; round < 20; ++round) {
        const double start = ProcessorSeconds();
        for (int i = 0; i < 100; ++i) ours();
        // The least of 20 rounds, each the mean of 100 requests, so a disturbance in one round
        // does not spoil the result.
        least = std::min(least, (ProcessorSeconds() - start) / 100);
    }
    // The bare request runs as a program of its own. It is told the length of the message, not its
    // text, and prints one number, which has to be in seconds per request for the division below.
    FILE* yardstick = popen((BuildFolder("/barepost ") + url + " " + std::to_string(message.size())).c_str(), "r");
    const bool posted = yardstick && std::fscanf(yardstick, "%lf", &bare) == 1;
    if (yardstick) pclose(yardstick);
    if (!posted) throw std::runtime_error("the bare request fails");
    return least / bare;
}
