#include "game/guide/InfoAlert.h"

#include <algorithm>

#include "engine/Tween.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/Session.h"
#include "game/guide/TutorialAlfred.h"
#include "game/map/BuildingUtils.h"
#include "game/map/BuildingView.h"
#include "game/map/GameUI.h"
#include "game/map/Windows.h"
#include "game/ui/PanelSystem.h"

InfoAlert* InfoAlert::Make() {
    GameUI* screen = GameUI::Here();
    Object* bubble = screen && screen->Indicators ? Templates::Make("InfoAlert", screen->Indicators.Get()) : nullptr;
    return bubble ? &bubble->Add<InfoAlert>() : nullptr;
}

void InfoAlert::Tell(std::string_view key) {
    if (key == _key) return;
    _key = key;
    if (!key.empty()) Host().Need<Label>("Text").SetKey(key, WithPlayersName());
    Pop(!key.empty());
}

void InfoAlert::Pop(bool shown) {
    constexpr float kSeconds = 0.3f;
    Object& content = Host().Need("Content");
    Tweens::Kill(content);
    if (shown) Host().SetAsLastSibling(), content.SetActive(true), content.SetScale(0.01f);
    ScaleTo(content, shown ? 1 : 0.01f, kSeconds).SetEase(shown ? Ease::OutBack : Ease::InBack).OnComplete([&content, shown] {
        content.SetActive(shown);
    });
}

// Between the counters and not half beyond the edge, or else below the chain's sign.
void InfoAlert::LateUpdate() {
    // What hangs from the screen's upper edge and stands at its left one, and how far the bubble may slide onto the roof.
    constexpr float kCounters = 76, kChain = 104, kFriendsCard = 172, kButtons = 110, kRoof = 80, kGap = 8;
    const Building* house = BuildingUtils::GetBuildingByType("guest_house");
    const Camera* camera = Camera::Main();
    if (!house || !camera) return;
    const Vec2 above = house->View.Host().WorldPosition().xy() + house->View.CenterTopObject.xy();
    Vec2 point = camera->ToScreen(above);
    const Object* sign = GameUI::Here()->Host().Find("ChainTask");
    const bool chain = sign && sign->Active(), guest = Session::OnFriendFarm();
    const float unit = Host().ToWorld().a, half = Host().Rect->Width() / 2 * unit, high = Host().Rect->Height() * unit;
    const float highest = float(Screen::Height()) - (guest ? kFriendsCard : chain ? kChain : kCounters) * unit - high;
    if (guest && point.y < highest + kRoof * unit) point.y = std::min(point.y, highest);
    const bool fits =
        point.x - half > kButtons * unit && point.x + half < float(Screen::Width()) && point.y > 0 && point.y <= highest;
    if (!fits) point = {float(Screen::Width()) / 2, float(Screen::Height()) - (chain ? kChain : kGap) * unit - high};
    Host().SetWorldPosition(point);
    const bool covered = (guest && !fits) || (PanelSystem::OpenedCount() > 0 ? fits || chain : !fits && Windows::IsDialogOpen());
    Get<CanvasGroup>()->Alpha = covered ? 0 : 1;
    if (fits == _atHouse) return;
    _atHouse = fits;
    Host().Need("Tail").SetActive(fits);
    if (!_key.empty()) Pop(true);
}
