#pragma once

#include "engine/Component.h"

// Shows on the submarine's pier a crate for each box, with a tick when it is filled. Some servers send no boxes during a voyage:
// then Alfred stands there. It is a component of the pier's view.
class SubmarinePierBoxesBoard final : public Component {
 public:
    static bool HasButler();
    void Start() override;

 private:
    void Refresh();
};
