#include <algorithm>

#include "base/EnumerableEx.h"
#include "base/Log.h"
#include "base/Lookup.h"
#include "engine/draw/Collider.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/FarmPlan.h"
#include "game/map/Game.h"
#include "game/map/MapGrid.h"
#include "game/map/MapKind.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Kinds.h"
#include "rules/Obstacles.h"
#include "rules/Placing.h"
#include "rules/Rewards.h"

// The part of MapGrid that knows which cells are free.

namespace {

std::string Text(Cell cell) { return "(" + std::to_string(cell.x) + ", " + std::to_string(cell.y) + ")"; }

std::optional<Cell> SavedGiftCell() {
    const auto* data = DataStoreManager::Instance().Data();
    if (!data || !data->GiftCell) return {};
    return Cell{int(data->GiftCell->x), int(data->GiftCell->y)};
}
void SaveGiftCell(std::optional<Cell> cell) {
    const auto place = cell ? std::optional(Vec2{float(cell->x), float(cell->y)}) : std::nullopt;
    DataStoreManager::Remember([&](auto& data) { data.GiftCell = place; }, true);
}

std::shared_ptr<Net::AuthResponse::Build> BoxAt(Cell cell, const char* kind, std::int64_t id) {
    const DataCell at = CoordUtils::GridToData(cell);
    auto box = std::make_shared<Net::AuthResponse::Build>();
    box->X = at.x, box->Y = at.y, box->Type = kind, box->Id = id;
    return box;
}

}  // namespace

void MapGrid::Claim(const CellAvailability& entry) {
    if (!Holds(entry.Iso)) return;
    std::int16_t& at = _availabilityAt[std::size_t(IndexOf(entry.Iso))];
    if (at < 0) {
        at = std::int16_t(_availability.size());
        _availability.push_back(entry);
        return;
    }
    CellAvailability& now = _availability[std::size_t(at)];
    if (entry.BuildId == CellAvailability::kFree)
        return LogLine(LogLevel::Warning, "Cell error (" + Text(entry.Iso) + "): region1 - (" + std::string(now.RegionId) +
                                              ")  region2 - (" + std::string(entry.RegionId) + ")");
    now = entry;
}

void MapGrid::Cover(Cell cell, std::int64_t id) {
    const int at = Holds(cell) ? _availabilityAt[std::size_t(IndexOf(cell))] : -1;
    if (at >= 0) _availability[std::size_t(at)].Available = false, _availability[std::size_t(at)].BuildId = id;
}

void MapGrid::RebuildAvailability() {
    const Farm farm = FarmOnScreen();
    VisibilityEnded = false;
    std::fill(_availabilityAt.begin(), _availabilityAt.end(), std::int16_t(-1));
    _availability.clear();
    for (const auto& region : farm.config.RegionDatas)
        if (Placing::IsUsable(farm, region))
            for (const auto& area : region.Areas)
                for (Cell cell : Footprint(CoordUtils::DataToGrid(area.X, area.Y), int(area.Width), int(area.Height)))
                    Claim({cell, true, CellAvailability::kFree, region.Id});
    for (DataCell tile : SubmarineDropTiles)
        Claim({CoordUtils::DataToGrid(tile), false, CellAvailability::kSubmarineDrop, "SubmarinePier"});
    for (const auto& build : farm.player.Builds) {
        const auto* kind = Buildings::KindOf(farm, *build);
        const Cell anchor = CoordUtils::DataToGrid(build->X, build->Y);
        for (int row = 0; kind && row < kind->Height; ++row)
            for (int column = 0; column < kind->Width; ++column) Cover({anchor.x + row, anchor.y - column}, build->Id);
    }
    if (const auto gift = _isGenerated ? SavedGiftCell() : std::nullopt)
        if (const auto* entry = AvailabilityOf(*gift); entry && entry->BuildId == CellAvailability::kFree)
            Cover(*gift, CellAvailability::kMyGift);
    VisibilityEnded = true;
    if (const Ref<Game> game = Game::Here(); game && game->Mover) game->Mover->MapChanged();
}

const CellAvailability* MapGrid::AvailabilityOf(Cell cell) const {
    const int at = Holds(cell) ? _availabilityAt[std::size_t(IndexOf(cell))] : -1;
    return at < 0 ? nullptr : &_availability[std::size_t(at)];
}

bool MapGrid::IsVisible(Cell cell, float breadth) const {
    const CellAvailability* entry = AvailabilityOf(cell);
    if (!entry || !entry->Available || Contains(_hiddenByRocks, cell)) return false;
    const Vec2 middle = GetCellCoordinates(cell)->Map, side{breadth / 2, 0};
    const auto isCovered = [](Vec2 at) { return Collider::AnyAt(at, TouchLayer::Building); };
    return !isCovered(middle) && (breadth <= 0 || (!isCovered(middle - side) && !isCovered(middle + side)));
}

