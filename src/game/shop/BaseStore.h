#pragma once

#include <functional>
#include <string>

#include "base/Owner.h"

// A store that sells the game's goods for real money. It calls OnPuchaseComplete only after the game server has accepted the
// payment; MultiStoreManager then gives the goods to the player. Product ids are those of the store.
class BaseStore : public Owner {
 public:
    struct MultiPrice {
        double price = 0;
        std::string isoCurrency, platformPrice;  // "USD", "$4.99"
    };

    std::function<void(bool)> OnInited;
    std::function<void(const std::string& productId, bool withCoin)> OnPuchaseComplete;
    std::function<void(const std::string& productId)> OnPuchaseFailed;

    // Called on every start, and when a web page sends its catalogue. Purchases that arrive between this and the next TryBuy
    // were paid earlier, and the server is told so.
    virtual void Init(const std::string& catalogue) = 0;
    virtual bool TryBuy(const std::string& productId) = 0;  // returns whether the purchase has started
    virtual const MultiPrice* GetSeparatePrice(const std::string& productId) const = 0;  // null: not sold
    // For a web page that contains the game (WebStore.h): it reports its purchases here, as JSON.
    virtual void TryBuyComplete(const std::string& /*data*/) {}
    virtual void ProccessPurchased(const std::string& /*data*/) {}
    void TryBuyFailed(const std::string& productId) { OnPuchaseFailed(productId); }

    std::string GetPrice(const std::string& productId) const {
        const MultiPrice* price = GetSeparatePrice(productId);
        return price ? price->platformPrice : "";
    }
};
