#include "game/farm/StartGame.h"

#include "engine/Files.h"
#include "engine/Options.h"
#include "engine/World.h"
#include "engine/ui/Canvas.h"
#include "game/bank/Bank.h"
#include "game/building/Buildings.h"
#include "game/core/DataStoreManager.h"
#include "game/core/DeveloperOverlays.h"
#include "game/core/LocalServer.h"
#include "game/core/ProjectData.h"
#include "game/farm/FarmScene.h"
#include "game/farm/Init.h"
#include "game/farm/LoadingCanvas.h"
#include "game/farm/LogoPreview.h"
#include "game/farm/Transit.h"
#include "game/land/Land.h"
#include "game/market/Market.h"
#include "game/net/Heartbeat.h"
#include "game/production/Production.h"
#include "game/services/Updater.h"
#include "game/shop/Shop.h"
#include "game/ui/Interface.h"

namespace {

void BuildLogo() { LogoPreview::Make(); }

void BuildLoading() {
    LoadingCanvas::Make();
    Object& controller = Object::Make("Init");
    controller.Add<Init>();
    controller.Add<Updater>();
    controller.Add<CameraScreenInfo>();
}

void BuildMain() { BuildFarmScene(); }

const SceneType kScenes[] = {
    {"Logo", BuildLogo, {}},       {"Loading", BuildLoading, {}},      {"Main", BuildMain, {}},
    {"Transit", BuildTransit, {}}, {"Widgets", BuildWidgetsScene, {}},
};

}  // namespace

void StartGame() {
    for (const SceneType& scene : kScenes) Scenes::Define(scene);
    StartInterface();
    StartBuildings();
    StartProduction();
    StartShops();
    StartBank();
    StartLand();
    StartMarket();

    const Options& options = Options::Current();
    if (options.Until == "widgets") return Scenes::Load("Widgets");
    if (options.Server.empty() && !options.Local && ProjectData::Instance().ServerAddress().empty() && LocalServer::Start)
        LocalServer::Begin(Files::Data("server"));
    if (options.SkipIntro) {
        auto& store = DataStoreManager::Instance();
        store.Options().IsStoryShowed = true;
        Heartbeat::BeginSession();
        Scenes::Load("Loading");
    } else {
        Scenes::Load("Logo");
    }
}
