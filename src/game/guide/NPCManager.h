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

// Starts the conversations of the configuration (DialogData) when something happens on the farm: each one once, and one at a
// time. They cover the screen, so they wait until the player pauses. Conversations about everyday events are dropped if they
// can't start soon; the next such event starts them again.
class NPCManager final : public Component {
 public:
    void Start() override;
    bool IsAboutToTalk() const;  // a conversation about more than an everyday event is waiting: the guide lets it go first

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

    std::vector<const Conversation*> _coming;  // wait for a quiet moment, or are on the screen
};
