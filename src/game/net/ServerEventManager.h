#pragma once

#include "game/core/Singleton.h"

struct E_ServerEvent;

// Turns the events that the server pushes into the game's SE_ events.
class ServerEventManager final : public SingletonNET<ServerEventManager>, public Owner {
 public:
    void Init();  // call at every start of the loading scene

 private:
    friend class SingletonNET<ServerEventManager>;
    ServerEventManager() = default;
    void OnServerEvent(const E_ServerEvent& event);
};
