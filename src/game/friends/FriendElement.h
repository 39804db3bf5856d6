#pragma once

#include <functional>
#include <memory>

#include "engine/Object.h"
#include "game/ui/UIUtils.h"
#include "records/Social.h"

// The card of one player, used wherever players are shown: <FriendCard/>.
class FriendElement final : public Component {
 public:
    std::function<void(FriendElement&)> Click;

    void Init(std::int64_t shortUid, std::shared_ptr<Net::AuthResponse::Friend> data);
    void InitSelf();  // the player's own card
    std::int64_t ShortUid() const { return _shortUid; }
    const std::shared_ptr<Net::AuthResponse::Friend>& Friend() const { return _friend; }

    void Awake() override;

 private:
    void UpdateSeasonLogo();

    std::int64_t _shortUid = 0;
    std::shared_ptr<Net::AuthResponse::Friend> _friend;
};

// A player's card with buttons to visit them, to send or accept a friend request, and to refuse one: <FriendPanel/>. The
// callbacks get the button's position on the screen.
class FriendPanelElement final : public Component {
 public:
    using Call = std::function<void(FriendElement& card, Vec2 position)>;
    Call FriendVisitClick, FriendAddClick, FriendDismissClick;

    void Init(std::int64_t shortUid, std::shared_ptr<Net::AuthResponse::Friend> data);
    void FriendVisitSetEnable(bool enable);  // this and the next one stay grey until the player has the level for visits
    void FriendAddSetEnable(bool enable);
    void FriendDismissSetVisibility(bool visible);
    FriendElement& Card() const;
    bool IsLeaving() const { return _leaving; }  // a button was tapped, and its callback follows after a short animation

    void Awake() override;

 private:
    bool IsTooEarly(std::string_view button) const;
    void ButtonFriendAdd_Click();
    void ShrinkThen(std::string_view button, const Call& call);

    bool _leaving = false;
};
