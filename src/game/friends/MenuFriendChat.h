#pragma once

#include <vector>

#include "game/core/TickTimer.h"
#include "game/friends/MessageUtils.h"

class FriendChatPanelElement;

// The talk with all friends, beside their cards.
class MenuFriendChat final : public Component {
 public:
    void Redraw();
    void RedrawNewMessage();  // and shows the newest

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

    std::vector<FriendChatPanelElement*> _elements;  // made once, shown as needed
    TickTimer _timer{1000};
    bool _waitResponse = false;
};
