#pragma once

#include <string_view>

#include "engine/Component.h"
#include "engine/Routine.h"

class DialogNPC;
struct E_BuildingRepair;
struct E_ChangeLevel;
struct E_ChangeTotalConsum;
namespace Net::Static {
struct DialogData;
}

// Lets the people of the valley talk to each other when something has happened on the farm: the conversations of the
// configuration, each once, and one after the other. Those that wait outlast a visit to a neighbour.
class NPCManager final : public Component {
 public:
    void Start() override;

 private:
    using Conversation = Net::Static::DialogData;

    void Trigger(std::string_view event, std::string_view value = {});
    void FirstSessionOfTheDay();
    bool MayOpen(const Conversation& talk) const;
    void Play(const Conversation& talk);
    Routine OpenWhenFree(float patience);
    void Ended();

    void OnLevel(const E_ChangeLevel& event);
    void OnBuilding(const E_BuildingRepair& event);
    void OnConsum(const E_ChangeTotalConsum& event);
    template <const char* Event>
    void On() {
        Trigger(Event);
    }

    bool _isShown = false;
};
