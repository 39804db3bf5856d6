#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "records/Consum.h"

// The interface of the app store, which the game server provides under /store. Every request is a POST with a JSON body.
// Refused requests get the status 403.
namespace AppStore {

inline constexpr std::string_view kPackage = "com.plowmere.farm";  // the game's id in the store

// /store/signIn returns the account with that id. Without an id, it returns the device's account, which is created if
// necessary.
struct SignIn {
    std::string Device;
    std::string Id;
    std::string Name;

    friend void Describe(auto& f, SignIn& r) { f("device", r.Device)("id", r.Id)("name", r.Name); }
};

struct Profile {
    std::string Id;
    std::string Name;
    std::string Token;  // proves to the game server that the player owns the id (header X-Account)

    friend void Describe(auto& f, Profile& r) { f("id", r.Id)("name", r.Name)("token", r.Token); }
};

// /store/catalogue returns a list of these.
struct Article {
    std::string Id;
    std::string Title;      // the key of its localized name
    std::string PriceText;  // "$4.99"
    double Price = 0;
    std::string Currency;

    friend void Describe(auto& f, Article& r) {
        f("id", r.Id)("title", r.Title)("priceText", r.PriceText)("price", r.Price)("currency", r.Currency);
    }
};

// The request for /store/buy, and for /store/pending, which returns the user's purchases that are paid but not confirmed yet.
struct Buy {
    std::string User;  // empty: the device's account
    std::string Device;
    std::string ProductId;
    std::string DeveloperPayload;  // returned with the purchase, also after a crash

    friend void Describe(auto& f, Buy& r) {
        f("user", r.User)("device", r.Device)("productId", r.ProductId)("developerPayload", r.DeveloperPayload);
    }
};

// A paid purchase. It stays pending until it is sent to /store/confirm.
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

// The game server's error codes for purchases. kDeliveredBefore: the goods have already been delivered. kNotAccepted: the store
// doesn't confirm the purchase, or it can't be delivered now; then it stays pending.
inline constexpr std::int32_t kDeliveredBefore = 667;
inline constexpr std::int32_t kNotAccepted = 668;

}  // namespace AppStore
