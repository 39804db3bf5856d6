#include "game/guide/View.h"

#include "game/guide/Script.h"

GuideView Decide(const GuidePart& part, const GuideScene& now) {
    constexpr double kSees = 2, kReads = 5, kIsLost = 6, kHasLooked = 25;  // seconds
    const bool arranges = now.Mode == GameMode::BuildingMove || now.Mode == GameMode::ConstructionBuilding;
    GuideView view;

    // The player has a moment to look at what he has opened before the guide speaks, and longer in another building's panel,
    // which the words would close. While a new level waits the guide is silent, for its window would cut him short.
    const double busy = now.Top == GuideScene::Farm ? 0 : now.Top == GuideScene::Panel && !now.IsInPanel ? kReads : kSees;
    if (!part.IsTask() && !now.IsTold && now.Mode == GameMode::Normal && !now.LevelWaits)
        view.Speaks = now.Top == GuideScene::Words || (now.IsFree && now.Rested >= busy);

    // The arrow shows what to press for a task, or what the words on the screen are about; not while a tool is in use, which
    // wants its place on the map. A player who is lost is shown the way out of a window: later when he is only led to a
    // customer's wish.
    if (now.HasPress && (part.IsTask() ? now.Mode != GameMode::UseTool : now.IsTold))
        view.Arrow = GuideView::Press;
    else if (now.HasWayOut && now.Rested >= (part.Id < 0 ? kHasLooked : kIsLost))
        view.Arrow = GuideView::WayOut;
    view.MakesRoom = now.Collides && now.Rested >= kReads;

    const bool onFarm = now.Top < GuideScene::Window && !arranges && now.Mode != GameMode::FastBuildingMove;
    if (!part.IsTask() || view.Arrow || !onFarm || !now.HasPlace) return view;
    view.Arrow = GuideView::Place;
    // The view goes there by itself only when the player has nothing in hand; otherwise the arrow at the edge of the screen has
    // to do. For a customer's wish he also has to hesitate, and longer where he has moved the view himself.
    const bool watches = part.Id >= 0 || now.Rested >= (now.IsOwnView ? kHasLooked : kSees);
    view.Looks = now.Mode == GameMode::Normal && now.Top == GuideScene::Farm && now.IsFree && now.IsNewPlace && watches;
    view.ClosesPanels = now.Mode == GameMode::Normal && now.Top == GuideScene::Panel && now.IsCovered && now.Rested >= kReads;
    return view;
}
