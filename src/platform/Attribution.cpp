#include "platform/Attribution.h"

#include "base/StringUtils.h"
#include "engine/Device.h"
#include "platform/EventFile.h"

void Attribution::Start() { WriteEvent("attribution", "start"); }
std::string Attribution::DeviceId() { return Device::Id(); }
std::string Attribution::AdvertisingId() { return ""; }

void Attribution::SetGlobalParameter(const std::string& key, std::string_view value) {
    WriteEvent("attribution", "parameter " + key + " = " + std::string(value));
}
void Attribution::TrackEvent(std::string_view name, const Parameters& parameters) {
    std::string line = "event " + std::string(name);
    for (const auto& [key, value] : parameters) line += " [" + key + " = " + value + "]";
    WriteEvent("attribution", line);
}
void Attribution::TrackRevenue(std::string_view name, const Revenue& revenue, Parameters parameters) {
    const std::string amount = StringUtils::TwoDecimals(revenue.Amount);
    parameters.insert(parameters.end(), {{"revenue", amount + " " + revenue.Currency}, {"transaction", revenue.TransactionId}});
    if (!revenue.ProductId.empty()) parameters.emplace_back("product", revenue.ProductId);
    TrackEvent(name, parameters);
}
void Attribution::Forget() { WriteEvent("attribution", "forget"); }
