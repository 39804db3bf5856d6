#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Routine.h"

struct E_BuildingRepair;
struct E_ChangeLevel;
struct E_ChangeTotalConsum;
struct E_CompleteOrder;
namespace Net::Static {
struct DialogData;
}

// Lets the people of the valley talk to each other about what has just happened on the farm: the conversations of the
// configuration, each once and one after the other. They fill the screen, so they wait until the player's hands rest. What people
// say about every day's work is only of interest for a moment, and then waits for the next occasion.
class NPCManager final : public Component {
 public:
    void Start() override;
    bool IsAboutToTalk() const;  // about more than what happens every day: the guide lets them speak first

 private:
    using Conversation = Net::Static::DialogData;
    struct Occasion;
    static const Occasion kOccasions[];
    static const Occasion& OccasionOf(const Conversation& talk);

    void Trigger(std::string_view event, std::string_view value = {});
    void FirstSessionOfTheDay();
    bool MayOpen(const Conversation& talk) const;
    void Play(const Conversation& talk);
    Routine OpenAtItsMoment(const Conversation& talk, const Occasion& occasion);

    void OnLevel(const E_ChangeLevel& event);
    void OnBuilding(const E_BuildingRepair& event);
    void OnConsum(const E_ChangeTotalConsum& event);
    void OnLighthouse();
    void OnPierOrder();
    void OnVisitorsOrder(const E_CompleteOrder& event);
    template <const char* Event>
    void On() {
        Trigger(Event);
    }

    std::vector<const Conversation*> _coming;  // wait for their moment, or are on the screen
};
