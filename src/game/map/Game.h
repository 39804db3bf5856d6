#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/Object.h"
#include "engine/Routine.h"
#include "engine/draw/Sprite.h"
#include "game/core/TickTimer.h"
#include "game/map/BuildingRegistry.h"
#include "game/map/Cell.h"
#include "game/map/GameMode.h"

class BuildingMover;
class CursorBuild;
class Dialog;
class GameUI;
class MainCameraController;
class MapBg;
class MapGrid;
class MovedElement;
class SelectorBuild;
class TouchInput;
struct E_ChangeLevel;
struct E_ChangeTotalConsum;
struct E_GridGenerated;
namespace GrowthUtils {
struct Grass;
}
struct E_NeedChangeLevel;

// The farm scene, null outside it. It holds the map, the camera and the buildings, and decides what a
// touch on the map means. Its parts that join features live in game/farm/.
class Game final : public Component {
 public:
    // ---- the scene
    Ref<Object> MapContent;  // everything on the map is below it
    Ref<MapGrid> Map;
    Ref<::MapBg> MapBg;
    Ref<MainCameraController> CamController;
    Ref<::SelectorBuild> SelectorBuild;
    Ref<::CursorBuild> CursorBuild;
    Ref<::GameUI> GameUI;
    Ref<Object> BeePlace;  // bees fly here, above the land

    // ---- buildings (BuildingUtils.h asks them)
    BuildingRegistry Buildings;
    std::vector<Ref<Building>> NotOpenedBuildings;  // on land that is not bought
    Ref<BuildingMover> Mover;                       // null while buildings cannot be moved
    Ref<Building> MovedBuilding;                    // placed or moved now
    bool DropBuildingNetworkWait = false;           // a move waits for the server

    // ---- touch
    ::GameMode GameMode = GameMode::Normal;
    int TouchCount = 0;                          // of this frame; a held mouse button is one
    Vec2 ScreenPointPosition, MapPointPosition;  // of the pointer
    Ref<::MovedElement> MovedElement;            // a tool or seed that is dragged over the map
    void SetGameMode(::GameMode mode);           // lets a waiting window open when it is Normal
    void SetGameModeNormal() { SetGameMode(GameMode::Normal); }
    void SetGMNormal();  // also ends what the mode was doing
    void ResetToolMode();

    // ---- services
    bool TutorialActive = false;
    bool IsRepairedBoatPier = true;
    void ForcePing();
    void GotoFriend(std::int64_t shortUid);  // visits the farm of any player
    Sprite GetStiker(std::string_view id) const;

    static Game* Here();

    Game();
    ~Game() override;
    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

 private:
    void OnEventTick();
    void GrassUpdate();
    void AddGrass(const Cells& cells, const GrowthUtils::Grass& grass);
    void GiftsUpdate();
    void NectarUpdate();
    void ReportStart();
    void OnOneMinuteTimerTick();
    void OnGridGenerated(const E_GridGenerated& event);
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change);
    void OnChangeLevel(const E_ChangeLevel& change);
    void OnChangeTotalXP();
    void OnNeedChangeLevel(const E_NeedChangeLevel& need);
    Routine OpenNewLevel(float delay);
    void OnDialogOpen(const Dialog& dialog);

    std::unique_ptr<TouchInput> _touch;
    TickTimer _eventTimer{500}, _oneMinuteTimer{60000};
    bool _newLevelDialogIsRunning = false, _fpWaitResponse = false;
};
