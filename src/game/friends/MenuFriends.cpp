#include "game/friends/MenuFriends.h"

#include <algorithm>
#include <utility>

#include "engine/Device.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollRect.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ServerEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/friends/FriendElement.h"
#include "game/friends/FriendUtils.h"
#include "game/friends/MenuFriendChat.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/GoToRules.h"
#include "game/map/Windows.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Tooltip.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Friends.h"
#include "rules/PlayerIds.h"

namespace {

constexpr float kSlideSeconds = 0.3f, kChatSeconds = 0.1f;  // the row of cards slides; the chat grows and shrinks
constexpr float kStub = 46, kTabGap = 40;  // the visible part of the hidden panel; the gap between it and its tabs
constexpr float kNarrowest = 115, kNarrowestOnVisit = 215, kWidest = 410;
constexpr std::size_t kManyCards = 6;
constexpr std::int64_t kAskAgainAfter = 5;  // seconds
constexpr double kPatience = 0.5;           // seconds until the waiting sign appears

Global& The() { return *Global::Instance(); }

// When the newest friend request expires; 0 when there is none.
std::int64_t NewestRequest() {
    std::int64_t newest = 0;
    for (const auto& [seq, request] : MyFarm().player.Friends->Incoming) newest = std::max(newest, request->Expire);
    return newest;
}

bool MayOpen(GameMode mode) { return mode == GameMode::Normal || mode == GameMode::FastBuildingMove; }

}  // namespace

// ---- life -----------------------------------------------------------------------------------------------

void MenuFriends::Awake() {
    const auto click = [this](std::string_view name, void (MenuFriends::*method)()) {
        Host().Need<Button>(name).OnClick.Listen(*this, [this, method] { (this->*method)(); });
    };
    click("ButtonFriends", &MenuFriends::ButtonFriends_Click);
    click("ButtonDialogAddFriend", &MenuFriends::ButtonAddFriend_Click);
    click("ButtonVisitFriend", &MenuFriends::ButtonVisitFriend_Click);
    click("ButtonFriendMarket", &MenuFriends::ButtonFriendMarket_Click);
    click("ButtonFriendDelete", &MenuFriends::ButtonDeleteFriend_Click);
    click("ButtonGiftMail", &MenuFriends::ButtonGiftMail_Click);
    click("ButtonShortUid", &MenuFriends::ButtonShortUid_Click);
    Host().Need<Tabs>("TabContent").OnSelect.Listen(*this, [this](int tab) { TabSetState(tab == 1); });
    _timerRedrawWaitResponse.Add<&MenuFriends::ShowWaiting>(this);
    _timerRedrawWaitResponse.Start();
    _mailTimer.Add<&MenuFriends::AskForMail>(this);
    _mailTimer.Start();
    for (const char* hidden : {"WaitResponse", "FriendContextMenu", "ButtonGiftMail", "InfoUpdatedIcon", "ChatContent"})
        Host().Need(hidden).SetActive(false);
}

void MenuFriends::Start() {
    EventManager::AddListener<E_ChangeLevel, &MenuFriends::OnChangeLevel>(this);
    EventManager::AddListener<E_FriendsUpdate, &MenuFriends::OnFriendsUpdate>(this);
    EventManager::AddListener<E_GetFriendGiftOnMap, &MenuFriends::OnFriendsUpdate>(this);
    EventManager::AddListener<E_FriendsGetGiftMails, &MenuFriends::UpdateGiftMailIndicator>(this);
    EventManager::AddListener<E_FriendsGetGiftFromMail, &MenuFriends::UpdateGiftMailIndicator>(this);
    EventManager::AddListener<E_StartNewDayOnline, &MenuFriends::OnStartNewDay>(this);
    EventManager::AddListener<SE_IncomingFriendRequest, &MenuFriends::OnIncomingRequest>(this);
    EventManager::AddListener<&MenuFriends::OnFriendAdded>(this);
    EventManager::AddListener<&MenuFriends::OnFriendRemoved>(this);
    EventManager::AddListener<E_ReciveNewChatMessage, &MenuFriends::OnNewMessage>(this);
    EventManager::AddListener<&MenuFriends::OnIncomingMessage>(this);
    EventManager::AddListener<&MenuFriends::OnChatRequestDone>(this);
    EventManager::AddListener<&MenuFriends::OnDialogOpen>(this);
    EventManager::AddListener<&MenuFriends::OnDialogClose>(this);
    EventManager::AddListener<&MenuFriends::OnPanelOpen>(this);
    FriendUtils::IsNewRequest = false;
    PlacePanel(0);
    Host().Need<Label>("ShortUidText").SetText(ProjectUtils::GetShortStringID(MyFarm().player.ShortUid));
    if (const auto* data = DataStoreManager::Instance().Data()) _lastRequestExpire = data->LastFriendRequestExpireValue;
    OnChangeLevel();
}

