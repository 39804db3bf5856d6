#pragma once

#include <map>

#include "base/RawJson.h"
#include "game/shop/BaseStore.h"
#include "records/Consum.h"

// The store of a web page that contains the game and sells its goods. The page reports purchases as JSON. The player gets the
// goods only after the game server has accepted the payment; a purchase that can't be read counts as failed. The phone's game
// doesn't use this class. A program that puts the game into a page passes it to MultiStoreManager::SellBy.
class WebStore final : public BaseStore {
 public:
    using Record = Dictionary<RawJson>;
    struct Host;                               // one page's JSON keys, and the request that reports its payments to the server
    explicit WebStore(std::string_view host);  // "ya", "fb", "connector" or "ok"

    void Init(const std::string& catalogue) override;  // empty: the page sends it later
    bool TryBuy(const std::string& productId) override;
    const MultiPrice* GetSeparatePrice(const std::string& productId) const override;
    void TryBuyComplete(const std::string& data) override;     // one purchase
    void ProccessPurchased(const std::string& data) override;  // those that were paid earlier

 private:
    void CompletePurchase(const Record& purchase);

    const Host& _host;
    std::map<std::string, MultiPrice> _products;
    std::string _buying;  // id of the purchase that the player started last
    bool _restore = true;
};
