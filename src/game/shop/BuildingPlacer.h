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

// Buys, places and moves buildings. While a building is being placed, it is on the cursor; all others stand at the place in
// their record. Until the server answers, a building stays where the player has put it, even if they do something else meanwhile.
class BuildingPlacer final : public BuildingMover {
 public:
    static BuildingPlacer& Make(Game& game);

    bool TryBuyBuilding(const Net::Static::BuildData& kind, bool repeatTry) override;
    void SuggestAgain() override;
    void AddBuildingToBuildList(const Consums& rewards) override;
    bool BuildBuildingFromBuildList() override;
    void BuildingMoveStateClear() override { _buildingMoveState = PanelBuildingMoveState::Empty; }

    void ApplyMoveBuilding(Callback<bool> after) override;
    void CancelMoveBuilding() override;

    void HoldBegins(Building& building) override;
    void HoldEnds() override;
    void Grab(Building& building) override;
    bool Down(Vec2 screen, Vec2 map) override;
    bool Move(Vec2 screen, Vec2 map) override;
    void Click(Vec2 screen, Vec2 map) override;
    void Up() override;
    void MapChanged() override;

 private:
    // After a repeatable building, the next one of its kind follows at once. If these come from storage, the series ends when
    // none is left there: the player must not buy one by accident.
    enum class PanelBuildingMoveState : int { Storage = 0, Shop, Empty };

    Routine BuildWhenPlayerIsFree();
    void PutOnCursor(Building& building);
    void StartMoveBuilding();  // from now on the building follows the finger
    void SuggestPlace(const Net::Static::BuildData& kind, const BuildingView& view);
    void RememberPlace(const std::string& kind, const CellCoordinates& at);
    std::optional<CellCoordinates> BesideTheLast(const BuildingView& view) const;
    bool IsOnMoved(Vec2 map) const;
    void MoveCursor(const std::optional<CellCoordinates>& cell);
    bool IsBeingPlaced(const Building* building) const;  // whether it is on the cursor, and the server hasn't been asked yet
    void TakeOffCursor(const Building* building);
    void PutDownUnconfirmed();  // frees the cursor from a building that waits for the server
    bool MayTake(const Building* building) const;
    void PickUp(Building& building, bool follows);

    // Keeps the building at its new place and reserves its tiles, until the returned callback is called with the server's
    // answer.
    Callback<bool> HoldUntilAnswered(Building& building, Cell cell, const Cells& tiles, Callback<bool> end);
    void CheckBuyBuilding(Building& building, Callback<bool> after);
    static Routine WhenLandIsOpen(std::function<void()> then);
    static void Bought(const Net::Static::BuildData& kind, const Placing::Offer& offer, const Net::AuthResponse::Build& record);
    void CheckDropBuilding(Building& building, Callback<bool> after);
    void PutBack(Building& building);  // to the place in its record

    Game& TheGame() const;
    MapGrid& Map() const;
    CursorBuild& Cursor() const;

    struct PrevBuild {
        std::string BuildId;
        Vec2 Position;
    };
    PrevBuild _prevBuild;  // the last building that was placed or moved
    Cell _row;             // direction of the row in which buildings of one kind are being placed; zero: no row
    PanelBuildingMoveState _buildingMoveState = PanelBuildingMoveState::Empty;
    std::vector<std::string> _buildList;  // kinds of paid buildings that the player hasn't placed yet
    bool _buildingMove = false;           // the building follows the finger
    Vec2 _deltaBuildingMove;              // from the building's place to the finger
    // Where on the screen the finger took the building; empty once the finger has moved. Until then the map doesn't scroll,
    // even near the edge.
    std::optional<Vec2> _takenAt;
    Ref<Building> _unconfirmed;        // the building on the cursor while it waits for the server
    Cell _unconfirmedCell;             // the place that the player has chosen for it
    std::vector<std::string> _buying;  // kinds with an unanswered purchase: the price of the next one isn't known yet
};
