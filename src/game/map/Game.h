#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/Object.h"
#include "engine/draw/Sprite.h"
#include "game/map/BuildingRegistry.h"
#include "game/map/Cell.h"
#include "game/map/GameMode.h"

class BuildingMover;
class CursorBuild;
class GameUI;
class MainCameraController;
class MapBg;
class MapGrid;
class MovedElement;
class SelectorBuild;
class TouchInput;

// The farm scene: the map, the camera, the buildings, and what a touch on the map means. What else happens on the farm begins
// in game/farm/Opening.cpp.
class Game final : public Component {
 public:
    // ---- the scene
    Ref<Object> MapContent;  // the parent of everything on the map
    Ref<MapGrid> Map;
    Ref<::MapBg> MapBg;
    Ref<MainCameraController> CamController;
    Ref<::SelectorBuild> SelectorBuild;
    Ref<::CursorBuild> CursorBuild;
    Ref<::GameUI> GameUI;
    Ref<Object> BeePlace;  // the parent of flying bees, which are drawn above the land

    // ---- buildings (look them up with BuildingUtils.h)
    BuildingRegistry Buildings;
    std::vector<Ref<Building>> NotOpenedBuildings;  // on land that is not bought
    Ref<BuildingMover> Mover;                       // null while buildings cannot be moved
    Ref<Building> MovedBuilding;                    // the one that is being placed or moved
    bool DropBuildingNetworkWait = false;           // a moved building waits for the server

    // ---- touch
    ::GameMode GameMode = GameMode::Normal;
    int TouchCount = 0;                          // fingers on the screen in this frame; a held mouse button counts as one
    Vec2 ScreenPointPosition, MapPointPosition;  // of the pointer
    Ref<::MovedElement> MovedElement;            // a tool or seed that is dragged over the map
    void SetGameMode(::GameMode mode);           // also restarts the queue of windows, which waits for Normal
    void SetGameModeNormal() { SetGameMode(GameMode::Normal); }
    void SetGMNormal();  // also ends what the mode was for: puts back a moved building or tool
    void ResetToolMode();

    // ---- services
    bool TutorialActive = false;
    bool NewLevelWaits = false;  // the window of the new level waits, and opens before any other
    bool IsRepairedBoatPier = true;
    bool IsInPanel() const;  // the player has just used a panel or the list of friends: no window opens by itself
    // For callbacks of requests: the player has done something else since the request, so leave the view alone.
    bool HasGoneOn() const;
    static bool IsCovered();  // by an advert or the store's payment sheet, which receive the keys
    void ForcePing();
    void GotoFriend(std::int64_t shortUid);  // visits the farm of any player
    Sprite GetStiker(std::string_view id) const;

    // Null outside the farm scene.
    static Game* Here();

    Game();
    ~Game() override;
    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

 private:
    std::unique_ptr<TouchInput> _touch;
    bool _fpWaitResponse = false;
};