void MenuFriends::OnChangeLevel() {
    constexpr std::string_view kFromLevel = "friendsPanelMinLevel";
    const bool shown = ProjectUtils::HasConst(kFromLevel) && MyFarm().player.Level >= ProjectUtils::GetConstLong(kFromLevel);
    Host().Need("Everything").SetActive(shown);
    shown && !_active ? Init() : Redraw();
}

void MenuFriends::Init() {
    _active = true;
    Host().Need("ButtonAddFriend").SetActive(!The().IsFriendFarm);
    if (The().FriendsListIsOpen) {
        _friendListGiftOnly = !The().FriendsTabIsOpen;
        Host().Need<Tabs>("TabContent").Select(_friendListGiftOnly ? 1 : 0, false);
        Invoke("reopen", 0.1f, [this] { SwitchState(); });
    }
    Redraw();
    if (The().FriendsListOffsetX != 0) Cards().Rect->SetAnchoredPosition({The().FriendsListOffsetX, 0});
    FriendUtils::GetFriends(Alive(this, [this] { CheckFriendRequests(); }));
    MessageUtils::ClearAllMessages();
    MessageUtils::GetMessages();
    AskForMail();
}

void MenuFriends::OnDestroy() {
    Global* global = Global::Existing();
    if (!global || !_active) return;
    global->FriendsListOffsetX = Cards().Rect->AnchoredPosition().x;
    global->FriendsTabIsOpen = !_friendListGiftOnly;
}

void MenuFriends::Update() {
    if (!_active) return;
    _timerRedrawWaitResponse.Tick();
    _mailTimer.Tick();
    const Ref<Game> game = The().Game;
    if (game && std::exchange(_gameMode, game->GameMode) != game->GameMode) ShowMode();
}

void MenuFriends::ShowMode() {
    const float grey = MayOpen(_gameMode) ? 0 : 1;
    Host().Need<UIEffect>("ButtonFriends").Factor = grey;
    Host().Need<UIEffect>("ButtonGiftMail").Factor = grey;
    if (!MayOpen(_gameMode) && _open) SwitchState();
}

// ---- the cards --------------------------------------------------------------------------------------------

Object& MenuFriends::Cards() const { return Host().Need("Cards").Need("Content"); }

void MenuFriends::Redraw() {
    if (!_active) return;
    const auto& lists = MyFarm().player.Friends;
    const std::int64_t chosen = _selectedElement ? _selectedElement->ShortUid() : 0;
    std::vector<std::pair<std::int64_t, std::shared_ptr<Net::AuthResponse::Friend>>> shown;
    for (const auto& one : lists->List)
        if (!_friendListGiftOnly || one.second->Gift) shown.push_back(one);
    std::stable_sort(shown.begin(), shown.end(), [](const auto& a, const auto& b) { return a.second->Level > b.second->Level; });

    Object& row = Cards();
    while (_elementsMore5.size() < shown.size()) {
        _elementsMore5.push_back(Templates::Make("FriendCard", &row)->Get<FriendElement>());
        _elementsMore5.back()->Click = [this](FriendElement& card) { SelectElement(card); };
    }
    for (std::size_t i = 0; i < _elementsMore5.size(); ++i) {
        FriendElement& card = *_elementsMore5[i];
        card.Host().SetActive(i < shown.size());
        if (i >= shown.size()) continue;
        card.Init(shown[i].first, shown[i].second);
        card.Host().Name = ProjectUtils::GetShortStringID(shown[i].first);  // so that it can be found by name
    }
    // The menu belongs to the friend whom this card showed before.
    if (_selectedElement && (!_selectedElement->Host().ActiveSelf() || _selectedElement->ShortUid() != chosen))
        HideFriendContextMenu();
    Host().Need("TabContent").SetActive(FriendUtils::MayVisit(MyFarm()));
    Host().Need("ContentNoGift").SetActive(_friendListGiftOnly && shown.empty());
    Host().Need("ContentNoFriends").SetActive(!_friendListGiftOnly && shown.empty());
    Host().Need("Requests").SetActive(!lists->Incoming.empty());
    Host().Need("Requests").Need<Label>("BadgeText").SetText(std::int64_t(lists->Incoming.size()));
}

