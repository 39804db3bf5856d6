#pragma once

#include <memory>

// Whether adverts may be requested on this device, asked once a start.
class ConsentFlow {
 public:
    struct Result {
        bool IsDone = false;
        bool MayRequestAds = false;  // false also after an error
    };
    // While a run is under way, everybody gets its result.
    static std::shared_ptr<Result> Run();

    static inline bool EEA = false;  // the rules of consent apply here
};
