#pragma once

#include <memory>

// Asks the player for consent to adverts where the law requires it, once per start.
class ConsentFlow {
 public:
    struct Result {
        bool IsDone = false;
        bool MayRequestAds = false;  // false also after an error
    };
    // Starts the flow. While one is under way, returns the result of that one.
    static std::shared_ptr<Result> Run();

    static inline bool EEA = false;  // the player is in a region where consent is required
};
