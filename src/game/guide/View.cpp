#include "game/guide/View.h"

#include "game/guide/Script.h"

GuideView Decide(const GuidePart& part, const GuideScene& now) {
    constexpr double kSees = 2, kReads = 5, kIsLost = 6, kHasLooked = 25;  // seconds
    const bool arranges = now.Mode == GameMode::BuildingMove || now.Mode == GameMode::ConstructionBuilding;
    GuideView view;

    // A new level would cut him short. What the player has opened he sees for a moment before somebody speaks; and
    // nobody closes another building's panel with which he still works.
    const double busy = now.Top == GuideScene::Farm ? 0 : now.Top == GuideScene::Panel && !now.IsInPanel ? kReads : kSees;
    if (!part.IsTask() && !now.IsTold && now.Mode == GameMode::Normal && !now.LevelWaits)
        view.Speaks = now.Top == GuideScene::Words || (now.IsFree && now.Rested >= busy);

    // Also at what he speaks of. Whoever carries a tool looks for the place to use it. A customer can wait while somebody reads.
    if (now.HasPress && (part.IsTask() ? now.Mode != GameMode::UseTool : now.IsTold))
        view.Arrow = GuideView::Press;
    else if (now.HasWayOut && now.Rested >= (part.Id < 0 ? kHasLooked : kIsLost))
        view.Arrow = GuideView::WayOut;
    view.MakesRoom = now.Collides && now.Rested >= kReads;

    const bool onFarm = now.Top < GuideScene::Window && !arranges && now.Mode != GameMode::FastBuildingMove;
    if (!part.IsTask() || view.Arrow || !onFarm || !now.HasPlace) return view;
    view.Arrow = GuideView::Place;
    // Whoever still sows or feeds keeps his view until he is done; the arrow's sign at the edge of the screen tells him.
    // So does whoever works for a customer, unless he hesitates, and whoever only looks at his valley meanwhile.
    const bool watches = part.Id >= 0 || now.Rested >= (now.IsOwnView ? kHasLooked : kSees);
    view.Looks = now.Mode == GameMode::Normal && now.Top == GuideScene::Farm && now.IsFree && now.IsNewPlace && watches;
    view.ClosesPanels = now.Mode == GameMode::Normal && now.Top == GuideScene::Panel && now.IsCovered && now.Rested >= kReads;
    return view;
}
