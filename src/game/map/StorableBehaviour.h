#pragma once

#include "game/map/DefaultBehaviour.h"

// A decoration: it can be put back into storage. Things that also do something derive from it.
class StorableBehaviour : public DefaultBehaviour {
 public:
    using DefaultBehaviour::DefaultBehaviour;
    void Activate() override;
    void Remove() override;  // into storage

 protected:
    void OpenActions();  // what can be done with it
};

// The sprinkler shows what it waters while its panel is open.
class SprinkleBehaviour final : public StorableBehaviour {
 public:
    using StorableBehaviour::StorableBehaviour;
    void Activate() override;

 private:
    void AreaSetVisible(bool visible);
};
