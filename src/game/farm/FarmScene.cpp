#include "game/farm/FarmScene.h"

#include "engine/Files.h"
#include "engine/World.h"
#include "engine/draw/Animation.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/map/MapGrid.h"
#include "game/map/MapKind.h"
#include "game/map/SelectorBuild.h"
#include "game/map/Valley.h"

void BuildFarmScene() {
    MapKind::Clear();                // the configuration may be another one
    OpenAnimations(Files::Content("animations"));
    const Valley valley = Valley::Load();
    Game& game = Object::Make("Game").Add<Game>();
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

    Object::Make("MainCamera").Add<MainCameraController>();
}
