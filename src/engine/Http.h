#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Owner.h"

inline namespace Engine {

// A request to any address: the game's server, the app store, web pages.
struct HttpRequest {
    std::string Url;
    std::vector<std::pair<std::string, std::string>> Headers;
    // Form fields, sent as a POST of multipart/form-data. Without fields and body the request is a GET. Cookies are not kept.
    std::vector<std::pair<std::string, std::string>> Fields;
    std::string Body;             // any other content to POST; put its Content-Type into Headers
    float Timeout = 0;            // seconds for the whole exchange; 0: none
    float IdleTimeout = 0;        // seconds without a byte; 0: no limit while the other machine can be reached
    std::size_t Most = 64 << 20;  // bytes; a larger answer from the network is an error
};

struct HttpAnswer {
    int Status = 0;  // 0: no answer (no connection, timeout, connection lost)
    std::string Body;
    std::string Error;                           // what went wrong, for a log; empty when all is well
    std::map<std::string, std::string> Headers;  // names in lower case

    bool NoAnswer() const { return Status == 0; }
    bool Ok() const { return Status >= 200 && Status < 400; }
};

// A request under way. Keep it to read its progress or to wait for it in a routine (Done(call)).
struct HttpCall {
    HttpAnswer Answer;
    float Progress = 0;  // 0 to 1; 0 until the end if the server doesn't tell the size
    bool IsDone = false;

    struct Work;  // the part that is shared with the sending thread
    std::shared_ptr<Work> Shared;
};

class Http {
 public:
    // Calls `done` on the main thread, inside Step or Flush, but never after the owner has been destroyed.
    static std::shared_ptr<HttpCall> Send(Owner& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done = {});

    // From now on requests to addresses that begin with `address` don't use the network: this function answers them. It runs on
    // a thread of its own, for one request at a time.
    using Answering = std::function<HttpAnswer(const HttpRequest&)>;
    static void AnswerInside(std::string address, Answering answer);

    // Waits until all requests are answered, at most that many seconds; false on timeout. For the last requests before the
    // program ends.
    static bool Flush(float seconds);
    static int InFlight();
    static void Step();  // calls the callbacks of requests that have been answered; called by App::Step
    // Drops requests under way and forgets the functions of AnswerInside; if one is running, waits until it returns.
    static void Close();
};

}  // namespace Engine
