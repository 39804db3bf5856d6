#pragma once

#include <string_view>

#include "engine/Component.h"

// A short text that a character says while the player goes on playing. It is at the lower edge of the screen, and disappears
// after the time needed to read it.
class Remark final : public Component {
 public:
    void Start() override;
    void Update() override;
    void Say(std::string_view person, std::string_view key);

 private:
    bool IsCovered() const;
    double _shortest = 0, _leavesAt = 0;
};
