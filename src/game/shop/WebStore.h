#pragma once

#include <map>

#include "base/RawJson.h"
#include "game/shop/BaseStore.h"
#include "records/Consum.h"

// A page around the game that sells the game's things itself, and tells of it in JSON. Nothing is handed over before the game
// server has accepted a payment, and what cannot be read is no payment. The phone's game has no such page; whoever brings the
// game into one passes this store to MultiStoreManager::SellBy.
class WebStore final : public BaseStore {
 public:
    using Record = Dictionary<RawJson>;
    struct Host;                               // what a page calls things, and how its payments reach the server
    explicit WebStore(std::string_view host);  // "ya", "fb", "connector" or "ok"

    void Init(const std::string& catalogue) override;  // empty: it will come later
    bool TryBuy(const std::string& productId) override;
    const MultiPrice* GetSeparatePrice(const std::string& productId) const override;
    void TryBuyComplete(const std::string& data) override;     // one purchase
    void ProccessPurchased(const std::string& data) override;  // those that were paid earlier

 private:
    void CompletePurchase(const Record& purchase);

    const Host& _host;
    std::map<std::string, MultiPrice> _products;
    std::string _buying;  // what the player began to buy last
    bool _restore = true;
};