void MenuFriends::TabSetState(bool giftOnly) {
    if (std::exchange(_friendListGiftOnly, giftOnly) == giftOnly) return;
    HideFriendContextMenu();
    Redraw();
    Slide(_open);
}

// ---- sliding ----------------------------------------------------------------------------------------------

void MenuFriends::PlacePanel(float share) {
    _share = share;
    Object& content = Host().Need("Content");
    Object& tabs = Host().Need("TabContent");
    const float hidden = std::abs(content.Rect->Width() - kStub), out = tabs.Rect->Width() + kTabGap;
    content.Rect->SetAnchoredPosition({hidden * (1 - share), content.Rect->AnchoredPosition().y});
    tabs.Rect->SetAnchoredPosition({kTabGap + tabs.Rect->Width() / 2 - out * share, tabs.Rect->AnchoredPosition().y});
    content.SetActive(share > 0);
}

void MenuFriends::SwitchState() {
    _open = The().FriendsListIsOpen = !_open;
    if (_open) MessageUtils::SeeAllMessages(), UpdateIndicatorState();
    Slide(_open);
}

void MenuFriends::FitCards() {
    UpdateLayout(Host());
    const float cards = Cards().Rect->Width(), room = Host().Need("ContentLimiter").Rect->Width();
    const auto shown = std::count_if(_elementsMore5.begin(), _elementsMore5.end(),
                                     [](const FriendElement* card) { return card->Host().ActiveSelf(); });
    const float most = std::size_t(shown) >= kManyCards ? kWidest : cards;
    auto& width = Host().Need("Cards").GetOrAdd<LayoutElement>().Preferred.x;
    width = std::max(The().IsFriendFarm ? kNarrowestOnVisit : kNarrowest, std::min({cards, room, most}));
    UpdateLayout(Host());
}

void MenuFriends::Slide(bool open) {
    EventManager::TriggerEvent(E_MenuFriendsAnimationScrollMenu{open});
    Host().Need("Content").SetActive(true);
    FitCards();
    const bool chatGoesFirst = !open && Host().Need("ChatContent").ActiveSelf();
    if (!open) HideFriendContextMenu(), ShowChat(false);
    Tweens::Kill(*this);
    auto& slide = ValueTo(*this, _share, open ? 1 : 0, kSlideSeconds, [this](float share) { PlacePanel(share); });
    slide.SetDelay(chatGoesFirst ? kChatSeconds : 0).OnComplete([this, open] {
        Redraw();
        if (open && MessageUtils::IsChatAvailable()) ShowChat(true);
        EventManager::TriggerEvent(E_MenuFriendsSwitchState{open});
    });
}

void MenuFriends::ShowChat(bool shown) {
    Object& chat = Host().Need("ChatContent");
    if (chat.ActiveSelf() == shown) return;
    Tweens::Kill(chat);
    if (shown) chat.SetScale(0), chat.SetActive(true);
    ScaleTo(chat, shown ? 1 : 0, kChatSeconds).OnComplete([&chat, shown] { chat.SetActive(shown); });
}

void MenuFriends::RefreshLists(Callback<> done) {
    _waitsSince = Time::RealNow();
    const auto answered = [this] {
        _waitsSince = -1;
        ShowWaiting();
    };
    MessageUtils::GetMessages();  // if the machine has slept, it has missed new ones
    FriendUtils::GetFriends(Alive(this, [answered, done] { answered(), done(); }), Alive(this, answered));
}

void MenuFriends::ShowWaiting() {
    Host().Need("WaitResponse").SetActive(_waitsSince >= 0 && Time::RealNow() - _waitsSince >= kPatience);
}

// ---- one card is tapped --------------------------------------------------------------------------------------

void MenuFriends::HideFriendContextMenu() { Host().Need("FriendContextMenu").SetActive(false); }

