#include <algorithm>

#include "base/EnumerableEx.h"
#include "engine/ui/Templates.h"
#include "engine/ui/TextField.h"
#include "game/core/ErrorWindows.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ServerEvents.h"
#include "game/friends/FriendElement.h"
#include "game/friends/FriendUtils.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/ui/Dialog.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "rules/PlayerIds.h"

// The window to find friends: by the id of their farm, among players who have sent a request, and among some active players.
class DialogAddFriends final : public Dialog {
 public:
    void Awake() override {
        auto& input = Need<TextField>("InputId");
        input.OnValueChanged.Listen(*this, [this](const std::string& text) { InputIdOnValueChanged(text); });
        input.OnSubmit.Listen(*this, [this](const std::string&) { ButtonSearch_Click(); });
        OnClick("ButtonSearch", [this] { ButtonSearch_Click(); });
        _found = Need<FriendPanelElement>("FoundFriendElement");  // kept, because Init renames the object
        FriendPanelElement& found = *_found;
        found.FriendAddClick = [this](FriendElement& card, Vec2 at) { FriendAddClick(card, at), ShowSearch(); };
        found.FriendDismissClick = [this](FriendElement&, Vec2) { ShowSearch(); };
        found.FriendVisitClick = Visit;
        _expireTimer.Add<&DialogAddFriends::CheckIncomingExpire>(this);
        SetText("Mine", ProjectUtils::GetShortStringID(MyFarm().player.ShortUid));
    }

    void OnEnable() override {
        ShowSearch();
        _expireTimer.Start();
        for (const char* list : {"ActiveUsers", "RequestUsers"}) SetActive(list, false);
        EventManager::AddListener<SE_IncomingFriendRequest, &DialogAddFriends::AskForLists>(this, WhileShown);
        AskForLists();
    }
    void Update() override { _expireTimer.Tick(); }

 private:
    void AskForLists() {
        FriendUtils::GetFriends(Alive(this, [this] {
            if (Need("ActiveUsers").ActiveSelf()) return RedrawAtRest();
            for (const char* list : {"ActiveUsers", "RequestUsers"}) SetActive(list, true);
            Redraw();
        }));
    }

    using Friend = Net::AuthResponse::Friend;
    static constexpr std::size_t kShown = 4;  // in each list

    static void Visit(FriendElement& card, Vec2) {
        if (const Ref<Game> game = Game::Here()) game->GotoFriend(card.ShortUid());
    }

    // ---- the search

    void ShowSearch() {
        SetActive("NotFound", false);
        SetActive("FoundFriendContent", false);
        SetActive("SearchContent", true);
        SetActive("DescriptionText", true);
        SetKey("DescriptionText", "friend.find.desc");
        Need<TextField>("InputId").SetText("");
        Need<UIEffect>("ButtonSearch").Factor = 1;
    }

    void InputIdOnValueChanged(const std::string& text) {
        if (Need("NotFound").ActiveSelf() && !text.empty()) SetActive("NotFound", false), SetActive("DescriptionText", true);
        std::string id;
        for (char letter : text) {
            if (letter >= 'a' && letter <= 'z') letter = char(letter - 'a' + 'A');
            if (ProjectUtils::GetShortUid({&letter, 1}) >= 0) id += letter;
        }
        if (id != text) Need<TextField>("InputId").SetText(id, false);
        Need<UIEffect>("ButtonSearch").Factor = id.empty() ? 1 : 0;
    }

    void ButtonSearch_Click() {
        auto& input = Need<TextField>("InputId");
        if (input.Text().empty()) return;
        const std::int64_t seq = ProjectUtils::GetShortUid(input.Text());
        if (seq < 0) {
            if (ErrorWindows::Error) ErrorWindows::Error([] { return LocalizeManager::Get("friend.errorFriendId"); });
            return;
        }
        input.SetText("");
        SetActive("FoundFriendContent", false);
        AskForLists();  // that player may have refused a request meanwhile
        FriendUtils::GetFriendInfo(
            seq, StillOpen(this, [this, seq](const std::shared_ptr<Net::FriendInfo::FriendInfo>& info) { ShowFound(seq, info); }),
            Alive(this, [this] { Redraw(); }));
    }

    void ShowFound(std::int64_t seq, const std::shared_ptr<Net::FriendInfo::FriendInfo>& info) {
        SetActive("SearchContent", !info);
        SetActive("FoundFriendContent", bool(info));
        SetActive("DescriptionText", bool(info));
        SetActive("NotFound", !info);
        if (!info) return;
        const Farm farm = MyFarm();
        const auto& lists = farm.player.Friends;
        const bool isMe = seq == farm.player.ShortUid, isFriend = lists->List.contains(seq),
                   isAsked = lists->Outgoing.contains(seq);
        SetKey("DescriptionText", isMe       ? "friend.findResult.self"
                                  : isFriend ? "friend.findResult.friend"
                                  : isAsked  ? "friend.findResult.asked"
                                             : "friend.findResult.desc");
        FriendPanelElement& panel = *_found;
        panel.Init(seq, Look(info->Name, info->Level));
        panel.FriendAddSetEnable(!isMe && !isFriend && !isAsked);
        panel.FriendVisitSetEnable(!isMe);
    }

