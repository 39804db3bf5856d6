#pragma once

#include <functional>
#include <memory>

#include "game/market/OfferElement.h"
#include "records/Social.h"

// The card of something that a friend sells. A tap buys it.
class FriendMarketElement final : public OfferElement {
 public:
    std::function<void()> NoSeller;  // called when the seller is no friend any more

    void Init(std::int64_t shortUid, std::shared_ptr<const Net::AuthResponse::Market> market);
    void OnClick() override;
    bool IsSold() const { return _sold; }

 private:
    bool NeedsLevel() const;
    void Redraw();

    std::int64_t _shortUid = 0;
    std::shared_ptr<const Net::AuthResponse::Market> _market;
    bool _sold = false, _waitResponse = false;
};