void MenuFriends::SelectElement(FriendElement& card) {
    Object& menu = Host().Need("FriendContextMenu");
    const bool again = _selectedElement.Get() == &card && menu.ActiveSelf();
    _selectedElement = card;
    if (again || card.ShortUid() == FarmOnScreen().player.ShortUid) return HideFriendContextMenu();
    const bool mine = !The().IsFriendFarm;
    const bool mayVisit = FriendUtils::MayVisit(MyFarm());
    Host().Need("ButtonVisitFriend").SetActive(mayVisit);
    Host().Need("ButtonFriendDelete").SetActive(mine && !card.Friend()->FbFriend);
    Host().Need("ButtonFriendMarket").SetActive(mine && mayVisit && card.Friend()->Market && GoTo::Market);
    menu.SetActive(true);
    UpdateLayout(menu);
    const auto top = [](const Object& box, float share) {
        const Rect local = box.Rect->Local();
        return box.ToWorld()(Vec2{local.x + local.w * share, local.y + local.h});
    };
    Vec2 place = top(card.Host(), 0.5f);
    const Object& chat = Host().Need("ChatContent");
    if (chat.ActiveSelf()) place.x = std::min(place.x, top(chat, 0).x - (top(menu, 1).x - top(menu, 0).x) / 2);
    menu.SetWorldPosition({place, menu.WorldPosition().z});
}

void MenuFriends::ButtonVisitFriend_Click() {
    HideFriendContextMenu();
    if (_selectedElement && The().Game) The().Game->GotoFriend(_selectedElement->ShortUid());
}

void MenuFriends::ButtonFriendMarket_Click() {
    HideFriendContextMenu();
    if (!_selectedElement) return;
    if (BuildingUtils::GetBuildingByType("market")) return GoTo::Market(_selectedElement->ShortUid());
    const auto* market = MyFarm().config.FindBuild("market");
    if (!market) return;
    if (MyFarm().player.Level >= Buildings::NeededLevel(*market)) GoTo::Shop(*market);
    GoToRules::TellAtFinger("region.needBuild", {{"build", LocalizeManager::Get("builds.market")}});
}

void MenuFriends::ButtonDeleteFriend_Click() {
    HideFriendContextMenu();
    auto* dialog = DialogSystem::Get<DialogConfirm>();
    if (!_selectedElement || !dialog) return;
    const std::int64_t seq = _selectedElement->ShortUid();
    const std::string name = EscapeTags(ProjectUtils::GetUserName(seq, _selectedElement->Friend()->Name));
    const Callback<> redraw = Alive(this, [this] { Redraw(); });
    dialog->Activate(
        LocalizeManager::Get("friend.deleteFriendRequest", {{"name", name}}), "conf.yes", "conf.no",
        [seq, redraw](bool yes) {
            if (yes) FriendUtils::RemoveFriend(seq, redraw, redraw);
        },
        false, true);
}

// ---- buttons ----------------------------------------------------------------------------------------------

void MenuFriends::ButtonFriends_Click() {
    if (!_active || _waitsSince >= 0) return;
    if (!MayOpen(_gameMode)) {
        if (_open) SwitchState();
        return;
    }
    HideFriendContextMenu();
    if (_open) return SwitchState();
    ::Windows::ClosePanels();
    BuildingBehaviour::Deselect();  // so that a late reply doesn't open the building's panel
    const std::int64_t now = The().Time();
    if (now < _lastRequestFriendsTime + kAskAgainAfter) return SwitchState();
    _lastRequestFriendsTime = now;
    RefreshLists(Alive(this, [this] {
        if (MayOpen(_gameMode) && !::Windows::IsAnyOpen()) SwitchState();
    }));
}

void MenuFriends::ButtonAddFriend_Click() {
    if (The().IsFriendFarm) return;
    SeeRequests();
    HideFriendContextMenu();
    SwitchState();
    EventManager::TriggerEvent(E_MenuFriendsButtonAddFriendClick{});
    DialogSystem::Open("DialogAddFriends");
}

void MenuFriends::ButtonGiftMail_Click() {
    if (MayOpen(_gameMode)) MessageUtils::ShowNextMail();
}

