#pragma once

#include <cstdint>
#include <string>

namespace LuckyCoinUtils {
enum class LuckyCoinState : int;
}
enum class PiggyBankState : int;

// Shop, purchases and adverts.
struct E_IAPInitialized {
    bool Inited;
};
// A purchase is under way.
struct E_IAPPurchaseBlock {
    std::string PurchaseID;
};
// The purchase has ended, complete or not.
struct E_IAPPurchaseUnblock {
    std::string PurchaseID;
    bool IsComplete;
};
struct E_IAPPurchaseComplete {
    std::string PurchaseID;
};
struct E_IAPPurchaseFailed {
    std::string PurchaseID;
};
struct E_PlayerSetPaying {};
struct E_BankUpdate {};
struct E_SalesUpdate {};
struct E_DialogShopTabSelected {
    std::int32_t TabIndex;
};
struct E_LuckyCoinChangeState {
    LuckyCoinUtils::LuckyCoinState NewState;
    LuckyCoinUtils::LuckyCoinState OldState;
};
struct E_PiggyBankChangeState {
    PiggyBankState NewState;
    PiggyBankState OldState;
};
struct E_PiggyBankUpdate {};
