#pragma once

#include <string>

// The service that tells by which way a player came. Its stand-in writes platform/attribution.log.
class Attribution {
 public:
    static std::string DeviceId();
    static std::string AdvertisingId();
};
