#include "game/farm/NewLevels.h"

#include "engine/Routine.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Stage.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Game.h"
#include "game/ui/DialogSystem.h"
#include "rules/LevelUp.h"

namespace {

class NewLevels final : public Component {
 public:
    void Awake() override { EventManager::AddListener<&NewLevels::OnNeedChangeLevel>(this); }

 private:
    void OnNeedChangeLevel(const E_NeedChangeLevel& need);
    Routine OpenNewLevel(float delay);
};

// The player has enough experience for the next level. Its window waits until the player isn't busy and all gains have landed,
// and from level 4 on at least 3.5 seconds.
void NewLevels::OnNeedChangeLevel(const E_NeedChangeLevel& need) {
    if (Session::OnFriendFarm() || Get<Game>()->NewLevelWaits || DialogSystem::IsOpen("DialogNewLevel")) return;
    StartRoutine(*this, OpenNewLevel(need.value <= 3 ? 0 : 3.5f));
}

Routine NewLevels::OpenNewLevel(float delay) {
    Game& game = *Get<Game>();
    game.NewLevelWaits = true;
    if (delay > 0) co_await Seconds(delay);
    const auto isBusy = [&] {
        return game.GameMode != GameMode::Normal || !Stage::IsFree() || DialogSystem::OpenedCountWoNotify() > 0;
    };
    while (isBusy() && !DialogSystem::IsOpen("DialogNewLevel")) co_await Seconds(0.1f);
    game.NewLevelWaits = false;
    if (PlayerUtils::MayLevelUp(MyFarm())) co_return game.SetGameMode(game.GameMode);  // a reply has raised the level meanwhile
    if (Dialog* dialog = DialogSystem::Get("DialogNewLevel"); dialog && dialog->IsClose()) dialog->Open();
}

}  // namespace

void CelebrateNewLevels(Game& game) { game.Host().Add<NewLevels>(); }