bool MapGrid::CheckTileAvailability(Cell cell, const Building* building) const {
    const CellAvailability* entry = IncludeReservedTiles(cell) ? nullptr : AvailabilityOf(cell);
    return entry && (entry->Available || (building && entry->BuildId == building->Id()));
}
bool MapGrid::CheckTilesAvailability(const Cells& cells, const Building* building) const {
    return std::all_of(cells.begin(), cells.end(), [&](Cell cell) { return CheckTileAvailability(cell, building); });
}

bool MapGrid::CanBuildHere(Cell cell) const { return CheckTileAvailability(cell, nullptr); }
bool MapGrid::CanBuildHere(const Cells& cells, const Building* building) const {
    if (!building || cells.empty() || ViewAt(cells.front()) == &building->View) return false;  // it stands here already
    return CheckTilesAvailability(cells, building);
}

// ---- cells reserved for requests

void MapGrid::AddReservedTiles(const Cells& cells) {
    for (Cell cell : cells)
        if (!IncludeReservedTiles(cell)) _reservedTiles.push_back(cell);
}
void MapGrid::RemoveReservedTiles(const Cells& cells) {
    for (Cell cell : cells) std::erase(_reservedTiles, cell);
}
bool MapGrid::IncludeReservedTiles(Cell cell) const { return Contains(_reservedTiles, cell); }

// ---- free cells

Cells MapGrid::PickFree(int count, bool onlyVisible) const {
    Cells free;
    for (const CellAvailability& entry : _availability)
        if (entry.Available) free.push_back(entry.Iso);
    Cells picked;
    // Shuffles only until enough cells are found.
    for (std::size_t i = 0; i < free.size() && int(picked.size()) < count; ++i) {
        std::swap(free[i], free[std::size_t(EnumerableEx::SharedDice().Below(std::int64_t(i), std::int64_t(free.size())))]);
        if (!onlyVisible || IsVisible(free[i])) picked.push_back(free[i]);
    }
    return picked;
}
Cells MapGrid::GetFreeMapCells(int count) const { return PickFree(count, false); }
Cells MapGrid::GetFreeVisibleMapCells(int count) const {
    Cells picked = PickFree(count, true);
    std::erase_if(picked, [&](Cell cell) { return IncludeReservedTiles(cell); });
    return picked;
}

bool MapGrid::Fits(Cell anchor, int width, int height) const {
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
            if (!CheckTileAvailability({anchor.x + row, anchor.y - column}, nullptr)) return false;
    return true;
}

std::optional<CellCoordinates> MapGrid::GetFirstNearestFreeMapCell(Vec2 world, int width, int height) const {
    const Vec2 at = world - Host().WorldPosition().xy();
    const Vec2 flat = IsometricUtils::IsometricToCartesian(at.x, at.y) / IsometricUtils::kTileHeight;
    const int x = int(std::floor(flat.x)), y = int(std::floor(flat.y));
    std::optional<Cell> best;
    std::int64_t nearest = 0;
    for (const CellAvailability& entry : _availability) {
        const Cell cell = entry.Iso;
        const std::int64_t distance = std::int64_t(cell.x - x) * (cell.x - x) + std::int64_t(cell.y - y) * (cell.y - y);
        if ((best && distance >= nearest) || !entry.Available || !Fits(cell, width, height)) continue;
        best = cell, nearest = distance;
    }
    return best ? GetCellCoordinates(*best) : GetCellCoordinates(world);
}

std::optional<CellCoordinates> MapGrid::GetAroundFreeMapCell(Vec2 world, int width, int height) const {
    if (const auto own = GetCellCoordinates(world))
        for (Cell step : {Cell{-height, 0}, {0, -width}, {height, 0}, {0, width}})
            if (Fits(own->Iso + step, width, height)) return GetCellCoordinates(own->Iso + step);
    return GetFirstNearestFreeMapCell(world, width, height);
}

bool MapGrid::HasRoomFor(const Net::Static::BuildData& kind) const {
    const int width = std::max(1, int(kind.Width)), height = std::max(1, int(kind.Height));
    return std::ranges::any_of(_availability, [&](const auto& entry) { return Fits(entry.Iso, width, height); });
}

// True when the player can clear the cell: it is covered by a plant, a stone, a chest or the gift box.
static bool CanBeCleared(const CellAvailability& entry) {
    const Building* building = entry.Available ? nullptr : BuildingUtils::GetBuildingById(entry.BuildId);
    const auto* what = building ? building->StaticData : nullptr;
    return entry.BuildId == CellAvailability::kMyGift ||
           (what && (ObstacleUtils::IsGrass(*what) || ObstacleUtils::IsWildPlant(*what) || what->Group == "chest"));
}

// The same, but also true for a decoration, which the player can move.
static bool CanBeClearedOrMoved(const CellAvailability& entry) {
    const Building* building = entry.Available ? nullptr : BuildingUtils::GetBuildingById(entry.BuildId);
    return CanBeCleared(entry) || (building && building->Moveable() && Kinds::Of(*building->StaticData).CanBeStored);
}

std::string MapGrid::ToClear(const Cells& cells) const {
    std::string kind;
    for (Cell cell : cells) {
        const CellAvailability* entry = AvailabilityOf(cell);
        if (!entry || (!entry->Available && !CanBeClearedOrMoved(*entry))) return {};
        if (const Building* there = entry->Available ? nullptr : BuildingUtils::GetBuildingById(entry->BuildId))
            kind = there->Type();
    }
    return kind;
}

