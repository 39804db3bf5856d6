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

// Whatever the game asks of anybody by an address goes through here: its server, the app store, foreign pages.
struct HttpRequest {
    std::string Url;
    std::vector<std::pair<std::string, std::string>> Headers;
    // Form fields; with any it is a POST of multipart/form-data, without a GET. Cookies are not kept.
    std::vector<std::pair<std::string, std::string>> Fields;
    std::string Body;             // or anything else to POST, with its Content-Type among the headers
    float Timeout = 0;            // seconds for the whole exchange; 0: none
    float IdleTimeout = 0;        // seconds without a byte; 0: none
    std::size_t Most = 64 << 20;  // bytes of a foreign answer; of a longer one there is none
};

struct HttpAnswer {
    int Status = 0;  // 0: no answer at all: no connection, too late, broken off
    std::string Body;
    std::string Error;                           // what went wrong, for a log; empty when all is well
    std::map<std::string, std::string> Headers;  // names in lower case

    bool NoAnswer() const { return Status == 0; }
    bool Ok() const { return Status >= 200 && Status < 400; }
};

// An exchange under way. Keep it to look at its progress or to wait for it in a routine (Done(call)).
struct HttpCall {
    HttpAnswer Answer;
    float Progress = 0;  // 0 to 1 where the server tells the size
    bool IsDone = false;

    struct Work;  // the part that is on its way
    std::shared_ptr<Work> Half;
};

class Http {
 public:
    // The callback comes on the main thread, between frames, and never once the owner is gone.
    static std::shared_ptr<HttpCall> Send(Owner& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done = {});

    // From now on this function answers what is sent to addresses that begin with `address`, without a port or the net. It gets
    // the request as it was given to Send, on a thread that is not the main one, and one request after the other.
    using Answering = std::function<HttpAnswer(const HttpRequest&)>;
    static void AnswerInside(std::string address, Answering answer);

    // Waits until all is answered, at most that long: for what must still arrive when the program ends.
    static bool Flush(float seconds);
    static int InFlight();
    static void Step();   // hands over what has arrived; called by the frame step
    static void Close();  // drops what is under way and forgets who answers inside; returns when nobody is being asked any more
};

}  // namespace Engine
