#include <gtest/gtest.h>

#include <ostream>

#include "game/guide/Script.h"
#include "game/guide/View.h"

static std::ostream& operator<<(std::ostream& out, const GuideView& view) {
    constexpr const char* kArrows[] = {"", " press", " way out", " place"};
    return out << "shows" << kArrows[view.Arrow] << (view.Speaks ? " speaks" : "") << (view.MovesCamera ? " looks" : "")
               << (view.ClosesPanels ? " closes panels" : "") << (view.MakesRoom ? " makes room" : "");
}

TEST(GuideViewTest, DependsOnWhatIsOnTheScreen) {
    using enum GuideScene::On;
    using enum GuideView::At;
    const auto never = [] { return false; };
    const GuidePart phrase{.Says = "tutor.seed.1"}, task{.Done = never}, wish{.Id = -1, .Done = never};
    const struct {
        const char* what;
        const GuidePart& part;
        GuideScene now;
        GuideView view;
    } kCases[] = {
        {"a phrase", phrase, {}, {.Speaks = true}},
        {"a phrase, while goods fly", phrase, {.IsFree = false}, {}},
        {"the next phrase, while goods fly", phrase, {.Top = Phrase, .IsFree = false}, {.Speaks = true}},
        {"the next phrase, and a new level", phrase, {.Top = Phrase, .LevelWaits = true}, {}},
        {"a phrase while the player uses a tool", phrase, {.Mode = GameMode::UseTool}, {}},
        {"a phrase about the panel that the player looks at",
         phrase,
         {.Top = Panel, .Rested = 3, .HasPlace = true, .IsInPanel = true},
         {.Speaks = true}},
        {"a phrase while the player fills a workshop", phrase, {.Top = Panel, .Rested = 3}, {}},
        {"a phrase while a panel is open but not used", phrase, {.Top = Panel, .Rested = 6}, {.Speaks = true}},
        {"a phrase over a window that has just come", phrase, {.Top = Window, .Rested = 1}, {}},
        {"a phrase over a window that the player knows",
         phrase,
         {.Top = Window, .Rested = 3, .HasWayOut = true},
         {.Speaks = true}},
        {"a phrase that waits for a player who stays in a window",
         phrase,
         {.Top = Window, .Rested = 7, .HasWayOut = true},
         {.Arrow = WayOut, .Speaks = true}},
        {"a phrase about a button", phrase, {.Top = Phrase, .IsPhraseShown = true, .HasPress = true}, {.Arrow = Press}},

        {"a place", task, {.Rested = 1, .HasPlace = true, .IsNewPlace = true}, {.Arrow = Place, .MovesCamera = true}},
        {"a place, while the player moves the map", task, {.HasPlace = true, .IsNewPlace = true}, {.Arrow = Place}},
        {"a place for a customer's wish", wish, {.Rested = 1, .HasPlace = true, .IsNewPlace = true}, {.Arrow = Place}},
        {"a place for a customer's wish, to somebody who hesitates",
         wish,
         {.Rested = 3, .HasPlace = true, .IsNewPlace = true},
         {.Arrow = Place, .MovesCamera = true}},
        {"a place for a customer's wish, to somebody who looks at the sea",
         wish,
         {.Rested = 15, .HasPlace = true, .IsNewPlace = true, .IsOwnView = true},
         {.Arrow = Place}},
        {"a place that the player knows", task, {.HasPlace = true}, {.Arrow = Place}},
        {"a place, while goods fly",
         task,
         {.Rested = 3, .IsFree = false, .HasPlace = true, .IsNewPlace = true},
         {.Arrow = Place}},
        {"a tool in the panel of the place", task, {.Top = Panel, .HasPress = true, .HasPlace = true}, {.Arrow = Press}},
        {"a tool that the player carries",
         task,
         {.Top = Panel, .Mode = GameMode::UseTool, .HasPress = true, .HasPlace = true, .IsNewPlace = true},
         {.Arrow = Place}},
        {"a panel beside the place", task, {.Top = Panel, .Rested = 60, .HasPlace = true}, {.Arrow = Place}},
        {"a panel over the place", task, {.Top = Panel, .Rested = 4, .HasPlace = true, .IsCovered = true}, {.Arrow = Place}},
        {"a panel over the place, after the time to read it",
         task,
         {.Top = Panel, .Rested = 6, .HasPlace = true, .IsCovered = true},
         {.Arrow = Place, .ClosesPanels = true}},
        {"a window", task, {.Top = Window, .Rested = 5, .HasWayOut = true, .HasPlace = true}, {}},
        {"a window, after the time to read it",
         task,
         {.Top = Window, .Rested = 7, .HasWayOut = true, .HasPlace = true},
         {.Arrow = WayOut}},
        {"a shop that the player reads while a customer waits",
         wish,
         {.Top = Window, .Rested = 20, .HasWayOut = true, .HasPlace = true},
         {}},
        {"a building where none can stand",
         task,
         {.Mode = GameMode::ConstructionBuilding, .Rested = 5.5, .HasWayOut = true, .HasPlace = true, .Collides = true},
         {.MakesRoom = true}},
    };
    for (const auto& [what, part, now, view] : kCases) EXPECT_EQ(Decide(part, now), view) << what;
}
