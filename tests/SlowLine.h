#pragma once

#include <httplib.h>

#include <atomic>
#include <thread>
#include <vector>

#include "base/Clock.h"
#include "engine/Options.h"

// A slow connection to the game server, or to two servers that share their farms and answer in turn. The game uses it as long
// as this object exists. Each answer is delayed by `Seconds` of the game's clock, and some can be lost. A smaller value of
// `Seconds` also releases the answers that are being delayed.
class SlowLine {
 public:
    explicit SlowLine(int port, int other = 0) {
        _http.set_tcp_nodelay(true);
        _http.set_keep_alive_max_count(1);
        const auto pass = [this, port, other](const httplib::Request& request, httplib::Response& response) {
            const bool posted = request.method == "POST";
            const int number = posted ? ++_posts : 0;
            httplib::Client server("127.0.0.1", other && number % 2 ? other : port);
            if (request.path.starts_with("/static") && !EmptyConfigurations.empty()) {
                response.status = EmptyConfigurations.back();
                response.body = "{}";
                return EmptyConfigurations.pop_back();
            }
            if (posted && Refuses) return void(response.status = Refuses);
            httplib::Headers headers;
            for (const char* name : {"X-Session", "X-Account"})
                if (request.has_header(name)) headers.emplace(name, request.get_header_value(name));
            const auto answer =
                !posted ? server.Get(request.target)
                : request.has_file("msg")
                    ? server.Post(request.path, headers, httplib::MultipartFormDataItems{request.get_file_value("msg")})
                    : server.Post(request.path, headers, request.body, request.get_header_value("Content-Type"));
            for (const double begin = ClockSeconds(); posted && ClockSeconds() < begin + Seconds;)
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            if (!answer || (posted && LosesOneOf && number % LosesOneOf == 0)) return void(response.status = 504);
            response.status = answer->status;
            response.set_content(answer->body, answer->get_header_value("Content-Type"));
            if (posted) ++Posts;
        };
        _http.Get(".*", pass);
        _http.Post(".*", pass);
        const int mine = _http.bind_to_any_port("127.0.0.1");
        _thread = std::thread([this] { _http.listen_after_bind(); });
        while (!_http.is_running()) std::this_thread::yield();
        _before = std::exchange(Options::Current().Server, "127.0.0.1:" + std::to_string(mine));
    }
    ~SlowLine() {
        Seconds = 0;  // the game's clock may have stopped, and then a delayed answer would wait for ever
        Options::Current().Server = _before;
        _http.stop();
        _thread.join();
    }
    std::atomic<double> Seconds = 0;
    std::atomic<int> Posts = 0;       // how many were answered
    std::atomic<int> LosesOneOf = 0;  // 5: one answer in five is lost; 0: none
    std::atomic<int> Refuses = 0;     // answers every POST with this status; 0: off
    // The next requests for the configuration get an empty one with these statuses, the last status first.
    std::vector<int> EmptyConfigurations;

 private:
    std::string _before;
    httplib::Server _http;
    std::thread _thread;
    std::atomic<int> _posts = 0;
};
