#pragma once

#include "engine/Component.h"

// What stands on the submarine's pier: a crate for each box, with a tick when it is filled. While there are none Alfred
// keeps watch. It sits on the pier's view.
class SubmarineBoard final : public Component {
 public:
    static bool HasButler();
    void Start() override;

 private:
    void Refresh();
};
