#pragma once

#include <memory>

#include "engine/Object.h"
#include "records/Social.h"

class DialogMyMarket;

// The card of a slot in the player's own stall: empty, on sale or sold. The last card of a row sells another slot.
class MyMarketElement final : public Component {
 public:
    void Init(std::shared_ptr<Net::AuthResponse::Market> market, DialogMyMarket& dialog, bool forFriends);
    void Redraw();
    void Awake() override;

 private:
    void CreateSale();
    void CancelSale();
    void GetRevenue();
    void BuySaleSlot();
    void FadeBuyText(float to);
    void RedrawSlot();
    void RedrawNextSlot();

    std::shared_ptr<Net::AuthResponse::Market> _market;  // null: this card sells another slot
    DialogMyMarket* _marketDialog = nullptr;
    bool _isAsked = false;  // tapped once; the next tap buys the slot
    bool _waitResponse = false, _isFriendMarketSlot = false;
};
