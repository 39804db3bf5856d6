#pragma once

#include <cstdint>
#include <ctime>
#include <functional>
#include <string>

#include "base/Owner.h"

// The device's notifications. The stand-in shows none. It lists those that are planned in platform/notifications.txt, with
// their local time, and logs every call in platform/notifications.log.
class Notifications {
 public:
    static void RequestPermission(Owner& owner, std::function<void(bool granted)> done);
    static std::int32_t Schedule(const std::string& title, const std::string& text, std::time_t at);  // returns its id
    static void Cancel(std::int32_t id);
    static void CancelAll();  // also those that were shown already
};
