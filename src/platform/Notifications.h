#pragma once

#include <cstdint>
#include <ctime>
#include <functional>
#include <string>

#include "base/Owner.h"

// The device's notifications. Its stand-in shows none: what is planned stands in platform/notifications.txt, a line each with its
// local time, and how it came about in platform/notifications.log.
class Notifications {
 public:
    static void RequestPermission(Owner& owner, std::function<void(bool granted)> done);
    static std::int32_t Schedule(const std::string& title, const std::string& text, std::time_t at);  // its id
    static void Cancel(std::int32_t id);
    static void CancelAll();  // also what was shown
};
