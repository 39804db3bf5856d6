#pragma once

#include <memory>

#include "engine/Object.h"
#include "records/Social.h"

class DialogMyMarket;

// A slot of the player's own stall: empty, on sale or sold. Behind the last one stands the offer of one more.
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

    std::shared_ptr<Net::AuthResponse::Market> _market;  // none: one more is offered
    DialogMyMarket* _marketDialog = nullptr;
    bool _isAsked = false;  // the first of two taps
    bool _waitResponse = false, _isFriendMarketSlot = false;
};
