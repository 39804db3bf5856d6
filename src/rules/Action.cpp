#include "rules/Action.h"

#include "rules/Inventory.h"
#include "rules/Tasks.h"

namespace Actions {

void Count(OwnFarm& farm, const Consums& price, const Outcome& outcome) {
    TaskUtils::RemoveConsum(farm, price);
    for (const Outcome::Step& step : outcome.Steps)
        TaskUtils::ProcessByType(farm, step.Type, step.Amount, step.Payload, step.Unique);
    TaskUtils::AddConsum(farm, outcome.Gained);
}

void PayOut(OwnFarm& farm, const Consums& price, const Outcome& outcome) {
    Inventory::Give(farm, outcome.Gained);
    Inventory::Give(farm, outcome.Uncounted);
    Count(farm, price, outcome);
}

}  // namespace Actions
