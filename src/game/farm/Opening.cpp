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

// What lives on the farm besides the map. A feature that listens there puts its function here.
using Begin = void (*)(Game&);
constexpr Begin kLives[] = {ReportFarm, CelebrateNewLevels, LetThingsGrow};

// What may show itself when the farm opens. Each step decides by itself and puts its window into the queue of dialogs, whose
// orders settle what the player sees first.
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
        EventManager::AddListener<E_IAPInitialized, &Opening::Offer>(this);
        Offer();
        Show(kOnStart);
        Invoke("TrimMemory", 1, [this] { TrimMemory(); });  // the way here needed more than the farm does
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
