#include "game/farm/Opening.h"

#include "engine/Device.h"
#include "engine/Moments.h"
#include "game/adverts/InterstitialsManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Stage.h"
#include "game/core/TickTimer.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/MapEvents.h"
#include "game/farm/FarmReports.h"
#include "game/farm/Growth.h"
#include "game/farm/NewLevels.h"
#include "game/farm/Strollers.h"
#include "game/greenhouse/Greenhouses.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "game/net/Operation.h"
#include "game/orders/BoatRentalBehaviour.h"
#include "game/progress/DailyBonusManager.h"
#include "game/seasons/Seasons.h"
#include "game/shop/InfoShortcut.h"
#include "rules/Buildings.h"

namespace {

// What lives on the farm besides the map. A feature that listens there puts its function here.
using Begin = void (*)(Game&);
constexpr Begin kLives[] = {ReportFarm, CelebrateNewLevels, LetThingsGrow};

// What may show itself when the farm opens. Each step decides by itself and puts its window into the queue of dialogs, whose
// orders settle what the player sees first.
using OnStart = void (*)();
constexpr OnStart kOnStart[] = {
    UpdateInfoShortcut,      DailyBonusManager::ShowOnStart, CheckSeasonOnStart, BoatRentalBehaviour::ShowOnStart,
    CheckGreenhousesOnStart,
};

class Opening final : public Component {
 public:
    void Start() override {
        // Something was refused on the way here, where no window could tell.
        if (Session::NeedsReset()) return Operations::Restart();
        for (const Begin begin : kLives) begin(*Get<Game>());
        EventManager::AddListener<&Opening::OnGridGenerated>(this);
        _memoryTimer.Add<&Opening::TrimMemory>(this);
        _memoryTimer.Start();
        Global::Instance()->NonProducedProducts = Buildings::NonProduced(FarmOnScreen());
        if (const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial) tutorial->Init();
        InterstitialsManager::Instance()->Init();
    }
    void Update() override { _memoryTimer.Tick(); }

 private:
    void OnGridGenerated(const E_GridGenerated& event) {
        if (!event.OnStart) return;
        constexpr float kLook = 2;  // seconds: he has missed his farm more than any news
        Stage::Hold(kLook);
        if (const Ref<MapGrid>& map = Get<Game>()->Map) LetPeopleStroll(*map);
        for (const OnStart step : kOnStart) Guarded("DialogShowOnStart", [&] { step(); });
        Invoke("TrimMemory", 1, [this] { TrimMemory(); });  // the way here needed more than the farm does
        Moments::Reached("farm");
    }
    void TrimMemory() { Device::TrimMemory(); }

    TickTimer _memoryTimer{60000};
};

}  // namespace

void OpenFarm(Game& game) { game.Host().Add<Opening>(); }
