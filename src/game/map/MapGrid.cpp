#include "game/map/MapGrid.h"

#include <algorithm>

#include "base/Dice.h"
#include "base/Log.h"
#include "base/MathUtils.h"
#include "engine/Tween.h"
#include "game/core/DebugX.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/Celebration.h"
#include "game/map/CoordUtils.h"
#include "game/map/Game.h"
#include "game/map/GrassPatch.h"
#include "game/map/MapTouchables.h"
#include "game/map/Valley.h"
#include "game/net/Operation.h"
#include "records/Player.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Cave.h"
#include "rules/Placing.h"
#include "rules/Regions.h"

using IsometricUtils::kTileHeight;

const std::vector<DataCell> MapGrid::SubmarineDropTiles = [] {
    std::vector<DataCell> tiles;
    for (const auto& tile : Placing::kSubmarineDropTiles) tiles.push_back({tile.x, tile.y});
    return tiles;
}();

void MapGrid::Awake() {
    ProvideMapTouchables(*this);
    for (const auto& cell : Valley::Load().Hidden) _hiddenByRocks.push_back(CoordUtils::DataToGrid(int(cell[0]), int(cell[1])));
}

// ---- places ------------------------------------------------------------------------------------

std::optional<CellCoordinates> MapGrid::GetCellCoordinates(Vec2 world) const {
    const Vec2 at = world - Host().WorldPosition().xy();
    const Vec2 flat = IsometricUtils::IsometricToCartesian(at.x, at.y) / kTileHeight;
    if (!(std::abs(flat.x) < 1000 && std::abs(flat.y) < 1000)) return {};
    return GetCellCoordinates(Cell{int(std::floor(flat.x)), int(std::floor(flat.y))});
}
std::optional<CellCoordinates> MapGrid::GetCellCoordinates(Cell cell) const {
    if (!Holds(cell)) return {};
    return CellCoordinates{cell, PlaceOf(cell).xy() + Host().WorldPosition().xy()};
}

Vec3 MapGrid::PlaceOf(Cell cell) const {
    const Vec2 place = IsometricUtils::CartesianToIsometric(kTileHeight * float(cell.x) + kTileHeight / 2,
                                                            kTileHeight * float(cell.y) + kTileHeight / 2);
    // Things that are lower on the screen are drawn in front; at the same height, those further to the right are.
    constexpr float kFarthest = 121.6f, kAlongRow = 0.05f;
    const double depth = double(kAlongRow) * (kLeft + kSize - 1 - cell.x) + double(kDepth) * double(place.y) - double(kFarthest);
    return {place, float(MathUtils::TrueMathRound(depth, 2))};
}

void MapGrid::Put(Object& object, Cell anchor) {
    object.SetParent(&Host());
    object.SetPosition(PlaceOf(anchor));
}

Cells MapGrid::Footprint(Cell anchor, int width, int height) {
    Cells cells;
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) cells.push_back({anchor.x + row, anchor.y - column});
    return cells;
}
Cells MapGrid::GetCellsForBuilding(Cell anchor, std::string_view kind) const {
    const auto* data = BuildingUtils::GetBuildData(kind);
    return data ? Footprint(anchor, int(data->Width), int(data->Height)) : Cells();
}

BuildingView* MapGrid::ViewAt(Cell anchor) const {
    const auto found = Holds(anchor) ? _gridBuildings.find(IndexOf(anchor)) : _gridBuildings.end();
    return found == _gridBuildings.end() ? nullptr : found->second.Get();
}
void MapGrid::SetViewAt(Cell anchor, BuildingView* view) {
    if (Holds(anchor)) _gridBuildings[IndexOf(anchor)] = view;
}
void MapGrid::RemoveViewAt(Cell anchor, const BuildingView& view) {
    if (ViewAt(anchor) == &view) SetViewAt(anchor, nullptr);
}

std::vector<Vec2> MapGrid::CellsOf(const Net::Static::RegionData& region) const {
    std::vector<Vec2> places;
    for (const auto& area : region.Areas)
        for (Cell cell : Footprint(CoordUtils::DataToGrid(area.X, area.Y), int(area.Width), int(area.Height)))
            places.push_back(Host().WorldPosition().xy() + PlaceOf(cell).xy());
    return places;
}

