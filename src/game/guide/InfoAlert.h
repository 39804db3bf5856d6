#pragma once

#include <string>
#include <string_view>

#include "engine/Object.h"

// The guide's hint at the top of the screen: what the player should do next. On a friend's farm it greets the player at the
// guest house.
class InfoAlert final : public Component {
 public:
    static InfoAlert* Make();  // null while there is no main screen
    // Text keys: the task, and what has to be done first; an empty task hides the hint.
    void Tell(std::string_view task, std::string_view before = {});

    void LateUpdate() override;

 private:
    void Greet();
    void Write();
    bool StandOnHouse();
    bool IsUnderNotice() const;
    std::string _task, _before;
};
