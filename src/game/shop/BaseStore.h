#pragma once

#include <functional>
#include <string>

#include "base/Owner.h"

// A store that takes real money for the game's goods. It reports a purchase as complete only when the game server has accepted
// the payment; what arrives then is the business of MultiStoreManager. All ids are those of the store.
class BaseStore : public Owner {
 public:
    struct MultiPrice {
        double price = 0;
        std::string isoCurrency, platformPrice;  // "USD", "$4.99"
    };

    std::function<void(bool)> OnInited;
    std::function<void(const std::string& productId, bool withCoin)> OnPuchaseComplete;
    std::function<void(const std::string& productId)> OnPuchaseFailed;

    // On every start. What is delivered from then on was paid earlier, until the player buys something.
    virtual void Init() = 0;
    virtual bool TryBuy(const std::string& productId) = 0;                               // whether the purchase is under way now
    virtual const MultiPrice* GetSeparatePrice(const std::string& productId) const = 0;  // null: not sold
    std::string GetPrice(const std::string& productId) const {
        const MultiPrice* price = GetSeparatePrice(productId);
        return price ? price->platformPrice : "";
    }
};
