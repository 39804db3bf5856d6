#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Owner.h"

// The service that tells by which way a player came and what came of it. Its stand-in writes platform/attribution.log.
class Attribution {
 public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    static void Start(const std::string& appToken);
    static void ShareData(const std::string& partner, const Parameters& options);  // what a partner may do with it
    static std::string Version() { return "1.0"; }
    static void Forget();  // this device

    // Both are empty until they have been asked for.
    static void RequestDeviceId();
    static std::string DeviceId();
    static void RequestAdvertisingId();
    static std::string AdvertisingId();

    struct Source {
        std::string Network, Campaign;
    };
    // The answer comes later; null when nobody knows.
    static void RequestSource(Owner& owner, std::function<void(const Source*)> done);

    static void SetGlobalParameter(const std::string& key, std::string_view value);  // goes with every later event

    struct Event {
        std::string Token;
        std::string Name;  // for people who read the log
        Parameters With;
        double Revenue = 0;
        std::string Currency;                  // of the revenue; empty: there is none
        std::string ProductId, TransactionId;  // of a purchase
    };
    static void Track(const Event& event);

    // Whether the store knows of a purchase.
    struct Verification {
        std::string Status;
        int Code = 0;
        std::string Message;
    };
    static void Verify(Owner& owner, const std::string& productId, const std::string& purchaseToken,
                       std::function<void(const Verification&)> done);
    static void TrackAdRevenue(double amount, const std::string& currency, const std::string& network, const std::string& unit);
};
