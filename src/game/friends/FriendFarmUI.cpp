#include "engine/draw/Screen.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Button.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/FriendElement.h"
#include "game/friends/FriendUtils.h"
#include "game/map/Building.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/MapGrid.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/GetterController.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "rules/PlayerIds.h"
#include "rules/Seasons.h"

// The part of the main screen for visits to another farm: its owner, buttons for friend requests, and the way home. Goods that
// the player gets there fly to the home button.
class FriendFarmUI final : public Component {
 public:
    void Awake() override {
        EventManager::AddListener<&FriendFarmUI::OnMovedAway>(this);
        const bool visits = Session::OnFriendFarm();
        Host().Need("Visit").SetActive(visits);
        if (!visits) return;
        const auto click = [this](std::string_view name, void (FriendFarmUI::*method)()) {
            Host().Need<Button>(name).OnClick.Listen(*this, [this, method] { (this->*method)(); });
        };
        Host().Need<Button>("ButtonHome").OnClick.Listen(*this, FriendUtils::GoHome);
        click("ButtonAskFriend", &FriendFarmUI::FriendAdd_Click);
        click("ButtonRequestApply", &FriendFarmUI::FriendAdd_Click);
        click("ButtonRequestDismiss", &FriendFarmUI::FriendDismiss_Click);
    }

    void Start() override {
        if (!Session::OnFriendFarm()) return;
        GetterController::AddDroppedItemGetter("friend", &Host().Need("ButtonHome"));
        EventManager::AddListener<E_GetFriendGiftOnMap, &FriendFarmUI::Redraw>(this);
        EventManager::AddListener<E_GridGenerated, &FriendFarmUI::Redraw>(this);
        EventManager::AddListener<E_FriendsUpdate, &FriendFarmUI::Redraw>(this);
        EventManager::AddListener<&FriendFarmUI::OnPassGiven>(this);
        Redraw();
    }

 private:
    static std::int64_t Owner() { return FarmOnScreen().player.ShortUid; }

    void OnMovedAway(const E_PlayerHasMovedAway& player) { FriendUtils::TellHasMovedAway(player.ShortUid); }

    void Redraw() {
        const auto& lists = MyFarm().player.Friends;
        const auto& owner = FarmOnScreen().player;
        const auto known = FriendUtils::TryGetFriendDataByShortUid(Owner());
        const auto findBox = [] { return BuildingUtils::GetBuildingByType("gift_box_1"); };
        Building* box = findBox();
        if (box && !known) box->LeaveMap(), box = nullptr;  // the friendship has ended during the visit
        const Ref<MapGrid>& map = Game::Here()->Map;
        if (!box && map && map->IsGenerated()) map->FriendGiftUpdate(), box = findBox();  // or it has begun
        auto look = std::make_shared<Net::AuthResponse::Friend>();
        look->Name = owner.Name;
        look->Level = owner.Level;
        if (known) {
            look->Gift = known->Gift && box;
            look->Inactive = known->Inactive && !box;
            look->FbFriend = known->FbFriend;
            look->SeasonPass = known->SeasonPass;
        }
        const bool hasAsked = !known && lists->Incoming.contains(Owner()), isAsked = !known && lists->Outgoing.contains(Owner());
        Host().Need<FriendElement>("FriendCard").Init(Owner(), look);
        Host().Need("ButtonAskFriend").SetActive(!known && !hasAsked && !isAsked);
        Host().Need("ButtonRequestApply").SetActive(hasAsked);
        Host().Need("ButtonRequestDismiss").SetActive(hasAsked);
        Host().Need("GiftHeader").SetActive(look->Gift);
        Host().Need("SleepHeader").SetActive(look->Inactive);
    }

    // The friend has the season pass as soon as it is paid for. Noting it here prevents that it is given twice.
    void OnPassGiven(const E_SeasonPassBuy& bought) {
        const auto& season = FarmOnScreen().player.Season;
        if (!season || bought.ProductId != SeasonUtils::BANK_DATA_SEASON_GIFT) return;
        season->SeasonPass = true;
        if (const auto known = FriendUtils::TryGetFriendDataByShortUid(Owner())) known->SeasonPass = true;
        EventManager::TriggerEvent(E_FriendsUpdate{});
        const std::string name = EscapeTags(ProjectUtils::GetUserName(Owner(), FarmOnScreen().player.Name));
        const std::string pass = LocalizeManager::Get("window.DialogSeason.pass");
        if (auto* dialog = DialogSystem::Get<DialogInfo>())
            dialog->Activate(LocalizeManager::Get("friends.buyBuild.info", {{"friend", name}, {"building", pass}}),
                             "friends.buyBuild.info.ok");
    }

    void FriendAdd_Click() {
        const auto tell = [this](bool areFriends) {
            // The text rises towards the owner's card.
            const Vec2 middle{float(Screen::Width()) / 2, float(Screen::Height()) / 2};
            GameUI::Tell(middle, LocalizeManager::Get(areFriends ? "friend.acceptRequest" : "friend.sendRequest"));
            Redraw();
        };
        FriendUtils::AddRequest(Owner(), Alive(this, tell), Alive(this, [this] { Redraw(); }));
    }
    void FriendDismiss_Click() {
        FriendUtils::RemoveRequest(Owner(), Alive(this, [this] { Redraw(); }));
    }
};

template Component& AddNamed<FriendFarmUI>(Object&);
