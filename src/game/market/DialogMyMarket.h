#pragma once

#include <set>
#include <vector>

#include "game/core/TickTimer.h"
#include "game/ui/Dialog.h"
#include "records/Social.h"

class FriendMarketElement;
class MyMarketElement;

// The window of a market stall: the player's own with its two rows, or a friend's with what they sell to friends. Arrows switch
// between all friends who sell something and the player's own stall.
class DialogMyMarket final : public Dialog {
 public:
    void Activate(std::int64_t shortUid);  // opens this friend's stall; for any other id the player's own
    void RedrawMarkets();                  // call it when somebody has bought something
    void TryUpdateMarkets();               // called after a change and once a second; loads the stall again when a sale has ended
    void RemoveMarketFromUpdate(std::int64_t id) { _updatedMarkets.erase(id); }
    void ReInit();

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
    void FindSellers(std::int64_t shown);  // fills _friends from the friends' lists that the game has loaded
    void OnFriendsUpdate();
    void LoadFriends();
    std::int64_t SellerBeside(int step) const;  // the seller that many steps away in the list
    void ChooseSeller(std::int64_t seller);     // shows their stall, once it has been loaded
    void LoadChosen();
    void ShowChosen();
    void RedrawFriendButton();
    void ReInitRow(std::string_view list, bool forFriends, std::vector<MyMarketElement*>& cards);
    void ReInitFriend();
    void RedrawHint();  // shows how to buy, while there is something to buy

    bool _waitResponse = false;
    std::vector<MyMarketElement*> _elementsForRadio, _elementsForFriend;
    std::vector<FriendMarketElement*> _elementsFriendForFriends;
    std::set<std::int64_t> _updatedMarkets;  // slots whose sale has ended and for which the stall was loaded again
    std::vector<Seller> _friends;            // everybody whose stall can be shown; the last is the player
    std::size_t _currentIndex = 0;
    std::int64_t _chosen = 0;  // the seller whose stall the player wants to see; it may still be loading
    std::int64_t _friendsLoadedAt = 0;
    double _loadingSince = 0;  // real time
    Net::Markets::Markets _currentFriendMarkets;
    TickTimer _timer{1000};
};
