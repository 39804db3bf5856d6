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

// What a building by the sea needs, as its button tells at a glance.
struct Needs {
    bool Player = false;             // something is to be collected or decided
    bool Goods = false;              // boxes or orders are open
    bool HasGoods = false;           // and the stock covers one
    bool OpensWindow = true;         // else a tap leads to the building
    bool CanHurry = false;           // and offers there not to wait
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
    // as a farmer gets them: those he knows stay where they are
    {"pier", "ButtonBoatPier", "icons/small_boat", OfPier},
    {"lighthouse", "ButtonLighthouse", "icons/small_lighthouse", OfLighthouse},
    {"submarine_pier", "ButtonSubmarine", "icons/small_submarine", OfSubmarine},
};

}  // namespace

// Buttons of the main screen for the buildings by the sea that the player has: what they need, and how long their boats are away.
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
        if (_group) UIUtils::FadeStep(*_group, !DialogSystem::IsTalking());  // who speaks stands where they are
        const std::int64_t now = GameClock::Now();
        if (std::exchange(_shownTime, now) != now) Refresh();
        const Ref<Game> game = Game::Here();
        if (!game || game->DropBuildingNetworkWait || std::exchange(_gameMode, game->GameMode) == game->GameMode) return;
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
            building->View.SetSkeletonPlayAnimation("touch", false);  // an answer also when it is in sight already
        }
        if (needs.OpensWindow || needs.CanHurry) building->Behavior->Activate();
    }

    Ref<CanvasGroup> _group;  // none on a friend's farm
    std::int64_t _shownTime = 0;
    GameMode _gameMode = GameMode::Normal;
};

template Component& AddNamed<MainGUIPanelButtons>(Object&);
