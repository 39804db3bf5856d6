#include "game/map/Removal.h"

#include "base/Log.h"
#include "game/ui/UIUtils.h"

void RequestRemoval(Building& building, RemovalRequest request, Reply removed, Callback<> failed) {
    if (building.IsRemoveNow) return failed();
    const Ref<Building> alive = building;
    if (!ProjectUtils::CheckIsCanBuy(request.Price)) {
        const ProjectUtils::Consums price = request.Price;
        const auto bought = [alive, request = std::move(request), removed, failed](const ProjectUtils::Consums& missing) {
            Guarded("Error in send analytics events", [&] { request.Bought(missing); });
            if (alive)
                RequestRemoval(*alive, request, removed, failed);
            else
                failed();
        };
        return UIUtils::UseDialogBuyItem(price, bought, [failed] { failed(); });
    }
    building.IsRemoveNow = true;
    ProjectUtils::RemoveConsum(request.Price);
    request.Send(
        &building,
        [alive, removed](const std::string& reply) {
            if (alive) removed(reply);
        },
        [alive, price = request.Price, failed] {
            ProjectUtils::AddConsum(price);
            if (alive) alive->IsRemoveNow = false;
            failed();
        });
}
