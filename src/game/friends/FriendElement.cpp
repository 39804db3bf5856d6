#include "game/friends/FriendElement.h"

#include "engine/Tween.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/ErrorWindows.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/friends/FriendUtils.h"
#include "game/map/GameUI.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Progress.h"
#include "rules/Friends.h"
#include "rules/PlayerIds.h"
#include "rules/Seasons.h"

// ---- the card

void FriendElement::Awake() {
    if (auto* button = Host().Get<Button>())
        button->OnClick.Listen(*this, [this] {
            if (Click) Click(*this);
        });
}

void FriendElement::Init(std::int64_t shortUid, std::shared_ptr<Net::AuthResponse::Friend> data) {
    _shortUid = shortUid;
    _friend = std::move(data);
    const auto& shown = FarmOnScreen().player;
    const bool isHere = shortUid == shown.ShortUid;
    Host().Need<Label>("Name").SetText(EscapeTags(ProjectUtils::GetUserName(shortUid, isHere ? shown.Name : _friend->Name)));
    Host().Need<Label>("Level").SetText(isHere ? shown.Level : _friend->Level);
    // Only players who may visit see the icon, as the gift has to be fetched on the friend's farm.
    Host().Need("GiftIcon").SetActive(_friend->Gift && FriendUtils::MayVisit(MyFarm()));
    Host().Need("FbIcon").SetActive(_friend->FbFriend);
    Host().Need("SleepIcon").SetActive(_friend->Inactive);
    Host().Need<Image>("Avatar").SetSprite(UIUtils::AvatarOf(shortUid));
    UpdateSeasonLogo();
    Host().SetActive(true);
}

void FriendElement::InitSelf() {
    const auto& me = MyFarm().player;
    auto look = std::make_shared<Net::AuthResponse::Friend>();
    look->Name = me.Name;
    look->Level = me.Level;
    look->SeasonPass = me.Season && me.Season->SeasonPass;
    Init(me.ShortUid, std::move(look));
}

void FriendElement::UpdateSeasonLogo() {
    const auto* season = SeasonUtils::GetActiveSeasonData(MyFarm());
    const bool shown = _friend->SeasonPass && season && !season->DesignId.empty();
    Image& logo = Host().Need<Image>("SeasonPass");
    logo.Host().SetActive(shown);
    if (shown) logo.SetSprite(Objects::Factory::Instance().GetSeasonLogo(season->DesignId + "_shop"));
}

// ---- the card with buttons

namespace {
void Enable(Object& button, bool enable) {
    button.Get<Button>()->Interactable = enable;
    // Below the level for visits the button is only grey: a tap on it shows the needed level.
    button.Get<UIEffect>()->Factor = enable && FriendUtils::MayVisit(MyFarm()) ? 0 : 1;
}
}  // namespace

FriendElement& FriendPanelElement::Card() const { return Host().Need<FriendElement>("Card"); }

void FriendPanelElement::Awake() {
    Host().Need<Button>("ButtonVisit").OnClick.Listen(*this, [this] {
        if (!IsTooEarly("ButtonVisit") && FriendVisitClick)
            FriendVisitClick(Card(), Host().Need("ButtonVisit").Rect->OnScreen().Center());
    });
    Host().Need<Button>("ButtonAdd").OnClick.Listen(*this, [this] { ButtonFriendAdd_Click(); });
    Host().Need<Button>("ButtonDismiss").OnClick.Listen(*this, [this] { ShrinkThen("ButtonDismiss", FriendDismissClick); });
}

void FriendPanelElement::Init(std::int64_t shortUid, std::shared_ptr<Net::AuthResponse::Friend> data) {
    Tweens::Kill(Host());
    _leaving = false;
    Host().Name = ProjectUtils::GetShortStringID(shortUid);  // so that it can be found by name
    Card().Init(shortUid, std::move(data));
    Host().SetActive(true);
    Host().SetScale(1);
}

// Visits and friend requests need a level. Returns true when it isn't reached, and shows the needed level at the button.
bool FriendPanelElement::IsTooEarly(std::string_view button) const {
    if (FriendUtils::MayVisit(MyFarm())) return false;
    const std::string level = std::to_string(ProjectUtils::GetConstLong("friendsVisitMinLevel"));
    GameUI::Tell(Host().Need(button).Rect->OnScreen().Center(), LocalizeManager::Get("produce.needLevel", {{"level", level}}));
    return true;
}

void FriendPanelElement::FriendVisitSetEnable(bool enable) { Enable(Host().Need("ButtonVisit"), enable); }
void FriendPanelElement::FriendAddSetEnable(bool enable) { Enable(Host().Need("ButtonAdd"), enable); }
void FriendPanelElement::FriendDismissSetVisibility(bool visible) { Host().Need("ButtonDismiss").SetActive(visible); }

void FriendPanelElement::ButtonFriendAdd_Click() {
    if (IsTooEarly("ButtonAdd")) return;
    const Farm farm = MyFarm();
    const auto& asked = farm.player.Friends->Outgoing;
    if (!FriendUtils::MayAskAnother(farm)) {
        if (ErrorWindows::Error) ErrorWindows::Error([] { return LocalizeManager::Get("friend.requestLimitExceeded"); });
    } else if (FriendUtils::IsFriendsLimitReached()) {
        if (auto* dialog = DialogSystem::Get<DialogInfo>()) dialog->Activate("friends.limit", "confirm.ok");
    } else if (const auto waiting = asked.find(Card().ShortUid()); waiting != asked.end()) {
        const std::int64_t left = std::max<std::int64_t>(0, waiting->second->Expire - GameClock::NowAtHome());
        GameUI::Tell(Host().Need("ButtonAdd").Rect->OnScreen().Center(), ProjectUtils::ParseTimeGood(left, true));
    } else {
        ShrinkThen("ButtonAdd", FriendAddClick);
    }
}

void FriendPanelElement::ShrinkThen(std::string_view button, const Call& call) {
    if (_leaving) return;
    const Vec2 position = Host().Need(button).Rect->OnScreen().Center();
    _leaving = true;
    ScaleTo(Host(), 0, 0.2f).OnComplete([this, call, position] {
        _leaving = false;
        if (call) call(Card(), position);
    });
}

template Component& AddNamed<FriendElement>(Object&);
template Component& AddNamed<FriendPanelElement>(Object&);
