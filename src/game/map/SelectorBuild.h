#pragma once

#include <vector>

#include "engine/Object.h"

class SpriteRenderer;

// The frame around the footprint of the building that is selected.
class SelectorBuild final : public Component {
 public:
    static SelectorBuild& Make(Object* parent);
    void Init(int width, int height);      // lays it out and shows it; its place is the anchor's
    void Hide() { Host().SetActive(false); }

 private:
    std::vector<Ref<SpriteRenderer>> m_tiles;
};
