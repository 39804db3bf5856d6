#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"
#include "game/core/Singleton.h"
#include "game/shop/BaseStore.h"

// Handles all purchases for real money. Events tell about each: E_IAPPurchaseBlock when it begins, then E_IAPPurchaseComplete
// or E_IAPPurchaseFailed, and E_IAPPurchaseUnblock at its end. For a button that sells something, use StoreButton.
class MultiStoreManager final : public Singleton<MultiStoreManager> {
 public:
    void Init();  // on every start, after the configuration has been loaded
    bool IsInited() const { return _inited; }
    static std::string_view WhyClosed();                       // text key: why nothing can be bought while IsInited is false
    std::string GetPrice(const std::string& productId) const;  // empty: cannot be bought
    const BaseStore::MultiPrice* GetSeparatePrice(const std::string& productId) const;

    // `productId` is the store's id (SaleUtils::GetStoreId). The goods fly from `rewardPosition` on the screen.
    void TryBuy(const std::string& productId, Vec3 rewardPosition);

    std::vector<std::string> BlockedContent;  // ids of the purchases under way

    // Replaces the phone's store by that of a web page (WebStore.h). Call it before the first Init. The page reports its
    // purchases to Store().
    void SellBy(std::unique_ptr<BaseStore> store);
    BaseStore* Store() const { return _storeCore.get(); }

 private:
    void PuchaseComplete(const std::string& productId, bool withCoin);
    void PurchaseFailed(const std::string& productId);
    void End(const std::string& productId, bool isComplete);

    std::unique_ptr<BaseStore> _storeCore;
    bool _inited = false;
    Vec3 _rewardPosition;
};

void TellOfPurchase(std::string_view key);  // shows a short text in the middle of the main screen
