#pragma once

#include <functional>
#include <string>

#include "base/Owner.h"

// Asks players whether adverts may use their data, where the law requires it. The stand-in asks nobody. `done` is called
// after the function has returned; the error text is empty on success.
class ConsentService {
 public:
    enum class Status { Unknown, NotRequired, Required, Obtained };

    static void Reset();
    static void RequestUpdate(Owner& owner, std::function<void(const std::string& error)> done);
    static void ShowFormIfRequired(Owner& owner, std::function<void(const std::string& error)> done);
    static Status ConsentStatus();
    static bool CanRequestAds();
    // The player's answer, by its standard name, such as "IABTCF_PurposeConsents". Empty if the player was not asked.
    static std::string Preference(const std::string& name);
};
