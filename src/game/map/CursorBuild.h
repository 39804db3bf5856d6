#pragma once

#include "game/map/Cell.h"
#include "game/map/FootprintTiles.h"

class BuildingView;
class Spinner;
struct CellCoordinates;
namespace Net::Static {
struct BuildData;
}

// Marks the place of the building that is being placed or moved: cells are pale yellow where it may stand and red where not. It
// carries the building's view above everything else on the map until that gets another parent.
class CursorBuild final : public Component {
 public:
    static CursorBuild& Make(Object* parent);

    Color AvailableBuilding{1, 1, 0.78f, 1}, LockBuilding{0.96f, 0.2f, 0.14f, 0.9f};

    void Init(const Net::Static::BuildData& kind, BuildingView& view);  // lays out the footprint and becomes the view's parent
    void Hide();
    void MoveTo(const CellCoordinates& cell);  // the building glides after the cursor
    void UpdatePosition();                     // call it when other cells have become free or the player has more land
    void PutDown();                            // lowers the building to the ground; the cursor keeps carrying it
    void StartWaitResponseTimer();             // shows a spinner if the server's answer takes long

    bool CanBuildHere() const { return _canBuilding; }
    Cell CurrentCell() const { return _cell; }
    Vec2 MapDeltaCursor() const { return _mapDeltaCursor; }  // from the anchor to the cell that goes where the player taps

 private:
    void SetPosition(Cell cell);  // doesn't move the cursor: only marks which cells are free there
    void Raise(BuildingView& view);
    void LayArea(const Net::Static::BuildData& kind);
    void ShowLand(bool shown);

    FootprintTiles _shadows{FootprintTiles::Look::Floor, SortingLayer::Building};
    FootprintTiles _area{FootprintTiles::Look::Frame, SortingLayer::Building};
    struct Land {
        Ref<Object> Place;
        FootprintTiles Rim{FootprintTiles::Look::Line, SortingLayer::Shadow};
    };
    std::vector<Land> _land;  // lines around the land on which the player may build
    Ref<Object> _contentShadows, _contentArea, _contentObject;
    Ref<Spinner> _waitResponse;
    struct Raised {
        Ref<Renderer> Part;
        SortingLayer Layer;
    };
    std::vector<Raised> _raised;  // parts of the view that were moved up, with the layer to which they belong
    Cell _cell;
    Vec2 _mapDeltaCursor;
    bool _canBuilding = true, _lastCanBuilding = true, _fresh = false;
};
