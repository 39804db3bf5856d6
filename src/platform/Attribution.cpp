#include "platform/Attribution.h"

#include "base/StringUtils.h"
#include "engine/Device.h"
#include "engine/Routine.h"
#include "platform/EventFile.h"

namespace {

std::string deviceId;

std::string Listed(const Attribution::Parameters& parameters) {
    std::string text;
    for (const auto& [key, value] : parameters) text += " [" + key + " = " + value + "]";
    return text;
}

Routine Later(std::function<void()> answer) {
    co_await NextFrame();
    answer();
}

}  // namespace

void Attribution::Start(const std::string& appToken) { WriteEvent("attribution", "start " + appToken); }
void Attribution::ShareData(const std::string& partner, const Parameters& options) {
    WriteEvent("attribution", "share with " + partner + Listed(options));
}
void Attribution::Forget() {
    deviceId.clear();
    WriteEvent("attribution", "forget");
}

void Attribution::RequestDeviceId() { deviceId = Device::Id(); }
std::string Attribution::DeviceId() { return deviceId; }
void Attribution::RequestAdvertisingId() {}  // there is none on this machine
std::string Attribution::AdvertisingId() { return ""; }
void Attribution::RequestSource(Owner& owner, std::function<void(const Source*)> done) {
    StartRoutine(owner, Later([done = std::move(done)] {
                     const Source source{.Network = "organic", .Campaign = ""};
                     done(&source);
                 }));
}

void Attribution::SetGlobalParameter(const std::string& key, std::string_view value) {
    WriteEvent("attribution", "parameter " + key + " = " + std::string(value));
}

void Attribution::Track(const Event& event) {
    std::string line = "event " + event.Token + " " + event.Name + Listed(event.With);
    if (!event.Currency.empty()) line += " [revenue = " + StringUtils::TwoDecimals(event.Revenue) + " " + event.Currency + "]";
    if (!event.TransactionId.empty()) line += " [transaction = " + event.TransactionId + "]";
    if (!event.ProductId.empty()) line += " [product = " + event.ProductId + "]";
    WriteEvent("attribution", line);
}

void Attribution::Verify(Owner& owner, const std::string& productId, const std::string& purchaseToken,
                         std::function<void(const Verification&)> done) {
    WriteEvent("attribution", "verify " + productId + " " + purchaseToken);
    StartRoutine(owner, Later([done = std::move(done)] { done({"success", 200, ""}); }));
}

void Attribution::TrackAdRevenue(double amount, const std::string& currency, const std::string& network,
                                 const std::string& unit) {
    WriteEvent("attribution", "advert revenue " + std::to_string(amount) + " " + currency + " " + network + " " + unit);
}
