#pragma once

#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Object.h"
#include "game/map/BehaviourSteps.h"
#include "game/map/Cell.h"
#include "game/map/PressAndHold.h"

class BuildingView;
class GrassPatch;
namespace Net::AuthResponse {
struct Build;
}
namespace Net::Static {
struct BuildData;
struct RegionData;
}  // namespace Net::Static

struct CellCoordinates {
    Cell Iso;
    Vec2 Map;  // the cell's middle in the world
};

struct CellAvailability {
    static constexpr std::int64_t kFree = -1, kSubmarineDrop = -111, kMyGift = -777, kFriendGift = -555;

    Cell Iso;
    bool Available = false;
    std::int64_t BuildId = kFree;  // id of the building that covers the cell, or one of the constants above
    std::string_view RegionId;
};

// The farm's land: 110 x 110 cells, the buildings on them, and which cells are free. In its first frame it creates all
// buildings of the farm on the screen, then it raises E_GridGenerated.
class MapGrid final : public Component {
 public:
    static constexpr int kSize = 110, kLeft = -54, kTop = 0;
    static constexpr int kCells = kSize * kSize;
    static constexpr bool Holds(Cell cell) {
        return cell.x >= kLeft && cell.x < kLeft + kSize && cell.y <= kTop && cell.y > kTop - kSize;
    }
    static constexpr int IndexOf(Cell cell) { return -cell.y * kSize + cell.x - kLeft; }
    static constexpr float kDepth = 10;  // z per world unit of height on the screen; a smaller z is drawn in front
    static const std::vector<DataCell> SubmarineDropTiles;

    BehaviourSteps Steps;
    PressAndHold Press;
    bool VisibilityEnded = false;  // the free cells are known: RebuildAvailability has run
    bool IsGenerated() const { return _isGenerated; }

    // ---- places
    std::optional<CellCoordinates> GetCellCoordinates(Vec2 world) const;  // the cell under a point; empty outside the map
    std::optional<CellCoordinates> GetCellCoordinates(Cell cell) const;
    Vec3 PlaceOf(Cell cell) const;                                        // relative to the map; z is the drawing depth
    void Put(Object& object, Cell anchor);                                // makes the object a child of the map, on that cell
    Cells GetCellsForBuilding(Cell anchor, std::string_view kind) const;  // the anchor first; empty for an unknown kind
    static Cells Footprint(Cell anchor, int width, int height);

    // ---- which building stands where, by its anchor cell
    BuildingView* ViewAt(Cell anchor) const;
    void SetViewAt(Cell anchor, BuildingView* view);
    void RemoveViewAt(Cell anchor, const BuildingView& view);                // does nothing when another view is entered there
    std::vector<Vec2> CellsOf(const Net::Static::RegionData& region) const;  // world positions of its cells
    void MowWildGrass(const Net::Static::RegionData& region, Vec2 from);     // clears the grass in a wave that starts at `from`

    // ---- which cells are free
    // Finds the free cells again from the player's record. Call it after any change to the buildings on the map.
    void RebuildAvailability();
    const CellAvailability* AvailabilityOf(Cell cell) const;  // null outside the player's regions
    // True when the cell is free and neither a building's picture nor a rock hides its middle. With a breadth (world units) the
    // points half of it to the left and right have to be in view, too.
    bool IsVisible(Cell cell, float breadth = 0) const;
    bool CanBuildHere(const Cells& cells, const Building* building) const;
    bool CanBuildHere(Cell cell) const;
    bool CheckTilesAvailability(const Cells& cells, const Building* building) const;
    // True when no request has reserved the cell and it is free or covered by `building` itself.
    bool CheckTileAvailability(Cell cell, const Building* building) const;

    // Cells that are reserved until the server has answered.
    void AddReservedTiles(const Cells& cells);
    void AddReservedTiles(Cell cell) { AddReservedTiles(Cells{cell}); }
    void RemoveReservedTiles(const Cells& cells);
    void RemoveReservedTiles(Cell cell) { RemoveReservedTiles(Cells{cell}); }
    bool IncludeReservedTiles(Cell cell) const;

    // ---- free places
    Cells GetFreeVisibleMapCells(int count) const;  // random ones; may be fewer than `count`
    Cells GetFreeMapCells(int count) const;
    // The anchor nearest to the point at which a footprint of that size fits; the cell under the point when it fits nowhere.
    std::optional<CellCoordinates> GetFirstNearestFreeMapCell(Vec2 world, int width, int height) const;
    // The same, but first tries the places directly beside a building of that size whose anchor is under the point.
    std::optional<CellCoordinates> GetAroundFreeMapCell(Vec2 world, int width, int height) const;
    // The place to suggest for a new building of the kind, so that the farm looks tidy (FarmPlan.h). It stays near `usual`, the
    // result of one of the two functions above. Without free room it is the place where the least has to be cleared.
    std::optional<CellCoordinates> ProposePlace(const Net::Static::BuildData& kind,
                                                const std::optional<CellCoordinates>& usual) const;
    bool HasRoomFor(const Net::Static::BuildData& kind) const;  // without clearing anything
    // The kind of an object on these cells that the player can clear away or move. "" when there is none, or when something
    // else blocks a cell.
    std::string ToClear(const Cells& cells) const;
    void FriendGiftUpdate();
    void DropMyGift();  // puts a new gift box on a random free cell that nothing hides

    // Creates the building of a new record on the map and registers it. Null when its kind has no picture. Raises no event.
    Building* Place(std::shared_ptr<Net::AuthResponse::Build> record);

    void Awake() override;
    void Start() override;
    void Update() override;

 private:
    void GenerateWildGrass();
    void GenerateBuildings();
    void GenerateNotOpenedBuildings();
    void PlaceMyGift();
    BuildingView* MakeView(std::string_view kind, Cell cell);
    bool Fits(Cell anchor, int width, int height) const;
    void Claim(const CellAvailability& entry);
    void Cover(Cell cell, std::int64_t id);  // `id`: of a building, or a constant of CellAvailability
    Cells PickFree(int count, bool onlyVisible) const;

    std::unordered_map<int, Ref<BuildingView>> _gridBuildings;  // by IndexOf(anchor)
    // By IndexOf(cell): the index in _availability, or -1.
    std::vector<std::int16_t> _availabilityAt = std::vector<std::int16_t>(kCells, -1);
    std::vector<CellAvailability> _availability;  // the cells of the player's regions
    std::vector<std::pair<std::string, Ref<GrassPatch>>> _regionWildGrasses;
    Cells _reservedTiles, _hiddenByRocks;
    bool _isGenerated = false;
};

// The picture of the land under the map. The camera never shows anything outside its bounds.
class MapBg final : public Component {
 public:
    Box Bounds;
};
