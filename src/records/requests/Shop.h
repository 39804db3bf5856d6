#pragma once

#include "records/Shop.h"
#include "records/requests/Request.h"

namespace Requests {

// The app store's proof of a purchase.
struct ServerReceipt {
    std::string PackageName;
    std::string ProductId;
    std::string PurchaseToken;

    friend void Describe(auto& f, ServerReceipt& r) {
        f("packageName", r.PackageName)("productId", r.ProductId)("purchaseToken", r.PurchaseToken);
    }
};

struct PlayerPurchaseConnector {
    static constexpr Method kMethod{
        .Code = "payments.payment_connector", .AtOnce = true, .FromFriendFarm = true, .Logged = false};
    RawJson Purchase;
    std::string CoinOfLuckId;
    std::int64_t ForSeq = 0;

    friend void Describe(auto& f, PlayerPurchaseConnector& r) {
        f("purchase", r.Purchase)("coinOfLuckId", r.CoinOfLuckId)("forSeq", r.ForSeq);
    }
};

struct PlayerPurchaseFBIAP {
    static constexpr Method kMethod{.Code = "payments.payment_fb", .AtOnce = true, .FromFriendFarm = true, .Logged = false};
    std::string SignedRequest;
    std::string CoinOfLuckId;
    std::int64_t ForSeq = 0;
    std::string Replacer;
    bool Restore = false;

    friend void Describe(auto& f, PlayerPurchaseFBIAP& r) {
        f("signedRequest", r.SignedRequest)("coinOfLuckId", r.CoinOfLuckId)("forSeq", r.ForSeq)("replacer", r.Replacer)(
            "restore", r.Restore);
    }
};

struct PlayerPurchaseIAP {
    static constexpr Method kMethod{.Code = "payments.payment_an", .AtOnce = true, .FromFriendFarm = true, .Logged = false};
    ServerReceipt Receipt;
    std::string CoinOfLuckId;
    std::int64_t ForSeq = 0;  // the short id of the friend who gets it, or -1
    double RealPrice = 0;     // for statistics only
    bool Restore = false;

    friend void Describe(auto& f, PlayerPurchaseIAP& r) {
        f("receipt", r.Receipt)("coinOfLuckId", r.CoinOfLuckId)("forSeq", r.ForSeq)("realPrice", r.RealPrice)("restore",
                                                                                                              r.Restore);
    }
};

struct PlayerPurchaseMSSIAP {
    static constexpr Method kMethod{.Code = "player.payment_mss", .AtOnce = true, .FromFriendFarm = true, .Sent = false};

    friend void Describe(auto&, PlayerPurchaseMSSIAP&) {}
};

struct PlayerPurchaseTestIAP {
    static constexpr Method kMethod{.Code = "payments.testPayment", .AtOnce = true, .Sent = false, .Logged = false};
    std::string Code;
    std::string CoinOfLuckId;
    std::int64_t ForSeq = 0;

    friend void Describe(auto& f, PlayerPurchaseTestIAP& r) {
        f("code", r.Code)("coinOfLuckId", r.CoinOfLuckId)("forSeq", r.ForSeq);
    }
};

struct PlayerPurchaseYAIAP {
    static constexpr Method kMethod{.Code = "payments.payment_ya", .AtOnce = true, .FromFriendFarm = true, .Logged = false};
    RawJson Purchase;
    std::string CoinOfLuckId;
    std::int64_t ForSeq = 0;
    bool Restore = false;

    friend void Describe(auto& f, PlayerPurchaseYAIAP& r) {
        f("purchase", r.Purchase)("coinOfLuckId", r.CoinOfLuckId)("forSeq", r.ForSeq)("restore", r.Restore);
    }
};

struct SalesUpdateSales {
    static constexpr Method kMethod{.Code = "sales.updateSales", .AtOnce = true};

    using Reply = Net::AuthResponse::Sales;
    friend void Describe(auto&, SalesUpdateSales&) {}
};

struct SalesMarkSaleAsShown {
    static constexpr Method kMethod{.Code = "sales.markSaleAsShown", .AtOnce = true};
    std::string SaleId;
    bool IsLastChance = false;

    friend void Describe(auto& f, SalesMarkSaleAsShown& r) { f("saleId", r.SaleId)("isLastChance", r.IsLastChance); }
};

struct LuckyCoinActivateDataResponse {
    Net::AuthResponse::Timer ExpirationTimer;

    friend void Describe(auto& f, LuckyCoinActivateDataResponse& r) { f("expirationTimer", r.ExpirationTimer); }
};

struct LuckyCoinActivate {
    static constexpr Method kMethod{.Code = "sales.activateLuckyCoin", .AtOnce = true, .Alone = "luckyCoin"};

    using Reply = std::optional<LuckyCoinActivateDataResponse>;  // none: the coin's timer stays as it is
    Refusal May(const Farm& farm) const;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
    friend void Describe(auto&, LuckyCoinActivate&) {}
};

struct LuckyCoinSetEnableAdmin {
    static constexpr Method kMethod{.Code = "sales.adminLuckyCoinSetEnable", .AtOnce = true, .Sent = false};

    friend void Describe(auto&, LuckyCoinSetEnableAdmin&) {}
};

struct PiggyBankUpdate {
    static constexpr Method kMethod{.Code = "piggyBank.update", .AtOnce = true, .Alone = "piggyBank"};

    using Reply = Net::AuthResponse::PiggyBank;
    Reply Draw(const Farm& farm, Dice& dice) const;
    Outcome Do(OwnFarm& farm, const Reply& reply) const;
    friend void Describe(auto&, PiggyBankUpdate&) {}
};

struct PiggyBankSetLock {
    static constexpr Method kMethod{.Code = "piggyBank.setLock", .AtOnce = true};
    bool IsLocked = false;

    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto& f, PiggyBankSetLock& r) { f("isLocked", r.IsLocked); }
};

struct PaymentsBuyCaveSoft {
    static constexpr Method kMethod{.Code = "payments.buyCoinsCave", .Alone = "cave"};

    Refusal May(const Farm& farm) const;
    Consums Price(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, PaymentsBuyCaveSoft&) {}
};

struct PaymentsGetCaveReward {
    static constexpr Method kMethod{.Code = "payments.getCaveReward", .Alone = "cave"};

    Refusal May(const Farm& farm) const;
    Outcome Do(OwnFarm& farm) const;
    friend void Describe(auto&, PaymentsGetCaveReward&) {}
};

struct PaymentsBuyCaveHard {
    static constexpr Method kMethod{.Code = "payments.***", .Sent = false};

    friend void Describe(auto&, PaymentsBuyCaveHard&) {}
};

struct PaymentsGetMedianPayment {
    static constexpr Method kMethod{.Code = "payments.getMedianPayment", .Sent = false};

    friend void Describe(auto&, PaymentsGetMedianPayment&) {}
};

}  // namespace Requests
