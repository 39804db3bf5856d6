#include "game/farm/Opening.h"

#include "engine/Device.h"
#include "engine/Moments.h"
#include "game/adverts/InterstitialsManager.h"
#include "game/bank/Sales.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Stage.h"
#include "game/core/TickTimer.h"
#include "game/core/TutorialBase.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ShopEvents.h"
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
#include "game/shop/MultiStoreManager.h"
#include "rules/Buildings.h"

namespace {

// The features that run on the farm besides the map. Add the functions of new ones here.
using StartFeature = void (*)(Game&);
constexpr StartFeature kFeatures[] = {ReportFarm, CelebrateNewLevels, LetThingsGrow};

// The functions that may open a window when the farm opens. Each of them decides by itself and adds its window to the queue of
// DialogSystem. The order of the windows there decides what the player sees first.
using OnStart = void (*)();
constexpr OnStart kOffers[] = {ShowSalesOnStart, ShowPiggyBankOnStart, ShowLuckyCoinOnStart};  // once the store has answered
constexpr OnStart kOnStart[] = {
    UpdateInfoShortcut,      DailyBonusManager::ShowOnStart, CheckSeasonOnStart, BoatRentalBehaviour::ShowOnStart,
    CheckGreenhousesOnStart,
};
void Show(const auto& steps) {
    for (const OnStart step : steps) Guarded("DialogShowOnStart", [&] { step(); });
}

class Opening final : public Component {
 public:
    void Start() override {
        // A request was refused while the screen had no windows to tell the player.
        if (Session::NeedsReset()) return Operations::Restart();
        for (const StartFeature start : kFeatures) start(*Get<Game>());
        EventManager::AddListener<&Opening::OnGridGenerated>(this);
        _memoryTimer.Add<&Opening::TrimMemory>(this);
        _memoryTimer.Start();
        Global::Instance()->NonProducedProducts = Buildings::GetNonProducedProducts(FarmOnScreen());
        if (const Ref<TutorialBase> tutorial = Global::Instance()->Tutorial) tutorial->Init();
        InterstitialsManager::Instance()->Init();
    }
    void Update() override { _memoryTimer.Tick(); }

 private:
    void OnGridGenerated(const E_GridGenerated& event) {
        if (!event.OnStart) return;
        constexpr float kLook = 2;  // seconds in which the player sees the farm before any window
        Stage::Hold(kLook);
        if (const Ref<MapGrid>& map = Get<Game>()->Map) LetPeopleStroll(*map);
        EventManager::AddListener<E_IAPInitialized, &Opening::Offer>(this);
        Offer();
        Show(kOnStart);
        Invoke("TrimMemory", 1, [this] { TrimMemory(); });  // loading has needed more memory than the farm does
        Moments::Reached("farm");
    }
    void Offer() {
        if (MultiStoreManager::Instance()->IsInited() && !std::exchange(_hasOffered, true)) Show(kOffers);
    }
    void TrimMemory() { Device::TrimMemory(); }

    TickTimer _memoryTimer{60000};
    bool _hasOffered = false;
};

}  // namespace

void OpenFarm(Game& game) { game.Host().Add<Opening>(); }
