#pragma once

#include <arpa/inet.h>
#include <curl/curl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <string>

#include "Figure.h"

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
        waitpid(process, nullptr, 0);
    }
    [[noreturn]] static void Serve(int listening) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        for (int peer; (peer = accept(listening, nullptr, nullptr)) >= 0;) {
            if (fork() != 0) {
                close(peer);
                continue;
            }
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            char bytes[65536];
            std::string request;
            for (ssize_t count; (count = recv(peer, bytes, sizeof bytes, 0)) > 0;) {
                request.append(bytes, std::size_t(count));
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

// Processor time of one request as a multiple of a bare one with a kept handle.
inline double PostRatio(const std::string& url, const std::string& message, const std::function<void()>& ours) {
    CURL* easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_TIMEOUT, 30L);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, +[](char*, std::size_t, std::size_t count, void*) { return count; });
    auto bare = [&] {
        curl_mime* form = curl_mime_init(easy);
        curl_mimepart* part = curl_mime_addpart(form);
        curl_mime_name(part, "msg");
        curl_mime_data(part, message.data(), message.size());
        curl_easy_setopt(easy, CURLOPT_MIMEPOST, form);
        if (curl_easy_perform(easy) != CURLE_OK) throw std::runtime_error("the bare request fails");
        curl_mime_free(form);
    };
    double least[2] = {1e9, 1e9};
    for (int round = 0; round < 20; ++round) {
        for (int which = 0; which < 2; ++which) {
            double start = ProcessorSeconds();
            for (int i = 0; i < 100; ++i) which ? bare() : ours();
            least[which] = std::min(least[which], ProcessorSeconds() - start);
        }
    }
    curl_easy_cleanup(easy);
    return least[0] / least[1];
}
