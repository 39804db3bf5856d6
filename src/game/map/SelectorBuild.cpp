#include "game/map/SelectorBuild.h"

#include "engine/Time.h"
#include "game/map/BuildingView.h"
#include "game/map/CoordUtils.h"
#include "game/map/MapGrid.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"

SelectorBuild& SelectorBuild::Make(Object* parent) {
    Object& object = Object::Make("SelectorBuild", parent);
    object.SetActive(false);
    return object.Add<SelectorBuild>();
}

void SelectorBuild::Init(int width, int height) {
    _tiles.Become(FootprintTiles::Look::Frame, SortingLayer::Shadow);
    _tiles.Lay(Host(), width, height);
    for (int row = 0; row < _tiles.Height(); ++row)
        for (int column = 0; column < _tiles.Width(); ++column)
            _tiles.At(row, column).SetTint({0.21568628f, 0.7647059f, 0.93333334f, 1});
    Host().SetActive(true);
    _windowSeen = 0;
}

bool SelectorBuild::LiesAround(const BuildingView& view) const {
    return Host().ActiveSelf() && Host().WorldPosition().xy() == view.Host().WorldPosition().xy();
}

void SelectorBuild::Update() {
    constexpr double kUntilTheNextOpens = 0.4;
    const int speaker = DialogSystem::IsTalking() ? 1 : 0;  // the words of a character are a window, too, but don't count here
    if (PanelSystem::OpenedCount() + DialogSystem::OpenedCount() > speaker)
        _windowSeen = Time::Now();
    else if (_windowSeen > 0 && Time::Now() > _windowSeen + kUntilTheNextOpens)
        Hide();
}

void SelectorBuild::LieOnNeighbours() {
    constexpr float kCellsBefore = 1.1f;
    _tiles.Become(FootprintTiles::Look::Line, SortingLayer::Building);
    _tiles.Lay(Host(), _tiles.Width(), _tiles.Height());
    const Vec3 place = Host().WorldPosition();
    Host().SetWorldPosition({place.xy(), place.z - kCellsBefore * MapGrid::kDepth * IsometricUtils::kTileHeight / 2});
}
