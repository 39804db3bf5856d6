#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Routine.h"
#include "game/map/BuildingMover.h"

class BuildingView;
class CursorBuild;
class Game;
class MapGrid;
struct CellCoordinates;
namespace Placing {
struct Offer;
}

// Buys, places and moves buildings. On the map a building is where the cursor is, or where its record says; what the server is
// still asked for stays where the player put it until the answer is in, whatever he does meanwhile.
class BuildingPlacer final : public BuildingMover {
 public:
    static BuildingPlacer& Make(Game& game);

    bool TryBuyBuilding(const Net::Static::BuildData& kind, bool repeatTry) override;
    void SuggestAgain() override;
    void AddBuildingToBuildList(const Consums& rewards) override;
    bool BuildBuildingFromBuildList() override;
    void BuildingMoveStateClear() override { _buildingMoveState = PanelBuildingMoveState::Empty; }

    void ApplyMoveBuilding(Callback<bool> after) override;
    void Cancel() override;

    void HoldBegins(Building& building) override;
    void HoldEnds() override;
    void Grab(Building& building) override;
    bool Down(Vec2 screen, Vec2 map) override;
    bool Move(Vec2 screen, Vec2 map) override;
    void Click(Vec2 screen, Vec2 map) override;
    void Up() override;
    void MapChanged() override;

 private:
    // Where a series of placements began: from storage it ends when the storage is empty.
    enum class PanelBuildingMoveState : int { Storage = 0, Shop, Empty };

    Routine BuildWhenHeIsFree();
    void Hang(Building& building);  // on the cursor
    void StartMoveBuilding();       // it follows the finger
    void SuggestPlace(const Net::Static::BuildData& kind, const BuildingView& view);
    void Remember(const std::string& kind, const CellCoordinates& at);
    std::optional<CellCoordinates> BesideTheLast(const BuildingView& view) const;
    bool IsOnMoved(Vec2 map) const;
    void PutCursor(const std::optional<CellCoordinates>& cell);
    bool IsOnFinger(const Building* building) const;  // and not waiting for the server
    void Release(const Building* building);           // the cursor is free again
    void PutDownAsked();                              // what waits for the server leaves the cursor
    bool MayTake(const Building* building) const;
    void PickUp(Building& building, bool follows);

    // The building stays where it is, on tiles that nobody else may take, until the returned call brings the answer.
    Callback<bool> Waits(Building& building, Cell cell, const Cells& tiles, Callback<bool> end);
    void CheckBuyBuilding(Building& building, Callback<bool> after);
    static Routine WhenLandIsOpen(std::function<void()> then);
    static void Bought(const Net::Static::BuildData& kind, const Placing::Offer& offer, const Net::AuthResponse::Build& record);
    void CheckDropBuilding(Building& building, Callback<bool> after);
    void PutBack(Building& building);  // where its record says

    Game& TheGame() const;
    MapGrid& Map() const;
    CursorBuild& Cursor() const;

    struct PrevBuild {
        std::string BuildId;
        Vec2 Position;
    };
    PrevBuild _prevBuild;  // the last one that was placed or moved
    Cell _row;             // its direction, when it stands in a row with the one of its kind before
    PanelBuildingMoveState _buildingMoveState = PanelBuildingMoveState::Empty;
    std::vector<std::string> _buildList;
    bool _buildingMove = false;        // it follows the finger now
    Vec2 _deltaBuildingMove;           // from its place to the finger
    std::optional<Vec2> _takenAt;      // until the finger moves: also near the edge of the screen the view stays as long
    Ref<Building> _asked;              // on the cursor, and the server has been asked
    std::vector<std::string> _buying;  // kinds of which one is being bought: what the next one costs is not known yet
    Cell _askedFor;
};
