#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The service that tells by which way a player came and what came of it. Its stand-in writes platform/attribution.log.
class Attribution {
 public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    static void Start();
    static std::string DeviceId();
    static std::string AdvertisingId();
    static std::string Network() { return "organic"; }
    static std::string Campaign() { return ""; }

    static void SetGlobalParameter(const std::string& key, std::string_view value);  // goes with every later event
    static void TrackEvent(std::string_view name, const Parameters& parameters = {});
    // Money that came in. What was bought in the store is verified there first; the event says how that ended.
    struct Revenue {
        double Amount = 0;
        std::string Currency, TransactionId, ProductId;
    };
    static void TrackRevenue(std::string_view name, const Revenue& revenue, Parameters parameters);
    static void Forget();
    static std::string Version() { return "1.0"; }
};
