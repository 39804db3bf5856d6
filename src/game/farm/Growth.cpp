#include "game/farm/Growth.h"

#include <algorithm>

#include "base/EnumerableEx.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/MapEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "records/Player.h"
#include "records/requests/Buildings.h"
#include "records/requests/Production.h"
#include "rules/Growth.h"
#include "rules/Rewards.h"

namespace {

bool Grows() {
    const Global& global = *Global::Instance();
    return !global.IsNeedReset && !global.IsFriendFarm && global.GameActive;
}

// The free cells in a square around the sprinkler. Their number is even on each side, so the sprinkler isn't quite in the
// middle. Cells behind buildings are left out, because the player could never cut the grass there.
Cells CellsAround(const MapGrid& map, const Building& sprinkler, int radius) {
    const Cell middle = CoordUtils::DataToGrid(sprinkler.DynamicData->X, sprinkler.DynamicData->Y);
    Cells cells;
    for (int i = -radius; i < radius; ++i)
        for (int j = -radius; j < radius; ++j)
            if (const Cell cell{middle.x + i, middle.y - j}; map.CanBuildHere(cell) && map.IsVisible(cell)) cells.push_back(cell);
    return cells;
}

// Counts the tufts that the player can cut. The others are hidden by buildings that were placed in front of them.
std::int64_t CountInView(std::string_view kind) {
    return std::ranges::count_if(BuildingUtils::GetBuildingsByType(kind),
                                 [](const Building* tuft) { return tuft->View.IsTouchedAt(tuft->View.CenterObject.xy()); });
}

class Growth final : public Component {
 public:
    void Awake() override {
        _timer.Add<&Growth::Grow>(this);
        _timer.Start();
    }
    void Update() override { _timer.Tick(); }

 private:
    void Grow() {
        ProjectUtils::ClearAnimatedConsums();
        GrassUpdate();
        GiftsUpdate();
        NectarUpdate();
    }
    void GrassUpdate();
    void AddGrass(const Cells& cells, const GrowthUtils::Grass& grass);
    void GiftsUpdate();
    static void NectarUpdate();
    MapGrid* ReadyMap() const;

    TickTimer _timer{500};
};

// Returns null while nothing can grow on the map.
MapGrid* Growth::ReadyMap() const {
    const Ref<MapGrid>& map = Get<Game>()->Map;
    return Grows() && map && map->IsGenerated() && map->VisibilityEnded ? map.Get() : nullptr;
}

void Growth::GrassUpdate() {
    MapGrid* map = ReadyMap();
    if (!map) return;
    const Farm farm = MyFarm();
    const auto tufts = [&](const GrowthUtils::Grass& grass) {
        return GrowthUtils::GetNewTufts(farm, grass, CountInView(grass.Id));
    };
    if (GrowthUtils::GetPeriods(farm, GrowthUtils::kSprinkleGrass) > 0) {
        // Without a sprinkler, or with all its grass in place, nothing is sent, and the time isn't used up.
        const Building* sprinkler = BuildingUtils::GetBuildingByType("sprinkle");
        const std::int64_t count = sprinkler ? tufts(GrowthUtils::kSprinkleGrass) : 0;
        if (count > 0) {
            const Cells around = CellsAround(*map, *sprinkler, GrowthUtils::GetSprinkleRadius(farm));
            AddGrass(EnumerableEx::PickRandoms(around, std::size_t(count)), GrowthUtils::kSprinkleGrass);
        }
    }
    if (GrowthUtils::GetPeriods(farm, GrowthUtils::kAutoGrass) > 0 && ProjectUtils::GetConstLong("autoGrassLimit") > 0)
        AddGrass(map->GetFreeVisibleMapCells(int(tufts(GrowthUtils::kAutoGrass))), GrowthUtils::kAutoGrass);
}

// Also tells the server of grass that has found no place, so that the time is used up on both sides.
void Growth::AddGrass(const Cells& cells, const GrowthUtils::Grass& grass) {
    MapGrid& map = *Get<Game>()->Map;
    std::vector<Requests::TilePoint> tiles;
    for (Cell cell : cells) {
        const DataCell tile = CoordUtils::GridToData(cell);
        tiles.push_back({std::int32_t(tile.x), std::int32_t(tile.y)});
    }
    const auto grown = Alive(this, [map = &map, cells](const Outcome* outcome) {
        map->RemoveReservedTiles(cells);
        if (!outcome || cells.empty()) return;
        map->RebuildAvailability();
        EventManager::TriggerEvent(E_GridGenerated{.OnStart = false});
    });
    if (Act(Requests::BuildCreateGrass{.Tiles = tiles, .Type = std::string(grass.Id)}, {}, grown)) map.AddReservedTiles(cells);
}

void Growth::GiftsUpdate() {
    MapGrid* map = ReadyMap();
    if (map && !Rewards::MayGetMyGift(MyFarm()) && !BuildingUtils::GetBuildingByType("my_gift_box")) map->DropMyGift();
}

void Growth::NectarUpdate() {
    const Farm farm = MyFarm();
    // Not while a new level is requested: with it the server has finished all production already.
    if (Grows() && !IsAsked("levelUp") && !IsAsked("nectar") && GrowthUtils::GetNectarPeriods(farm) > 0)
        Act(Requests::SlotsCollectNectar{GrowthUtils::DrawNectar(farm, EnumerableEx::SharedDice())});
}

}  // namespace

void LetThingsGrow(Game& game) { game.Host().Add<Growth>(); }
