#pragma once

#include "game/map/Cell.h"
#include "game/map/FootprintTiles.h"

class BuildingView;
class Spinner;
struct CellCoordinates;
namespace Net::Static {
struct BuildData;
}

// The place of the building that is being placed or moved: its cells, green where it may stand and red where not. It carries the
// building's picture above everything else until somebody puts that somewhere else.
class CursorBuild final : public Component {
 public:
    static CursorBuild& Make(Object* parent);

    Color AvailableBuilding{1, 1, 0.78f, 1}, LockBuilding{0.96f, 0.2f, 0.14f, 0.9f};

    void Init(const Net::Static::BuildData& kind, BuildingView& view);  // lays out the footprint and takes the view along
    void Hide();
    // Onto another cell; the building glides after it.
    void MoveTo(const CellCoordinates& cell);
    void SetPosition(Cell cell, bool force);  // only looks which cells are free there
    void UpdatePosition();                    // other cells may be free now, and more land his
    void PutDown();                           // the building comes down to the ground, but stays with the cursor
    void StartWaitResponseTimer();            // shows that the server is asked, if it takes long

    bool CanBuildHere() const { return _canBuilding; }
    Cell CurrentCell() const { return _cell; }
    Vec2 MapDeltaCursor() const { return _mapDeltaCursor; }  // from the anchor to the point that a tap means

 private:
    void Raise(BuildingView& view);
    void LayArea(const Net::Static::BuildData& kind);
    void ShowLand(bool shown);

    FootprintTiles _shadows{FootprintTiles::Look::Floor, SortingLayer::Building};
    FootprintTiles _area{FootprintTiles::Look::Frame, SortingLayer::Building};
    struct Land {
        Ref<Object> Place;
        FootprintTiles Rim{FootprintTiles::Look::Line, SortingLayer::Shadow};
    };
    std::vector<Land> _land;  // around all that the player owns
    Ref<Object> _contentShadows, _contentArea, _contentObject;
    Ref<Spinner> _waitResponse;
    struct Raised {
        Ref<Renderer> Part;
        SortingLayer Layer;
    };
    std::vector<Raised> _raised;  // parts of the view that belong to a lower layer
    Cell _cell;
    Vec2 _mapDeltaCursor;
    bool _canBuilding = true, _lastCanBuilding = true, _fresh = false;
};
