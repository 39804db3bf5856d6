#pragma once

#include "game/map/DefaultBehaviour.h"

// A decoration: it can be put back into storage. Things that also do something derive from it.
class StorableBehaviour : public DefaultBehaviour {
 public:
    using DefaultBehaviour::DefaultBehaviour;
    void Activate() override;
    void Remove() override;  // puts it into storage

 protected:
    void OpenActions();  // opens the panel with what can be done with it
};
