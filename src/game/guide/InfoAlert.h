#pragma once

#include <string>
#include <string_view>

#include "engine/Object.h"

// The bubble above the guest house, in which the butler repeats what is to be done; a visitor is greeted.
class InfoAlert final : public Component {
 public:
    static InfoAlert* Make();         // null while there is no main screen
    void Tell(std::string_view key);  // "": nothing

    void LateUpdate() override;

 private:
    void Pop(bool shown);
    std::string _key;
    bool _atHouse = true;
};