void MenuFriends::ButtonShortUid_Click() {
    const std::string id = ProjectUtils::GetShortStringID(FarmOnScreen().player.ShortUid);
    Device::SetClipboard(id);
    GameUI::Tell(Host().Need("ButtonShortUid").Rect->OnScreen().Center(), LocalizeManager::Get("friend.copied", {{"id", id}}));
}

// ---- news ---------------------------------------------------------------------------------------------------

void MenuFriends::UpdateIndicatorState() {
    Host().Need("InfoUpdatedIcon").SetActive(FriendUtils::IsNewRequest || MessageUtils::IsNewMessage());
}

void MenuFriends::AskForMail() {
    if (!The().IsFriendFarm) MessageUtils::GetGiftMails();
}

void MenuFriends::UpdateGiftMailIndicator() {
    if (The().IsFriendFarm) return;
    const auto count = std::int64_t(MyFarm().player.GiftMails.size());
    Host().Need("ButtonGiftMail").SetActive(count > 0);
    Host().Need("ButtonGiftMail").Need<Label>("BadgeText").SetText(count);
}

void MenuFriends::CheckFriendRequests() {
    const std::int64_t newest = NewestRequest();
    if (newest == 0) return;
    FriendUtils::IsNewRequest = newest > _lastRequestExpire;
    _lastRequestExpire = std::max(newest, _lastRequestExpire);
    UpdateIndicatorState();
}

void MenuFriends::OnFriendsUpdate() {
    Redraw();
    UpdateIndicatorState();            // the new messages may have gone with their sender
    if (!_open || _share < 1) return;  // Slide does the rest when the row is fully open
    FitCards();
    PlacePanel(_share);
    ShowChat(MessageUtils::IsChatAvailable());
}
void MenuFriends::OnStartNewDay() {
    if (_open) RefreshLists(Alive(this, [this] { Redraw(); }));
}
void MenuFriends::OnIncomingRequest() {
    FriendUtils::IsNewRequest = true;
    UpdateIndicatorState();
}
void MenuFriends::OnFriendAdded(const SE_FriendAdded& event) {
    const auto accepted = FriendUtils::NoteAccepted(event.Seq);
    if (!_active || !accepted) return;
    const std::string name = EscapeTags(ProjectUtils::GetUserName(event.Seq, accepted->Name));
    GameUI::Tell(Host().Need("ButtonFriends").Rect->OnScreen().Center(),
                 LocalizeManager::Get("friend.accepted", {{"name", name}}));
}
void MenuFriends::OnFriendRemoved(const SE_FriendRemoved& event) {
    FriendUtils::RemoveUserFromFriends(event.Seq);
    EventManager::TriggerEvent(E_FriendsUpdate{});
}
void MenuFriends::OnNewMessage() {
    if (Host().Need("ChatContent").ActiveSelf()) Host().Need<MenuFriendChat>("ChatContent").RedrawNewMessage();
    UpdateIndicatorState();
}
// During a visit the chat can't be read, and at home all messages are loaded again.
void MenuFriends::OnIncomingMessage(const SE_IncomingChatMessages& event) {
    if (!The().IsFriendFarm) MessageUtils::AddMessage(event.Message);
}
void MenuFriends::OnChatRequestDone(const SE_ChatRequestDone& event) {
    MessageUtils::RemoveMessage(event.Message->Id);
    OnNewMessage();
}
// Loads new gifts before the player buys the season pass: a friend may have given it to them while the device slept.
void MenuFriends::OnDialogOpen(const E_DialogOpen& event) {
    if (event.DialogType == "DialogSeasonPass") AskForMail();
}
void MenuFriends::OnDialogClose(const E_DialogClose& event) {
    if (event.DialogType == "DialogAddFriends") SeeRequests();
}
// Closes the row when a panel opens, except for tooltips: they may belong to a card in this row.
void MenuFriends::OnPanelOpen(const E_PanelOpen& event) {
    if (_open && !dynamic_cast<const Tooltip*>(PanelSystem::Get(event.PanelType))) SwitchState();
}

// Marks all friend requests as seen.
void MenuFriends::SeeRequests() {
    _lastRequestExpire = NewestRequest();
    DataStoreManager::Remember([this](auto& data) { data.LastFriendRequestExpireValue = _lastRequestExpire; }, true);
    FriendUtils::IsNewRequest = false;
    UpdateIndicatorState();
}

template Component& AddNamed<MenuFriends>(Object&);
