#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/Owner.h"

// The device's notifications. Its stand-in shows none and writes platform/notifications.log.
class Notifications {
 public:
    static void RequestPermission(Owner& owner, std::function<void(bool granted)> done);
    static std::int32_t Schedule(const std::string& title, const std::string& text, std::int64_t afterSeconds);  // its id
    static void Cancel(std::int32_t id);
    static void CancelAll();
};
