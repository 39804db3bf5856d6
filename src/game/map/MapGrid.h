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
    Vec2 Map;  // the world position of its middle
};

struct CellAvailability {
    static constexpr std::int64_t kFree = -1, kSubmarineDrop = -111, kMyGift = -777, kFriendGift = -555;

    Cell Iso;
    bool Available = false;
    std::int64_t BuildId = kFree;  // of the building that covers it, or one of the numbers above
    std::string_view RegionId;
};

// The farm's land: 110 x 110 cells, what stands on them, and which of them may take a building. It builds the whole map of the
// player on the screen in its first frame and then raises E_GridGenerated.
class MapGrid final : public Component {
 public:
    static constexpr int kSize = 110, kLeft = -54, kTop = 0;
    static constexpr int kCells = kSize * kSize;
    static constexpr bool Holds(Cell cell) {
        return cell.x >= kLeft && cell.x < kLeft + kSize && cell.y <= kTop && cell.y > kTop - kSize;
    }
    static constexpr int IndexOf(Cell cell) { return -cell.y * kSize + cell.x - kLeft; }
    static constexpr float kDepth = 10;  // z of a thing by its height on the screen: what lies lower covers the rest
    static const std::vector<DataCell> SubmarineDropTiles;

    BehaviourSteps Steps;
    PressAndHold Press;
    bool VisibilityEnded = false;  // the tables are complete
    bool IsGenerated() const { return _isGenerated; }

    // ---- places
    std::optional<CellCoordinates> GetCellCoordinates(Vec2 world) const;  // of the cell under a point; empty outside the map
    std::optional<CellCoordinates> GetCellCoordinates(Cell cell) const;
    Vec3 PlaceOf(Cell cell) const;          // relative to the map, with the depth of what stands there
    void Put(Object& object, Cell anchor);  // below the map, on that cell
    Cells GetCellsForBuilding(Cell anchor, std::string_view kind) const;  // the anchor first; empty for an unknown kind
    static Cells Footprint(Cell anchor, int width, int height);

    // ---- what stands where, by the anchor
    BuildingView* ViewAt(Cell anchor) const;
    void SetViewAt(Cell anchor, BuildingView* view);
    void RemoveViewAt(Cell anchor, const BuildingView& view);                // only its own entry
    std::vector<Vec2> CellsOf(const Net::Static::RegionData& region) const;  // their places in the world
    void MowWildGrass(const Net::Static::RegionData& region, Vec2 from);     // in a wave that begins there

    // ---- which cells are free
    // Anew from the player's record. Whoever changes the buildings on the map calls it.
    void RebuildAvailability();
    const CellAvailability* AvailabilityOf(Cell cell) const;  // null outside the player's regions
    // Free, and neither a building nor a rock hides its middle, nor what lies beside that within the breadth.
    bool IsVisible(Cell cell, float breadth = 0) const;
    bool CanBuildHere(const Cells& cells, const Building* building) const;
    bool CanBuildHere(Cell cell) const;
    bool CheckTilesAvailability(const Cells& cells, const Building* building) const;
    // Free, or covered by this very building, and not held for a request.
    bool CheckTileAvailability(Cell cell, const Building* building) const;

    // Cells held for requests on their way.
    void AddReservedTiles(const Cells& cells);
    void AddReservedTiles(Cell cell) { AddReservedTiles(Cells{cell}); }
    void RemoveReservedTiles(const Cells& cells);
    void RemoveReservedTiles(Cell cell) { RemoveReservedTiles(Cells{cell}); }
    bool IncludeReservedTiles(Cell cell) const;

    // ---- free places
    Cells GetFreeVisibleMapCells(int count) const;  // at random; fewer when some are reserved
    Cells GetFreeMapCells(int count) const;
    // An anchor for a footprint of that size near the point. Without a free one it is the cell under the point itself.
    std::optional<CellCoordinates> GetFirstNearestFreeMapCell(Vec2 world, int width, int height) const;
    std::optional<CellCoordinates> GetAroundFreeMapCell(Vec2 world, int width,
                                                        int height) const;  // right beside it, else the nearest
    // Where a new building of the kind is proposed, by the plan of a handsome farm (FarmPlan.h); `usual` is where one of the two
    // above would put it. Without any room it is the place that needs the least clearing.
    std::optional<CellCoordinates> ProposePlace(const Net::Static::BuildData& kind,
                                                const std::optional<CellCoordinates>& usual) const;
    bool HasRoomFor(const Net::Static::BuildData& kind) const;  // without clearing anything
    // What the player can clear away or put elsewhere there, by its kind; "" when there is something else, too.
    std::string ToClear(const Cells& cells) const;
    void FriendGiftUpdate();
    void DropMyGift();  // a new box, on a free cell in sight

    // Puts a new building of the record on the map and registers it; null when nothing shows its kind. Announces nothing.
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
    void Cover(Cell cell, std::int64_t id);  // by a building, or one of the numbers of CellAvailability
    Cells PickFree(int count, bool onlyVisible) const;

    std::unordered_map<int, Ref<BuildingView>> _gridBuildings;                          // this and the next by IndexOf
    std::vector<std::int16_t> _availabilityAt = std::vector<std::int16_t>(kCells, -1);  // where in the list, or -1
    std::vector<CellAvailability> _availability;  // of the cells of the player's regions, as they came in
    std::vector<std::pair<std::string, Ref<GrassPatch>>> _regionWildGrasses;
    Cells _reservedTiles, _hiddenByRocks;
    bool _isGenerated = false;
};

// The land that the map lies on. The camera never shows what is outside its picture.
class MapBg final : public Component {
 public:
    Box Bounds;
};
