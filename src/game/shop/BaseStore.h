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

    // On every start, and when a page sends its catalogue. What is delivered from then on was paid earlier, until the player buys
    // something.
    virtual void Init(const std::string& catalogue) = 0;
    virtual bool TryBuy(const std::string& productId) = 0;                               // whether the purchase is under way now
    virtual const MultiPrice* GetSeparatePrice(const std::string& productId) const = 0;  // null: not sold
    // What a page around the game tells of a purchase; the phone's store needs nobody to tell it.
    virtual void TryBuyComplete(const std::string& /*data*/) {}
    virtual void ProccessPurchased(const std::string& /*data*/) {}
    void TryBuyFailed(const std::string& productId) { OnPuchaseFailed(productId); }

    std::string GetPrice(const std::string& productId) const {
        const MultiPrice* price = GetSeparatePrice(productId);
        return price ? price->platformPrice : "";
    }
};
