#include "game/progress/GuestHouseBehaviour.h"

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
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

std::string LevelName(const Net::AuthResponse::Achiev& achiev) { return achiev.Id + "_" + std::to_string(achiev.Level); }

}  // namespace

void GuestHouseBehaviour::Start() {
    _sign.emplace(Building, "icons/cup_gold", Alive(this, [this] { Activate(); }));
    const Farm farm = FarmOnScreen();
    for (const auto& achiev : farm.player.Achievs)
        if (AchievementUtils::IsRewardAvailable(farm, achiev.Id)) _told.insert(LevelName(achiev));
    EventManager::AddListener<E_AchievsUpdate, &GuestHouseBehaviour::OnAchievsUpdate>(this);
    EventManager::AddListener<E_ExpeditionChangeState, &GuestHouseBehaviour::OnExpeditionChangeState>(this);
    EventManager::AddListener<E_SubmarinePier_UpdateState, &GuestHouseBehaviour::OnExpeditionChangeState>(this);  // unloaded
    OnAchievsUpdate();
    OnExpeditionChangeState();
}

void GuestHouseBehaviour::Activate() {
    Deselect();
    OpenAchieves();
}

void GuestHouseBehaviour::OnAchievsUpdate() {
    const Farm farm = FarmOnScreen();
    bool waits = false;
    for (const auto& achiev : farm.player.Achievs) {
        if (!AchievementUtils::IsRewardAvailable(farm, achiev.Id)) continue;
        waits = true;
        if (_told.insert(LevelName(achiev)).second) _new.push_back(achiev.Id);
    }
    if (_sign) _sign->Show(waits);
}

// One notice at a time. What is reached while the player reads it, or the list, he sees for himself.
void GuestHouseBehaviour::OneSecondUpdate() {
    if (!_new.empty() && (AreAchievesOpen() || TellNewAchieve(_new.front()))) _new.clear();
}

// Whoever sits before the house goes along with the submarine.
void GuestHouseBehaviour::OnExpeditionChangeState() {
    const auto* look = View().Get<GuestHouseView>();
    if (!look || !look->Chair || !look->ChairAnimation) return;
    const auto& timer = FarmOnScreen().player.Expedition->Timer;
    const bool away = timer && ProjectUtils::IsStarted(*timer);
    look->Chair->SetActive(away);
    look->ChairAnimation->SetActive(!away);
}
