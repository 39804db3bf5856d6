#pragma once

#include <string>

#include "engine/World.h"

// Sells something for real money:
//
//     <StoreButton name="ButtonBuy"/>
//     Need<StoreButton>("ButtonBuy").Sell("cave");
//
// It shows the store's price, is grey during any purchase, and a sign turns on it during its own. Without a price it offers to
// sign in at the store, if that can be reached. What became of the purchase says E_IAPPurchaseComplete.
class StoreButton final : public Component {
 public:
    // By the id under which the store sells it (SaleUtils::GetStoreId). `textKey` has a place for the [price].
    void Sell(std::string productId, std::string textKey = {});
    void SetAvailable(bool available);  // grey while it is not
    bool HasPrice() const;

    void Awake() override;
    void OnEnable() override;

 private:
    void Redraw();
    void Buy();

    std::string _productId, _textKey;
    bool _available = true;
};
