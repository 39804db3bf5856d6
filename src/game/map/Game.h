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

// The farm scene, null outside it. It holds the map, the camera and the buildings, and decides what a
// touch on the map means. What else happens on the farm begins in game/farm/Opening.cpp.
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
    bool NewLevelWaits = false;  // its window opens before any other
    bool IsRepairedBoatPier = true;
    bool IsInPanel() const;   // the player is busy with a panel or his friends: nothing opens by itself
    bool HasGoneOn() const;   // while an answer is told: he has turned to something else since he asked, and the view is his
    static bool IsCovered();  // by an advert or the store's question, which hears the keys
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
    std::unique_ptr<TouchInput> _touch;
    bool _fpWaitResponse = false;
};
