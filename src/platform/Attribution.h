#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Owner.h"

// The service that tells how players found the game, for example by which campaign, and what they did in it. The stand-in
// writes platform/attribution.log.
class Attribution {
 public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    static void Start(const std::string& appToken);
    static void ShareData(const std::string& partner, const Parameters& options);  // tells what a partner may do with the data
    static std::string Version() { return "1.0"; }
    static void Forget();  // the service forgets this device

    // Both ids are empty until they have been requested.
    static void RequestDeviceId();
    static std::string DeviceId();
    static void RequestAdvertisingId();
    static std::string AdvertisingId();

    struct Source {
        std::string Network, Campaign;
    };
    // `done` is called after this function has returned, with null if the source is unknown.
    static void RequestSource(Owner& owner, std::function<void(const Source*)> done);

    static void SetGlobalParameter(const std::string& key, std::string_view value);  // sent with every later event

    struct Event {
        std::string Token;
        std::string Name;  // for people who read the log
        Parameters With;
        double Revenue = 0;
        std::string Currency;                  // of the revenue; empty: there is none
        std::string ProductId, TransactionId;  // of a purchase
    };
    static void Track(const Event& event);

    // Whether the store knows a purchase.
    struct Verification {
        std::string Status;
        int Code = 0;
        std::string Message;
    };
    static void Verify(Owner& owner, const std::string& productId, const std::string& purchaseToken,
                       std::function<void(const Verification&)> done);
    static void TrackAdRevenue(double amount, const std::string& currency, const std::string& network, const std::string& unit);
};
