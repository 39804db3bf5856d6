#pragma once

#include <set>
#include <vector>

#include "game/core/TickTimer.h"
#include "game/ui/Dialog.h"
#include "records/Social.h"

class FriendMarketElement;
class MyMarketElement;

// A stall: the player's own with its two rows, or what a friend sells to his friends. Arrows lead around to all friends who sell
// something, and home again.
class DialogMyMarket final : public Dialog {
 public:
    void Activate(std::int64_t shortUid);  // opens it at the stall of this player; at the own one when he is no friend
    void RedrawMarkets();                  // somebody has bought something
    void TryUpdateMarkets();               // after a change, and once a second: asks anew when a sale has ended
    void RemoveMarketFromUpdate(std::int64_t id) { _updatedMarkets.erase(id); }
    void ReInit();
    bool WaitResponse() const { return _waitResponse; }

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

 private:
    struct Seller {
        std::int64_t shortUid;
        std::shared_ptr<Net::AuthResponse::Friend> look;
    };
    bool IsOwn() const;
    void FindSellers(std::int64_t shown);  // among the friends, as far as the game has heard
    void OnFriendsUpdate();
    void AskWhoSells();
    std::int64_t Beside(int step) const;  // whose stall comes before or after
    void Want(std::int64_t seller);
    void Ask();
    void ShowWanted();
    void RedrawFriendButton();
    void ReInitRow(std::string_view list, bool forFriends, std::vector<MyMarketElement*>& cards);
    void ReInitFriend();
    void RedrawHint();  // only while there is something to buy

    bool _waitResponse = false;
    std::vector<MyMarketElement*> _elementsForRadio, _elementsForFriend;
    std::vector<FriendMarketElement*> _elementsFriendForFriends;
    std::set<std::int64_t> _updatedMarkets;  // slots whose end was heard of
    std::vector<Seller> _friends;            // whose stalls can be shown; the last is the player
    std::size_t _currentIndex = 0;
    std::int64_t _wanted = 0;  // the stall that was asked for last
    std::int64_t _askedWhoSellsAt = 0;
    double _askedAt = 0;  // real time
    Net::Markets::Markets _currentFriendMarkets;
    TickTimer _timer{1000};
};