void MapGrid::MowWildGrass(const Net::Static::RegionData& region, Vec2 from) {
    for (auto& [id, grass] : _regionWildGrasses)
        if (id == region.Id && grass && grass->Host().ActiveSelf()) {
            GrassPatch& patch = *grass;
            ValueTo(patch, 1, 0, Celebration::Mowing(from, CellsOf(region)), [&patch](float alpha) {
                patch.SetAlpha(alpha);
            }).OnComplete([&patch] { patch.Host().SetActive(false); });
        }
}

// ---- building the map ----------------------------------------------------------------------------

void MapGrid::Start() {
    const double start = Global::Instance()->Starttimer;
    const auto passed = [&] { return ProjectUtils::ParseTimeGoodV2(std::int64_t((ClockSeconds() - start) * 1000)); };
    DebugX::Log("<b><color=green>(TimeMeter)</color> From 'start' to 'before set buildings': " + passed() + "</b>");
    const bool built = Guarded("Error on building the map", [this] {
        GenerateWildGrass();
        GenerateBuildings();
        GenerateNotOpenedBuildings();
        RebuildAvailability();
        if (Session::OnFriendFarm())
            FriendGiftUpdate();
        else
            PlaceMyGift();
    });
    if (!built) return Operations::AlfredError(0);
    EventManager::AddListener<E_ChangeLevel, &MapGrid::RebuildAvailability>(this);  // some land needs a higher level
    _isGenerated = true;
    EventManager::TriggerEvent(E_GridGenerated{.OnStart = true});
    DebugX::Log("<b><color=green>(TimeMeter)</color> From 'start' to 'after set all buildings': " + passed() + "</b>");
}

void MapGrid::Update() {
    Press.Frame();
    Steps.Frame();
}

void MapGrid::GenerateWildGrass() {
    const Farm farm = FarmOnScreen();
    const float groundScale = kSpritePixels * kCellWidth / Valley::Load().Picture.CellPixels;
    for (const auto& region : farm.config.RegionDatas) {
        const auto prepaid = farm.player.RegionsPrepaid.find(region.Id);
        const bool open = RegionUtils::IsOwned(farm.player, region.Id) ||
                          (prepaid != farm.player.RegionsPrepaid.end() && prepaid->second.PriceProductPaid);
        if (open) continue;
        auto& patch = Object::Make("region" + region.Id, &Host()).Add<GrassPatch>();
        if (const std::string picture = "ground/wild" + region.Id; Sprites::Has(picture) && !region.Areas.empty()) {
            const auto& area = region.Areas.front();
            const Vec2 lowest = PlaceOf(CoordUtils::DataToGrid(int(area.X + area.Width) - 1, int(area.Y))).xy();
            patch.SetPicture(picture, lowest - Vec2{0, kTileHeight / 2}, groundScale);
        } else {
            std::vector<Vec2> grass = CellsOf(region);
            for (Vec2& place : grass) place = place - Host().WorldPosition().xy();
            patch.SetPlaces(std::move(grass));
        }
        _regionWildGrasses.emplace_back(region.Id, patch);
    }
}

BuildingView* MapGrid::MakeView(std::string_view kind, Cell cell) {
    if (!FarmOnScreen().config.FindBuild(kind)) return nullptr;  // it has left the configuration, but its picture may still exist
    // The look depends only on the cell, so each object keeps its look whenever the farm is entered.
    BuildingView* view = BuildingView::Make(kind, &Host(), Dice(std::uint64_t(cell.x) << 32 ^ std::uint64_t(cell.y)).Next());
    if (view) view->Host().SetPosition(PlaceOf(cell));
    return view;
}

