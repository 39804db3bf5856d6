#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/Routine.h"
#include "game/shop/BaseStore.h"
#include "records/AppStore.h"

// The phone's app store. A purchase stays pending there until the game server has accepted it. If the game ends before that,
// the purchase is sent again on the next start.
class PhoneStore final : public BaseStore {
 public:
    void Init(const std::string& catalogue) override;
    bool TryBuy(const std::string& productId) override;
    const MultiPrice* GetSeparatePrice(const std::string& productId) const override;

 private:
    struct Sending;
    Routine AskForCatalogue();
    void DeliverPending();
    void OnTransactionComplete(const AppStore::Purchase& purchase);
    void SendPurchaseToServer(const std::shared_ptr<Sending>& sending);
    void Confirm(const AppStore::Purchase& purchase);
    void Accepted(Sending& sending);
    void Refused(const std::shared_ptr<Sending>& sending, std::int32_t code);
    void TellOfDelay(const std::string& token) const;
    void Report(const Sending& sending) const;

    struct Product {
        AppStore::Article Article;
        MultiPrice Price;
    };
    std::map<std::string, Product> _products;
    std::set<std::string> _delivered;  // tokens of the purchases whose goods have arrived
    bool _asking = false;
    bool _restore = true;  // the player hasn't started a purchase since the last Init
};
