#pragma once

#include <vector>

#include "game/core/TickTimer.h"
#include "game/friends/MessageUtils.h"

class FriendChatPanelElement;

// The chat with all friends, shown beside their cards.
class MenuFriendChat final : public Component {
 public:
    void Redraw();
    void RedrawNewMessage(bool nowOpened = false);  // also scrolls to the newest message

    void Awake() override;
    void Start() override;
    void OnEnable() override;
    void Update() override { _timer.Tick(); }

 private:
    void ShareProduct(const MessageUtils::Message& message);
    void ShareProductComplete(const MessageUtils::Message& message);
    void OneSecondUpdate();
    void ShowStickers(bool shown);
    void SendSticker(const std::string& id, Vec2 at);

    std::vector<FriendChatPanelElement*> _elements;  // created once and reused
    TickTimer _timer{1000};
    bool _waitResponse = false;
};
