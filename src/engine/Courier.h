#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "engine/Http.h"

inline namespace Engine {

// A request on its way, as whoever carries it sees it. It is his until he calls `Finished`, once, and not after his end.
struct HttpExchange {
    HttpRequest Request;
    HttpAnswer Answer;
    std::atomic<float> Progress = 0;
    std::atomic<bool> Cancelled = false;  // nobody waits any more
    std::function<void()> Finished;
};

// Carries requests to those who answer them, on a thread of its own.
class Courier {
 public:
    virtual ~Courier() = default;  // what is under way is dropped
    virtual void Take(std::shared_ptr<HttpExchange> exchange) = 0;
    virtual void LookForCancelled() {}
};

}  // namespace Engine
