#pragma once

#include <string>

#include "engine/World.h"

// A button that sells something for real money:
//
//     <StoreButton name="ButtonBuy"/>
//     Need<StoreButton>("ButtonBuy").Sell("cave");
//
// It shows the store's price. It is grey during any purchase, and shows a spinner during its own. Without a price it offers to
// sign in at the store, if the store can be reached. Listen to E_IAPPurchaseComplete for the result.
class StoreButton final : public Component {
 public:
    // `productId` is the store's id (SaleUtils::GetStoreId). The text of `textKey` contains [price]; without a key only the
    // price is shown.
    void Sell(std::string productId, std::string textKey = {});
    void SetAvailable(bool available);  // false: grey and without effect
    bool HasPrice() const;

    void Awake() override;
    void OnEnable() override;

 private:
    void Redraw();
    void Buy();

    std::string _productId, _textKey;
    bool _available = true;
};
