#include "game/progress/GuestHouseBehaviour.h"

#include <set>

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/map/BuildingView.h"
#include "game/map/ViewAddons.h"
#include "game/progress/Achieves.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/Sea.h"
#include "rules/Achievements.h"
#include "rules/Timers.h"

class GuestHouseView final : public ViewAddon {
 public:
    Ref<Object> Chair, ChairAnimation;
    void Read(const AddonParts& parts) override { Chair = parts.Find("Chair"), ChairAnimation = parts.Find("ChairAnimation"); }
};

template Component& AddNamed<GuestHouseView>(Object&);

namespace {

// Levels with a reward to take that need no notice: the player had already reached them at the login, or a notice has been shown
// since. For a level that is reached on a friend's farm, the notice comes at home.
struct {
    std::string Login;
    std::set<std::string> Levels;
} known;

std::string LevelName(const Net::AuthResponse::Achiev& achiev) { return achiev.Id + "_" + std::to_string(achiev.Level); }

void MarkAllAsKnown() {
    const Farm farm = MyFarm();
    for (const auto& achiev : farm.player.Achievs)
        if (AchievementUtils::IsRewardAvailable(farm, achiev.Id)) known.Levels.insert(LevelName(achiev));
}

}  // namespace

void GuestHouseBehaviour::Start() {
    EventManager::AddListener<E_ExpeditionChangeState, &GuestHouseBehaviour::OnExpeditionChangeState>(this);
    // This event comes when the submarine has been sent off, and when it has been unloaded.
    EventManager::AddListener<E_SubmarinePier_UpdateState, &GuestHouseBehaviour::OnExpeditionChangeState>(this);
    OnExpeditionChangeState();
    if (Session::OnFriendFarm()) return;  // this house shows the friend's achievements
    _sign.emplace(Building, "icons/cup_gold", Alive(this, [this] { Activate(); }));
    if (const std::string login = Global::Instance()->SessionID(); known.Login != login) known = {login, {}}, MarkAllAsKnown();
    EventManager::AddListener<E_AchievsUpdate, &GuestHouseBehaviour::OnAchievsUpdate>(this);
    OnAchievsUpdate();
}

void GuestHouseBehaviour::Activate() {
    Deselect();
    OpenAchieves();
}

void GuestHouseBehaviour::OnAchievsUpdate() {
    const Farm farm = MyFarm();
    bool waits = false;
    _new.clear();
    for (const auto& achiev : farm.player.Achievs) {
        if (!AchievementUtils::IsRewardAvailable(farm, achiev.Id)) continue;
        waits = true;
        if (!known.Levels.contains(LevelName(achiev))) _new.push_back(achiev.Id);
    }
    _sign->Show(waits);
}

// Shows one notice for all new levels. Levels that are reached while the list or a notice is open need none.
void GuestHouseBehaviour::OneSecondUpdate() {
    if (!_new.empty() && (AreAchievesOpen() || TellNewAchieve(_new.front()))) MarkAllAsKnown(), _new.clear();
}

// The person in front of the house travels with the submarine.
void GuestHouseBehaviour::OnExpeditionChangeState() {
    const auto* look = View().Get<GuestHouseView>();
    if (!look || !look->Chair || !look->ChairAnimation) return;
    const auto& timer = FarmOnScreen().player.Expedition->Timer;
    const bool away = timer && ProjectUtils::IsStarted(*timer);
    look->Chair->SetActive(away);
    look->ChairAnimation->SetActive(!away);
}
