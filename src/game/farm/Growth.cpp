#include "rules/Growth.h"
#include "base/EnumerableEx.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/MapEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"

// What appears on the farm by itself, twice a second: grass, the present, honey.

namespace {

bool Grows() {
    const Global& global = *Global::Instance();
    return !global.IsNeedReset && !global.IsFriendFarm && global.GameActive;
}

// A square around the sprinkler, one cell longer to the one side than to the other.
Cells CellsAround(const MapGrid& map, const Building& sprinkler, int radius) {
    const Cell middle = CoordUtils::DataToGrid(sprinkler.DynamicData->X, sprinkler.DynamicData->Y);
    Cells cells;
    for (int i = -radius; i < radius; ++i)
        for (int j = -radius; j < radius; ++j)
            if (const Cell cell{middle.x + i, middle.y - j}; map.CanBuildHere(cell)) cells.push_back(cell);
    return cells;
}

}  // namespace

void Game::GrassUpdate() {
    if (!Grows() || !Map || !Map->IsGenerated() || !Map->VisibilityEnded) return;
    const Farm farm = MyFarm();
    const auto tufts = [&](const GrowthUtils::Grass& grass) {
        return GrowthUtils::GetNewTufts(farm, grass, std::ssize(BuildingUtils::GetBuildingsByType(grass.Id)));
    };
    if (GrowthUtils::GetPeriods(farm, GrowthUtils::kSprinkleGrass) > 0) {
        // Without a sprinkler, or with all its grass standing, the time is kept.
        const Building* sprinkler = BuildingUtils::GetBuildingByType("sprinkle");
        const std::int64_t count = sprinkler ? tufts(GrowthUtils::kSprinkleGrass) : 0;
        if (count > 0) {
            const Cells around = CellsAround(*Map, *sprinkler, ProjectUtils::GetConstInt("sprinkleGrassRadius"));
            AddGrass(EnumerableEx::PickRandoms(around, std::size_t(count)), GrowthUtils::kSprinkleGrass);
        }
    }
    if (GrowthUtils::GetPeriods(farm, GrowthUtils::kAutoGrass) > 0 && ProjectUtils::GetConstLong("autoGrassLimit") > 0)
        AddGrass(Map->GetFreeVisibleMapCells(int(tufts(GrowthUtils::kAutoGrass))), GrowthUtils::kAutoGrass);
}

// The server hears also of grass that found no place: the time is used up on both sides.
void Game::AddGrass(const Cells& cells, const GrowthUtils::Grass& grass) {
    std::vector<Requests::TilePoint> tiles;
    for (Cell cell : cells) {
        const DataCell tile = CoordUtils::GridToData(cell);
        tiles.push_back({std::int32_t(tile.x), std::int32_t(tile.y)});
    }
    const auto grown = Alive(this, [this, cells](const Outcome* outcome) {
        Map->RemoveReservedTiles(cells);
        if (!outcome || cells.empty()) return;
        Map->RebuildAvailability();
        EventManager::TriggerEvent(E_GridGenerated{.OnStart = false});
    });
    if (Act(Requests::BuildCreateGrass{.Tiles = tiles, .Type = std::string(grass.Id)}, {}, grown)) Map->AddReservedTiles(cells);
}

void Game::GiftsUpdate() {
    if (!Grows() || !Map || !Map->IsGenerated() || !Map->VisibilityEnded) return;
    if (double(MyFarm().player.Level) < ProjectUtils::GetConstDouble("giftMinLevel")) return;
    const Net::AuthResponse::Timer timer{std::max<std::int64_t>(1, ProjectUtils::GetPlayerCustomLong("giftTimer")),
                                         ProjectUtils::GetConstLong("giftInterval")};
    if (ProjectUtils::IsExpired(timer) && !BuildingUtils::GetBuildingByType("my_gift_box")) Map->DropMyGift();
}

void Game::NectarUpdate() {
    const Farm farm = MyFarm();
    // At a new level the server has finished all production already.
    if (Grows() && !IsAsked("levelUp") && !IsAsked("nectar") && GrowthUtils::GetNectarPeriods(farm) > 0)
        Act(Requests::SlotsCollectNectar{GrowthUtils::DrawNectar(farm, EnumerableEx::SharedDice())});
}
