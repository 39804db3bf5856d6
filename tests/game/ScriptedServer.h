#pragma once

#include <httplib.h>

#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "base/Json.h"
#include "engine/Options.h"
#include "records/requests/Request.h"

// A server that answers each pack with the text that the test's function returns. The game uses it as long as this object
// exists.
class ScriptedServer {
 public:
    using Reply = std::function<std::string(const Requests::BaseData& pack)>;  // "!500" answers with that status

    explicit ScriptedServer(Reply reply) : _reply(std::move(reply)) {
        _http.set_tcp_nodelay(true);
        _http.set_keep_alive_max_count(1);  // otherwise the destructor would wait for the client
        _http.Post("/api", [this](const httplib::Request& request, httplib::Response& response) {
            std::lock_guard guard(_lock);
            Requests::BaseData pack;
            FromJson(request.get_file_value("msg").content, pack);
            const std::string text = _reply(pack);
            Packs.push_back(std::move(pack));
            if (text.starts_with('!'))
                response.status = std::atoi(text.c_str() + 1);
            else
                response.set_content(text, "application/json");
        });
        const int port = _http.bind_to_any_port("127.0.0.1");
        _thread = std::thread([this] { _http.listen_after_bind(); });
        while (!_http.is_running()) std::this_thread::yield();
        Options::Current().Server = "127.0.0.1:" + std::to_string(port);
    }
    ~ScriptedServer() {
        _http.stop();
        _thread.join();
    }
    std::vector<Requests::BaseData> Packs;

 private:
    Reply _reply;
    httplib::Server _http;
    std::thread _thread;
    std::mutex _lock;
};
