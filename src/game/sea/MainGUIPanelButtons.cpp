#include <utility>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/GameClock.h"
#include "game/core/GameFarm.h"
#include "game/core/Session.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/orders/BoatPierBehaviour.h"
#include "game/sea/LighthouseBehaviour.h"
#include "game/sea/SubmarinePierBehaviour.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "rules/Timers.h"

namespace {

// What the button of a building by the sea shows.
struct Needs {
    bool Player = false;             // the player can collect or decide something
    bool Goods = false;              // boxes or orders are open
    bool HasGoods = false;           // the player has the goods for one of them
    bool OpensWindow = true;         // otherwise a tap moves the view to the building
    bool CanHurry = false;           // the building offers to skip the waiting time
    Net::AuthResponse::Timer Until;  // counts down while it runs
};

Needs OfLighthouse(const Building& building) {
    const auto* lighthouse = building.As<LighthouseBehaviour>();
    if (!lighthouse) return {};
    if (!LighthouseBehaviour::IsOpen()) return {.OpensWindow = false};
    const Farm farm = MyFarm();
    const auto& order = *farm.player.Lighthouse;
    const bool away = lighthouse->IsInTheWay();
    return {.Player = lighthouse->IsReward(),
            .Goods = LighthouseUtils::PhaseOf(order, farm.now) == LighthouseUtils::Phase::Filling,
            .HasGoods = LighthouseUtils::CanFill(farm),
            .OpensWindow = lighthouse->IsDialogShowOnActivate(),
            .CanHurry = away,
            .Until = away ? order.Arrival : order.Expire};
}

Needs OfSubmarine(const Building& building) {
    const auto* pier = building.As<SubmarinePierBehaviour>();
    if (!pier) return {};
    using enum ExpeditionUtils::Phase;
    const auto phase = pier->CurrentPhase();
    const bool under = phase == InSearching || phase == InComeback;
    return {.Player = phase == InHome || phase == InWaiting,
            .Goods = phase == StayHome,
            .HasGoods = pier->CanFill(),
            .OpensWindow = pier->IsDialogShowOnActivate(),
            .Until = under ? *MyFarm().player.Expedition->Timer : Net::AuthResponse::Timer{}};
}

Needs OfPier(const Building& building) {
    const auto* pier = building.As<BoatPierBehaviour>();
    if (!pier) return {};
    const auto order = pier->Current();
    return {.Player = pier->IsReward(),
            .Goods = !order,
            .HasGoods = pier->CanFill(),
            .OpensWindow = !pier->IsReward(),
            .Until = pier->IsInTheWay() ? order->Recreate : Net::AuthResponse::Timer{}};
}

struct Row {
    const char *Kind, *Button, *Icon;
    Needs (*Ask)(const Building&);
};
constexpr Row kRows[] = {
    // in the order in which players get them, so that a new button doesn't move the others
    {"pier", "ButtonBoatPier", "icons/small_boat", OfPier},
    {"lighthouse", "ButtonLighthouse", "icons/small_lighthouse", OfLighthouse},
    {"submarine_pier", "ButtonSubmarine", "icons/small_submarine", OfSubmarine},
};

}  // namespace

// The buttons on the main screen for the player's buildings by the sea. They show what these need, and count down to what
// happens there next.
class MainGUIPanelButtons final : public Component {
 public:
    void Start() override {
        if (Session::OnFriendFarm()) return Host().SetActive(false);
        for (const Row& row : kRows) {
            Object& button = *Templates::Make("SeaButton", &Host());
            button.Name = row.Button;
            button.Need<Image>("Icon").SetSprite(row.Icon);
            button.Get<Button>()->OnClick.Listen(*this, [&row] { Click(row); });
            button.SetActive(false);
        }
        _group = &Host().GetOrAdd<CanvasGroup>();
        EventManager::AddListener<E_BuildingRepair, &MainGUIPanelButtons::Refresh>(this);
        Refresh();
    }
    void Update() override {
        if (_group) UIUtils::FadeStep(*_group, !DialogSystem::IsTalking());  // characters that talk are shown in the same place
        const std::int64_t now = GameClock::Now();
        if (std::exchange(_shownTime, now) != now) Refresh();
        const Ref<Game> game = Game::Here();
        if (!game || std::exchange(_gameMode, game->GameMode) == game->GameMode) return;
        for (Object* button : Host().Children()) button->Get<UIEffect>()->Factor = _gameMode == GameMode::Normal ? 0 : 1;
    }

 private:
    void Refresh() {
        for (const Row& row : kRows) {
            Object& button = Host().Need(row.Button);
            const Building* building = BuildingUtils::GetBuildingByType(row.Kind);
            if (building) Show(button, row.Ask(*building));
            if (button.ActiveSelf() == (building != nullptr)) continue;
            button.SetActive(building);
            EventManager::TriggerEvent(E_MainGUIPanelButtonsUpdate{});
        }
    }
    static void Show(const Object& button, const Needs& needs) {
        const std::int64_t now = GameClock::Now();
        const bool away = ProjectUtils::IsInProgress(needs.Until, now);
        button.Need("Badge").SetActive(needs.Player);
        button.Need("Box").SetActive(needs.Goods);
        button.Need("Sign").SetActive(needs.Goods && needs.HasGoods);
        button.Need("Countdown").SetActive(away);
        if (!away) return;
        button.Need<Image>("Ring").Fill.amount = ProjectUtils::Progress(needs.Until, now);
        button.Need<Label>("Time").SetText(ProjectUtils::ParseTimeGood(ProjectUtils::GetTimeLeft(needs.Until, now), true));
    }
    static void Click(const Row& row) {
        const Ref<Game> game = Game::Here();
        const Building* building = BuildingUtils::GetBuildingByType(row.Kind);
        if (!building || !building->Behavior || !game || game->GameMode != GameMode::Normal) return;
        const Needs needs = row.Ask(*building);
        if (!needs.OpensWindow) {
            building->Behavior->ComeToMe(BuildingBehaviour::Zoom::Own);
            // The player sees a reaction even if the building is in view already.
            building->View.SetSkeletonPlayAnimation("touch", false);
        }
        if (needs.OpensWindow || needs.CanHurry) building->Behavior->Activate();
    }

    Ref<CanvasGroup> _group;  // null on a friend's farm
    std::int64_t _shownTime = 0;
    GameMode _gameMode = GameMode::Normal;
};

template Component& AddNamed<MainGUIPanelButtons>(Object&);