    static std::shared_ptr<Friend> Look(const std::string& name, std::int64_t level) {
        auto look = std::make_shared<Friend>();
        look->Name = name;
        look->Level = level;
        return look;
    }

    // ---- the lists

    // Does nothing while a card shrinks after a tap: its request follows, and everything is redrawn after the answer.
    void Redraw() {
        for (const auto* list : {&_activeUsersElements, &_requestUsersElements})
            if (std::ranges::any_of(*list, &FriendPanelElement::IsLeaving)) return;
        RedrawActiveUsers();
        RedrawRequestUsers();
    }

    void RedrawAtRest() {
        AtRest("Redraw", [this] { Redraw(); });
    }

    // Shows them in a random order, which stays the same until none of them is left.
    void RedrawActiveUsers() {
        const auto& lists = MyFarm().player.Friends;
        std::erase_if(_activeUsers, [&](std::int64_t seq) { return !lists->Active.contains(seq); });
        if (_activeUsers.empty()) {
            for (const auto& [seq, look] : lists->Active) _activeUsers.push_back(seq);
            _activeUsers = EnumerableEx::Shuffle(std::move(_activeUsers));
        }
        std::vector<std::pair<std::int64_t, std::shared_ptr<Friend>>> shown;
        for (const std::int64_t seq : _activeUsers)
            if (!lists->Outgoing.contains(seq) && !lists->List.contains(seq)) shown.emplace_back(seq, lists->Active.at(seq));
        Fill("ActiveUsers", _activeUsersElements, shown, false);
    }

    void RedrawRequestUsers() {
        std::vector<std::pair<std::int64_t, std::shared_ptr<Friend>>> shown;
        for (const auto& [seq, asks] : MyFarm().player.Friends->Incoming) shown.emplace_back(seq, Look(asks->Name, asks->Level));
        Fill("RequestUsers", _requestUsersElements, shown, true);
    }

    void Fill(std::string_view list, std::vector<FriendPanelElement*>& panels,
              const std::vector<std::pair<std::int64_t, std::shared_ptr<Friend>>>& players, bool haveAsked) {
        while (panels.size() < kShown) {
            panels.push_back(Templates::Make("FriendPanel", &Need(list))->Get<FriendPanelElement>());
            FriendPanelElement& panel = *panels.back();
            panel.FriendVisitClick = Visit;
            panel.FriendAddClick = [this](FriendElement& card, Vec2 at) { FriendAddClick(card, at); };
            panel.FriendDismissClick = [this](FriendElement& card, Vec2) { FriendDismissClick(card); };
        }
        for (std::size_t i = 0; i < kShown; ++i) {
            panels[i]->Host().SetActive(i < players.size());
            if (i >= players.size()) continue;
            panels[i]->Init(players[i].first, players[i].second);
            panels[i]->FriendDismissSetVisibility(haveAsked);
            panels[i]->FriendAddSetEnable(true);
            panels[i]->FriendVisitSetEnable(true);
        }
        SetActive(std::string(list) + "None", players.empty());
    }

    void FriendAddClick(FriendElement& card, Vec2 at) {
        FriendUtils::AddRequest(
            card.ShortUid(),
            Alive(this,
                  [this, at](bool areFriends) {
                      GameUI::Tell(at, LocalizeManager::Get(areFriends ? "friend.acceptRequest" : "friend.sendRequest"));
                      RedrawAtRest();
                  }),
            Alive(this, [this] { Redraw(); }));
    }
    void FriendDismissClick(FriendElement& card) {
        const Callback<> redraw = Alive(this, [this] { RedrawAtRest(); });
        FriendUtils::RemoveRequest(card.ShortUid(), redraw, redraw);
    }

    void CheckIncomingExpire() {
        const std::int64_t now = GameClock::Now();
        if (std::erase_if(MyFarm().player.Friends->Incoming, [now](const auto& one) { return one.second->Expire <= now; }) > 0)
            RedrawAtRest();
    }

    std::vector<FriendPanelElement*> _activeUsersElements, _requestUsersElements;
    std::vector<std::int64_t> _activeUsers;
    Ref<FriendPanelElement> _found;
    TickTimer _expireTimer{1000};
};

template Component& AddNamed<DialogAddFriends>(Object&);
