#pragma once

#include <functional>
#include <string>

#include "base/Owner.h"

// Asks the player, where the law wants it, whether adverts may know him. Its stand-in asks nobody: no such rules apply here.
// Answers come in a later frame; an error text is empty when all went well.
class ConsentService {
 public:
    enum class Status { Unknown, NotRequired, Required, Obtained };

    static void Reset();
    static void RequestUpdate(Owner& owner, std::function<void(const std::string& error)> done);
    static void ShowFormIfRequired(Owner& owner, std::function<void(const std::string& error)> done);
    static Status ConsentStatus();
    static bool CanRequestAds();
    // What was answered, under the published names: "IABTCF_PurposeConsents". Empty when nobody was asked.
    static std::string Preference(const std::string& name);
};
