#include "game/map/PressAndHold.h"

#include <algorithm>

#include "engine/Input.h"
#include "engine/Time.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/core/events/MapEvents.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingMover.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/RegionGate.h"
#include "game/map/Windows.h"

void PressAndHold::Down(Building& building) {
    _previouslyDown = false;  // Up isn't called when a second finger or a window has ended the last press
    if (building.IsRemoveNow || Windows::IsDialogOpen()) return;
    _previouslyDown = true;
    _movedTouch = false;
    _downPos = Input::MousePosition();
    const Global& global = *Global::Instance();
    if (building.Moveable() && !global.IsFriendFarm && global.Game && global.Game->Mover &&
        RegionGate::IsOwned(building.View.RegionId)) {
        _held = building;
        _since = Time::UnscaledNow();
        _ring = false;
    }
    if (building.Behavior) building.Behavior->OnMouseDown();
}

void PressAndHold::Drag(Building& building) {
    if ((Input::MousePosition() - _downPos).Length() >= kTapReach) _movedTouch = true;
    if (_movedTouch) Drop();
    if (building.Behavior) building.Behavior->OnMouseMove();
}

void PressAndHold::Exit() { Drop(); }

void PressAndHold::Up(Building& building) {
    Drop();
    if (building.Behavior) {
        building.Behavior->OnMouseUp();
    } else if (IsTap() && !Global::Instance()->IsFriendFarm) {
        // A lock or a barrier has no behaviour: a tap on it offers the land that it closes.
        Windows::CloseAll();
        RegionGate{.Region = building.View.RegionId}.Passes(building.View);
    }
    _previouslyDown = _movedTouch = false;
}

void PressAndHold::Drop() {
    if (!_held) return;
    _held = nullptr;
    if (std::exchange(_ring, false))
        if (const Ref<Game> game = Game::Here(); game && game->Mover) game->Mover->HoldEnds();
}

void PressAndHold::Frame() {
    if (!_held) return;
    const Ref<Game> game = Game::Here();
    if (!game || !game->Mover || Windows::IsDialogOpen()) return Drop();
    if (game->DropBuildingNetworkWait || Time::UnscaledNow() < _since + double(kDelay)) return;
    if (!_ring) {
        _ring = true;
        _shown = 0;
        game->Mover->HoldBegins(*_held);
        return;
    }
    _shown += Time::UnscaledDelta();
    EventManager::TriggerEvent(E_DragProgressUpdate{std::min(1.0f, _shown / kFill)});
    if (_shown < kFill || !_held) return;
    const Ref<Building> building = _held;
    Drop();
    _movedTouch = true;  // the release doesn't count as a tap
    game->Mover->Grab(*building);
}
