#pragma once

#include <string>
#include <string_view>

#include "engine/Object.h"

// The guide's hint: what is to be done, at the top of the screen. A visitor is greeted at the guest house.
class InfoAlert final : public Component {
 public:
    static InfoAlert* Make();                                        // null while there is no main screen
    void Tell(std::string_view task, std::string_view before = {});  // "": nothing; and what has to come before it

    void LateUpdate() override;

 private:
    void Greet();
    void Write();
    bool StandOnHouse();
    bool IsUnderNotice() const;
    std::string _task, _before;
};
