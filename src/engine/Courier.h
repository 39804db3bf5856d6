#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "engine/Http.h"

inline namespace Engine {

// A request under way, as the Courier sees it. The courier calls `Finished` exactly once and doesn't touch the exchange after
// that. A courier that has been destroyed never calls it.
struct HttpExchange {
    HttpRequest Request;
    HttpAnswer Answer;
    std::atomic<float> Progress = 0;
    std::atomic<bool> Cancelled = false;  // the answer is no longer needed
    std::function<void()> Finished;
};

// Sends requests and receives their answers, on a thread of its own.
class Courier {
 public:
    virtual ~Courier() = default;  // drops requests under way
    virtual void Take(std::shared_ptr<HttpExchange> exchange) = 0;
    virtual void LookForCancelled() {}  // called after an exchange has been marked as Cancelled
};

}  // namespace Engine
