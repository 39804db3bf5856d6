#include "game/guide/View.h"

#include "game/guide/Script.h"

GuideView Decide(const GuidePart& part, const GuideScene& now) {
    constexpr double kRests = 1, kSees = 2, kReads = 5, kIsLost = 6, kHasLooked = 25;  // seconds
    const bool arranges = now.Mode == GameMode::BuildingMove || now.Mode == GameMode::ConstructionBuilding;
    GuideView view;

    // The player gets a moment to look at an open window or panel before the guide speaks, and more time in the panel of
    // another building, because the phrase closes panels. Before the window of a new level the guide is silent: it would
    // interrupt the phrase.
    const double busy = now.Top == GuideScene::Farm ? 0 : now.Top == GuideScene::Panel && !now.IsInPanel ? kReads : kSees;
    if (!part.IsTask() && !now.IsPhraseShown && now.Mode == GameMode::Normal && !now.LevelWaits)
        view.Speaks = now.Top == GuideScene::Phrase || (now.IsFree && now.Rested >= busy);

    // The arrow points at what to press for a task, or at what the phrase on the screen is about. While a tool is in use, it
    // points at the place on the map instead. After some seconds without a touch it points at the way out of the window; later
    // if the guide only helps with one of GuideSideTasks (negative Ids).
    if (now.HasPress && (part.IsTask() ? now.Mode != GameMode::UseTool : now.IsPhraseShown))
        view.Arrow = GuideView::Press;
    else if (now.HasWayOut && now.Rested >= (part.Id < 0 ? kHasLooked : kIsLost))
        view.Arrow = GuideView::WayOut;
    view.MakesRoom = now.Collides && now.Rested >= kReads;

    const bool onFarm = now.Top < GuideScene::Window && !arranges && now.Mode != GameMode::FastBuildingMove;
    if (!part.IsTask() || view.Arrow || !onFarm || !now.HasPlace) return view;
    view.Arrow = GuideView::Place;
    // The camera moves by itself only when the player isn't doing anything else; otherwise the arrow at the edge of the screen
    // must be enough. When the guide only helps with one of GuideSideTasks, the camera also waits until the player hesitates, and
    // longer if the player has moved it.
    const double pause = part.Id >= 0 ? kRests : now.IsOwnView ? kHasLooked : kSees;
    view.MovesCamera =
        now.Mode == GameMode::Normal && now.Top == GuideScene::Farm && now.IsFree && now.IsNewPlace && now.Rested >= pause;
    view.ClosesPanels = now.Mode == GameMode::Normal && now.Top == GuideScene::Panel && now.IsCovered && now.Rested >= kReads;
    return view;
}
