#pragma once

#include <memory>

// The store's own window in which players rate a game. The stand-in shows none and writes platform/reviews.log. To wait for
// an answer in a routine: co_await Done(flow).
class AppReview {
 public:
    struct Flow {
        bool IsDone = false, Success = false;
    };
    static std::shared_ptr<Flow> Request();
    static std::shared_ptr<Flow> Launch(const Flow& requested);
};
