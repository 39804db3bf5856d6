#pragma once

#include "game/core/Singleton.h"

struct E_ServerEvent;

// Makes the game's own SE_ events of what the server tells without being asked.
class ServerEventManager final : public SingletonNET<ServerEventManager>, public Owner {
 public:
    void Init();  // on every start of the loading scene

 private:
    friend class SingletonNET<ServerEventManager>;
    ServerEventManager() = default;
    void OnServerEvent(const E_ServerEvent& event);
};