namespace {

std::string Name(const Net::AuthResponse::Build& build) { return "[" + std::to_string(build.Id) + ": " + build.Type + "]"; }
std::string Place(const Net::AuthResponse::Build& build) {
    return "(" + std::to_string(build.X) + ", " + std::to_string(build.Y) + ")";
}

// The player's slots sorted by building, so that it takes no time to find those of each, even among a thousand buildings.
class SlotsByBuilding {
 public:
    using Slots = SharedList<Net::AuthResponse::PlayerSlot>;

    explicit SlotsByBuilding(const Slots& slots) : _slots(slots) {
        std::stable_sort(_slots.begin(), _slots.end(), [](const auto& one, const auto& other) { return one->Bid < other->Bid; });
    }
    Slots Of(std::int64_t building) const {
        const auto first = std::lower_bound(_slots.begin(), _slots.end(), building,
                                            [](const auto& slot, std::int64_t id) { return slot->Bid < id; });
        return {first, std::find_if(first, _slots.end(), [&](const auto& slot) { return slot->Bid != building; })};
    }

 private:
    Slots _slots;
};

}  // namespace

Building* MapGrid::Place(std::shared_ptr<Net::AuthResponse::Build> record) {
    const Cell cell = CoordUtils::DataToGrid(record->X, record->Y);
    BuildingView* view = MakeView(record->Type, cell);
    if (!view) return nullptr;
    try {
        Building& building = view->Init(std::move(record));
        BuildingUtils::AddBuilding(building);
        SetViewAt(cell, view);
        return &building;
    } catch (...) {
        view->Host().Destroy();
        throw;
    }
}

void MapGrid::GenerateBuildings() {
    const Farm farm = FarmOnScreen();
    const auto& player = farm.player;
    const SlotsByBuilding slots(player.Slots);
    // When the configuration disables caves, a rented one stays open until its rent is over.
    const bool caveCloses = ProjectUtils::GetConstDouble("caveEnable") == 0 && !CaveUtils::IsActive(farm);
    for (const auto& build : player.Builds) {
        if (!Buildings::KindOf(farm, *build)) continue;  // also a building site whose kind has left the configuration
        if (caveCloses && build->Type == "cave") build->Type = "cave_repair";
        const Cell cell = CoordUtils::DataToGrid(build->X, build->Y);
        if (!Holds(cell) || ViewAt(cell)) {
            LogLine(LogLevel::Warning, "Other building in " + ::Place(*build) + " " + Name(*build));
            continue;
        }
        BuildingView* view = MakeView(build->Type, cell);
        if (!view) continue;
        try {
            BuildingUtils::AddBuilding(view->Init(build, slots.Of(build->Id)));
            SetViewAt(cell, view);
        } catch (const std::exception& error) {
            LogLine(LogLevel::Warning, "Error on init " + Name(*build) + ": " + error.what());
            view->Host().Destroy();
        }
    }
}

void MapGrid::GenerateNotOpenedBuildings() {
    const Farm farm = FarmOnScreen();
    const Ref<Game> game = Game::Here();
    for (const auto& region : farm.config.RegionDatas) {
        if (RegionUtils::IsOwned(farm.player, region.Id)) continue;
        for (const auto& preset : region.Builds) {
            const Cell cell = CoordUtils::DataToGrid(preset.X, preset.Y);
            if (const BuildingView* other = ViewAt(cell); other || !Holds(cell)) {
                LogLine(LogLevel::Warning, "Can't build " + Name(preset) + ". Other building on " + ::Place(preset) +
                                               (other && other->BuildData() ? " - " + Name(*other->BuildData()) : std::string()));
                continue;
            }
            BuildingView* view = MakeView(preset.Type, cell);
            if (!view) continue;
            try {
                view->RegionId = region.Id;
                // A copy of the preset, because the record becomes the player's own once the region is bought.
                Building& building = view->Init(std::make_shared<Net::AuthResponse::Build>(preset));
                if (game) game->NotOpenedBuildings.emplace_back(building);
                SetViewAt(cell, view);
            } catch (const std::exception& error) {
                LogLine(LogLevel::Warning, "Error in area " + ::Place(preset) + ": " + preset.Type + " " + error.what());
                view->Host().Destroy();
            }
        }
    }
}
