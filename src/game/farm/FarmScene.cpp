#include "game/farm/FarmScene.h"

#include <utility>

#include "engine/Options.h"
#include "engine/World.h"
#include "engine/draw/Animation.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Templates.h"
#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/core/TutorialBase.h"
#include "game/farm/Opening.h"
#include "game/guide/NPCManager.h"
#include "game/guide/TutorialPlowmere.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/GameUI.h"
#include "game/map/GoToRules.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/MapKind.h"
#include "game/map/SelectorBuild.h"
#include "game/map/Valley.h"
#include "game/map/WayBack.h"
#include "game/shop/BuildingPlacer.h"
#include "game/ui/WindowSystem.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

void BuildFarmScene() {
    MapKind::Clear();  // the configuration may have changed
    OpenAnimations();
    const Valley valley = Valley::Load();
    Game& game = Object::Make("Game").Add<Game>();
    OpenFarm(game);  // listens to E_GridGenerated, so it must exist before the map is built
    Object& content = Object::Make("MapContent");
    game.MapContent = content;

    auto& land = Object::Make("MapBg", &content).Add<MapBg>();
    land.Bounds.Extents = valley.Size() / 2;
    game.MapBg = land;
    valley.LayGround(land.Host());

    Object& grid = Object::Make("Map", &content);
    grid.SetPosition(valley.GridOrigin());
    game.Map = grid.Add<MapGrid>();
    game.SelectorBuild = SelectorBuild::Make(&content);
    game.BeePlace = Object::Make("BeePlace", &content);

    BuildingPlacer::Make(game);
    if (const Options& options = Options::Current(); !options.SkipIntro || options.Guide) {
        Global::Instance()->Tutorial = game.Host().Add<TutorialPlowmere>();
        game.Host().Add<NPCManager>();
    } else {
        Global::Instance()->Tutorial = game.Host().Add<TutorialBase>();
    }

    GoTo::ProduceProduct = GoToProductAndBack;
    GoTo::StillToCome = [] { GoToRules::TellAtFinger("content.upcoming"); };

    // The camera starts above the yard, which is the first region.
    Object& camera = Object::Make("MainCamera");
    const auto& regions = Session::Config()->RegionDatas;
    if (!regions.empty() && !regions.front().Areas.empty()) {
        const auto& yard = regions.front().Areas.front();
        const Cell middle = CoordUtils::DataToGrid(yard.X + yard.Width / 2, yard.Y + yard.Height / 2);
        camera.SetPosition(valley.GridOrigin() + game.Map->PlaceOf(middle).xy());
    }
    if (!Session::OnFriendFarm())
        if (const auto left = std::exchange(Global::Instance()->LeftHomeAt, {})) camera.SetPosition(*left);
    camera.Add<MainCameraController>();

    if (Templates::Has("GameUI")) {
        Object* screen = Templates::Make("GameUI", &Canvas::Make("Screen", CanvasOrder::kMain).Host());
        game.GameUI = screen->Get<GameUI>();
    }
}
