#include "game/map/WayBack.h"

#include <algorithm>

#include "engine/ui/Button.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/map/GameUI.h"
#include "game/map/GoToRules.h"
#include "game/map/UiIndicator.h"
#include "game/ui/DialogSystem.h"

namespace {

// The visitors whose windows no button of the main screen opens.
struct Visitor {
    std::string_view window, kind;
};
constexpr Visitor kVisitors[] = {{"DialogLucas", "lucas"}, {"DialogIrma", "irma"}, {"DialogTunnelRoad", "tunnel_road"}};

Ref<Object> sign;

void ShowWayBack(const Visitor& visitor) {
    constexpr float kStays = 180;  // seconds
    Building* building = BuildingUtils::GetBuildingByType(visitor.kind);
    GameUI* screen = GameUI::Here();
    if (sign) sign->Destroy();
    sign = building && screen ? screen->AddUiIndicator(*building) : nullptr;
    if (!sign) return;
    UiIndicator& arrow = *sign->Get<UiIndicator>();
    arrow.Hop();
    arrow.Invoke("the way back is forgotten", kStays, [&arrow] { arrow.Host().Destroy(); });
    sign->Get<Button>()->OnClick.Listen(arrow, [building = Ref(*building)] {
        if (building && building->Behavior) building->Behavior->Activate();
    });
    DialogSystem::Here()->OnDialogOpen.Listen(arrow, [&arrow, window = visitor.window](const Dialog& dialog) {
        if (dialog.Name() == window) arrow.Host().Destroy();
    });
}

}  // namespace

void GoToProductAndBack(const Net::Static::ProductData& product) {
    const auto from =
        std::ranges::find_if(kVisitors, [](const Visitor& visitor) { return DialogSystem::IsOpen(visitor.window); });
    ProjectUtils::GoToProduceProduct(product);
    if (from != std::end(kVisitors) && !DialogSystem::IsOpen(from->window)) ShowWayBack(*from);
}
