#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Vector.h"
#include "game/core/Singleton.h"
#include "game/shop/BaseStore.h"

// The way to everything that costs real money. What became of a purchase arrives as events: E_IAPPurchaseBlock when it begins,
// E_IAPPurchaseComplete or ...Failed, and E_IAPPurchaseUnblock at its end. Whoever sells by a button takes a StoreButton.
class MultiStoreManager final : public Singleton<MultiStoreManager> {
 public:
    void Init();  // on every start, once the configuration is there
    bool IsInited() const { return _inited; }
    static std::string_view WhyClosed();                       // the key of what the player is told until then
    std::string GetPrice(const std::string& productId) const;  // empty: cannot be bought
    const BaseStore::MultiPrice* GetSeparatePrice(const std::string& productId) const;

    // By the id under which the store sells it (SaleUtils::GetStoreId). What arrives flies from that place of the screen.
    void TryBuy(const std::string& productId, Vec3 rewardPosition);

    std::vector<std::string> BlockedContent;  // ids of the purchases under way

    // For a page that sells the game's things itself (WebStore.h): before the first Init. It tells the store what happens there.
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

void TellOfPurchase(std::string_view key);  // a short text in the middle of the main screen
