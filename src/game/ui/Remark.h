#pragma once

#include <string_view>

#include "engine/Component.h"

// What somebody says in passing, at the lower edge of the screen. It stays until it has been read, and the farm goes on
// meanwhile.
class Remark final : public Component {
 public:
    void Start() override;
    void Update() override;
    void Say(std::string_view person, std::string_view key);

 private:
    bool IsCovered() const;
    double _shortest = 0, _leavesAt = 0;
};