// The cells outside the footprint whose middle the kind's picture covers, relative to its anchor.
static Cells HiddenBehind(std::string_view id) {
    const MapKind* kind = MapKind::Find(id);
    if (!kind || !kind->Picture) return {};
    const Outline& outline = MapKind::OutlineOf(kind->Picture);
    const Cells own = MapGrid::Footprint({}, kind->Width, kind->Height);
    constexpr int kHighest = 8;  // cells
    Cells hidden;
    for (int x = 0; x < kind->Height + kHighest; ++x)
        for (int y = 1 - kind->Width; y <= kHighest; ++y) {
            const Vec2 middle = IsometricUtils::CartesianToIsometric(float(x), float(y)) * IsometricUtils::kTileHeight;
            if (!Contains(own, Cell{x, y}) && IsInside(outline, middle - kind->Front)) hidden.push_back({x, y});
        }
    return hidden;
}

std::optional<CellCoordinates> MapGrid::ProposePlace(const Net::Static::BuildData& kind,
                                                     const std::optional<CellCoordinates>& usual) const {
    using FarmPlan::Ground, FarmPlan::Newcomer;
    const Newcomer newcomer{kind.Id == "field"                                             ? Newcomer::Field
                            : Contains(Global::Instance()->AllBuildingBuildIDs(), kind.Id) ? Newcomer::House
                                                                                           : Newcomer::Small,
                            std::max(1, int(kind.Width)), std::max(1, int(kind.Height)), HiddenBehind(kind.Id)};
    // A small object can hardly be seen in a gap between two roofs, so more than the middle of its cell has to be in view.
    const float breadth = newcomer.Kind == Newcomer::Small ? IsometricUtils::kTileHeight : 0;
    constexpr std::string_view kPromised = "cow_house";  // the first large building that a new farm has to find room for
    const auto* promised = BuildingUtils::GetBuildData(kPromised);
    const bool keepsRoom = promised && kind.Id != kPromised && BuildingUtils::GetBuildingCount(kPromised) == 0;
    for (const auto canBecomeFree : {CanBeCleared, CanBeClearedOrMoved}) {
        const auto groundAt = [&](const CellAvailability& entry) {
            if (IncludeReservedTiles(entry.Iso)) return Ground::Built;
            if (entry.Available) return IsVisible(entry.Iso, breadth) ? Ground::Free : Ground::Unseen;
            if (canBecomeFree(entry)) return Ground::Wild;
            const Building* building = BuildingUtils::GetBuildingById(entry.BuildId);
            return building && building->Type() == "field" ? Ground::Field : Ground::Built;
        };
        FarmPlan::Land land(kCells, Ground::Outside);
        for (const CellAvailability& entry : _availability)
            if (entry.BuildId != CellAvailability::kSubmarineDrop) land[std::size_t(IndexOf(entry.Iso))] = groundAt(entry);
        const auto place = FarmPlan::Propose(land, newcomer, usual ? usual->Iso : Cell{}, keepsRoom ? int(promised->Width) : 0);
        if (place) return GetCellCoordinates(place->Anchor);
    }
    return usual;
}

// ---- presents

// Puts back the gift box that was there when the game ended; on another cell if a building covers or hides it now.
void MapGrid::PlaceMyGift() {
    std::optional<Cell> cell = SavedGiftCell();
    if (!cell) return;
    if (Rewards::MayGetMyGift(MyFarm())) return SaveGiftCell({});  // the player has opened it on another device
    const CellAvailability* entry = AvailabilityOf(*cell);
    if (!Holds(*cell) || ViewAt(*cell) || (entry && !IsVisible(*cell))) {
        const Cells free = GetFreeVisibleMapCells(1);
        cell = free.empty() ? std::nullopt : std::optional(free.front());
        SaveGiftCell(cell);
        if (!cell) return LogLine(LogLevel::Warning, "There is no free visible cell on map for drop a gift!");
    }
    Place(BoxAt(*cell, "my_gift_box", CellAvailability::kMyGift));
    Cover(*cell, CellAvailability::kMyGift);
}

void MapGrid::DropMyGift() {
    const Cells free = GetFreeVisibleMapCells(1);
    if (free.empty() || !Place(BoxAt(free.front(), "my_gift_box", CellAvailability::kMyGift))) return;
    SaveGiftCell(free.front());
    RebuildAvailability();
    EventManager::TriggerEvent(E_GridGenerated{.OnStart = false});
}

void MapGrid::FriendGiftUpdate() {
    const auto& friends = MyFarm().player.Friends->List;
    const auto found = friends.find(FarmOnScreen().player.ShortUid);
    if (found == friends.end() || !found->second->Gift) return;
    Cells free = GetFreeVisibleMapCells(1);
    if (free.empty()) free = GetFreeMapCells(1);
    if (!free.empty()) Place(BoxAt(free.front(), "gift_box_1", CellAvailability::kFriendGift));
}
