#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/Owner.h"

// The service that shows adverts. The stand-in shows a short film of its own with a countdown, reports a payment like a real
// one, and writes platform/adverts.log. The file "adverts.json" in the player's data folder tells it what to do:
//
//     {"plays": "nothing"}    there are no adverts; "error": they fail to start; "closed": the player closes them early
//     {"seconds": 30}         how long a film takes
class Adverts {
 public:
    enum class End { Watched, Closed, Failed };  // Closed: by the player, before the end
    struct Payment {
        std::string Source;
        std::int64_t Micros = 0;  // millionths of the currency
        std::string Currency;
    };
    struct Show {
        std::function<void(const Payment&)> Paid;
        std::function<void(End)> Ended;  // called once
    };

    static void Preload(const std::string& unit, std::int64_t count);  // keeps `count` adverts ready from now on
    static bool IsReady(const std::string& unit);
    static bool TryShow(Owner& owner, const std::string& unit, Show show);  // false when none is ready
    static bool IsOnScreen();  // meanwhile key presses are meant for the advert, not for the game
};
