#pragma once

#include <cstdint>
#include <vector>

#include "engine/Object.h"
#include "game/core/Callback.h"
#include "game/core/TickTimer.h"
#include "game/map/GameMode.h"

class FriendElement;
struct E_DialogClose;
struct E_DialogOpen;
struct E_PanelOpen;
struct SE_ChatRequestDone;
struct SE_FriendAdded;
struct SE_FriendRemoved;
struct SE_IncomingChatMessages;

// The friends button on the main screen, and the row of cards that slides out of it. A visit to a friend doesn't change whether
// the row is open, its tab and its scroll position.
class MenuFriends final : public Component {
 public:
    bool Active() const { return _active; }  // the player has the level for it
    void SwitchState();                      // opens or closes the row
    void Redraw();
    void HideFriendContextMenu();
    void SelectElement(FriendElement& card);

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

 private:
    void Init();
    Object& Cards() const;
    void RefreshLists(Callback<> done);
    void Slide(bool open);
    void PlacePanel(float share);  // 0: hidden, 1: out
    void TabSetState(bool giftOnly);
    void UpdateIndicatorState();
    void UpdateGiftMailIndicator();
    void CheckFriendRequests();
    void SeeRequests();
    void AskForMail();
    void ShowWaiting();
    void ShowMode();
    void FitCards();
    void ShowChat(bool shown);

    void ButtonFriends_Click();
    void ButtonAddFriend_Click();
    void ButtonVisitFriend_Click();
    void ButtonFriendMarket_Click();
    void ButtonDeleteFriend_Click();
    void ButtonGiftMail_Click();
    void ButtonShortUid_Click();

    void OnChangeLevel();
    void OnFriendsUpdate();
    void OnStartNewDay();
    void OnIncomingRequest();
    void OnFriendAdded(const SE_FriendAdded& event);
    void OnFriendRemoved(const SE_FriendRemoved& event);
    void OnNewMessage();
    void OnIncomingMessage(const SE_IncomingChatMessages& event);
    void OnChatRequestDone(const SE_ChatRequestDone& event);
    void OnDialogOpen(const E_DialogOpen& event);
    void OnDialogClose(const E_DialogClose& event);
    void OnPanelOpen(const E_PanelOpen& event);

    std::vector<FriendElement*> _elementsMore5;  // the cards of all friends, however many; created once and reused
    Ref<FriendElement> _selectedElement;
    TickTimer _timerRedrawWaitResponse{100}, _mailTimer{60000};
    std::int64_t _lastRequestFriendsTime = 0, _lastRequestExpire = 0;  // server seconds
    double _waitsSince = -1;  // real time since when the lists are being loaded; below 0: they aren't
    float _share = 0;
    GameMode _gameMode = GameMode::Normal;
    bool _active = false, _open = false, _friendListGiftOnly = false;
};
