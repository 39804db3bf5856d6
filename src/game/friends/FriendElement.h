#pragma once

#include <functional>
#include <memory>

#include "engine/Object.h"
#include "game/ui/UIUtils.h"
#include "records/Social.h"

struct E_BuildingRemove;

// The card of one player: <FriendCard/>. Wherever players are shown to each other, this is how they look.
class FriendElement final : public Component {
 public:
    std::function<void(FriendElement&)> Click;

    void Init(std::int64_t shortUid, std::shared_ptr<Net::AuthResponse::Friend> data);
    void InitSelf();  // the player's own
    std::int64_t ShortUid() const { return _shortUid; }
    const std::shared_ptr<Net::AuthResponse::Friend>& Friend() const { return _friend; }

    void Awake() override;

 private:
    void UpdateSeasonLogo();
    void OnBuildingRemove(const E_BuildingRemove& event);

    std::int64_t _shortUid = 0;
    std::shared_ptr<Net::AuthResponse::Friend> _friend;
};

// A card with buttons to visit the player, to ask or accept him, and to dismiss him: <FriendPanel/>. Its callbacks get the place
// on the screen where the button stood.
class FriendPanelElement final : public Component {
 public:
    using Call = std::function<void(FriendElement& card, Vec2 position)>;
    Call FriendVisitClick, FriendAddClick, FriendDismissClick;

    void Init(std::int64_t shortUid, std::shared_ptr<Net::AuthResponse::Friend> data);
    void FriendVisitSetEnable(bool enable);  // both also need the player's level
    void FriendAddSetEnable(bool enable);
    void FriendDismissSetVisibility(bool visible);
    FriendElement& Card() const;
    bool IsLeaving() const { return _leaving; }  // a button was pressed, and its callback comes at once

    void Awake() override;

 private:
    bool IsTooEarly(std::string_view button) const;
    void ButtonFriendAdd_Click();
    void ShrinkThen(std::string_view button, const Call& call);

    bool _leaving = false;
};
