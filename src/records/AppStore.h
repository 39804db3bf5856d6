#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "records/Consum.h"

// The app store, as it answers under /store on the game server. Every request is a POST with a JSON body; a refusal is the
// status 403.
namespace AppStore {

inline constexpr std::string_view kPackage = "com.plowmere.farm";  // by which the store knows this game

// /store/signIn: with an id, that account; without one, the account of the device, made when it is new.
struct SignIn {
    std::string Device;
    std::string Id;
    std::string Name;

    friend void Describe(auto& f, SignIn& r) { f("device", r.Device)("id", r.Id)("name", r.Name); }
};

struct Profile {
    std::string Id;
    std::string Name;
    std::string Token;  // shows the game server that the id is his (X-Account)

    friend void Describe(auto& f, Profile& r) { f("id", r.Id)("name", r.Name)("token", r.Token); }
};

// /store/catalogue returns a list of these.
struct Article {
    std::string Id;
    std::string Title;      // the key of its text
    std::string PriceText;  // "$4.99"
    double Price = 0;
    std::string Currency;

    friend void Describe(auto& f, Article& r) {
        f("id", r.Id)("title", r.Title)("priceText", r.PriceText)("price", r.Price)("currency", r.Currency);
    }
};

// /store/buy, and /store/pending, which returns the purchases of the user that were paid but not confirmed.
struct Buy {
    std::string User;  // empty: the device
    std::string Device;
    std::string ProductId;
    std::string DeveloperPayload;  // comes back with the purchase, also after a crash

    friend void Describe(auto& f, Buy& r) {
        f("user", r.User)("device", r.Device)("productId", r.ProductId)("developerPayload", r.DeveloperPayload);
    }
};

// A paid purchase. It stays pending until /store/confirm gets it back.
struct Purchase {
    std::string OrderId;
    std::string PackageName;
    std::string ProductId;
    std::int64_t PurchaseTime = 0;  // milliseconds
    std::string PurchaseToken;
    std::string DeveloperPayload;

    std::int64_t PaidAt() const { return PurchaseTime / 1000; }

    friend void Describe(auto& f, Purchase& r) {
        f("orderId", r.OrderId)("packageName", r.PackageName)("productId", r.ProductId)("purchaseTime", r.PurchaseTime);
        f("purchaseToken", r.PurchaseToken)("developerPayload", r.DeveloperPayload);
    }
};

// How the game server refuses a purchase: its goods were handed over, or the store does not vouch for it, or there is nothing to
// hand over now. In the last two cases it stays pending.
inline constexpr std::int32_t kDeliveredBefore = 667;
inline constexpr std::int32_t kNotAccepted = 668;

}  // namespace AppStore
