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
    const GuidePart words{.Says = "tutor.seed.1"}, task{.Done = never}, wish{.Id = -1, .Done = never};
    const struct {
        const char* what;
        const GuidePart& part;
        GuideScene now;
        GuideView view;
    } kCases[] = {
        {"words", words, {}, {.Speaks = true}},
        {"words, while goods fly", words, {.IsFree = false}, {}},
        {"more words, while goods fly", words, {.Top = Words, .IsFree = false}, {.Speaks = true}},
        {"more words, and a new level", words, {.Top = Words, .LevelWaits = true}, {}},
        {"words while the player uses a tool", words, {.Mode = GameMode::UseTool}, {}},
        {"words about the panel that the player looks at",
         words,
         {.Top = Panel, .Rested = 3, .HasPlace = true, .IsInPanel = true},
         {.Speaks = true}},
        {"words while the player fills a workshop", words, {.Top = Panel, .Rested = 3}, {}},
        {"words while a panel is open but not used", words, {.Top = Panel, .Rested = 6}, {.Speaks = true}},
        {"words over a window that has just come", words, {.Top = Window, .Rested = 1}, {}},
        {"words over a window that the player knows", words, {.Top = Window, .Rested = 3, .HasWayOut = true}, {.Speaks = true}},
        {"words that wait for a player who stays in a window",
         words,
         {.Top = Window, .Rested = 7, .HasWayOut = true},
         {.Arrow = WayOut, .Speaks = true}},
        {"words about a button", words, {.Top = Words, .IsPhraseShown = true, .HasPress = true}, {.Arrow = Press}},

        {"a place", task, {.HasPlace = true, .IsNewPlace = true}, {.Arrow = Place, .MovesCamera = true}},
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
        {"a place, while goods fly", task, {.IsFree = false, .HasPlace = true, .IsNewPlace = true}, {.Arrow = Place}},
        {"a tool in the panel of the place", task, {.Top = Panel, .HasPress = true, .HasPlace = true}, {.Arrow = Press}},
        {"a tool that the player carries",
         task,
         {.Top = Panel, .Mode = GameMode::UseTool, .HasPress = true, .HasPlace = true, .IsNewPlace = true},
         {.Arrow = Place}},
        {"a panel beside the place", task, {.Top = Panel, .Rested = 60, .HasPlace = true}, {.Arrow = Place}},
        {"a panel over the place", task, {.Top = Panel, .Rested = 4, .HasPlace = true, .IsCovered = true}, {.Arrow = Place}},
        {"a panel over the place, read",
         task,
         {.Top = Panel, .Rested = 6, .HasPlace = true, .IsCovered = true},
         {.Arrow = Place, .ClosesPanels = true}},
        {"a window", task, {.Top = Window, .Rested = 5, .HasWayOut = true, .HasPlace = true}, {}},
        {"a window, read", task, {.Top = Window, .Rested = 7, .HasWayOut = true, .HasPlace = true}, {.Arrow = WayOut}},
        {"a shop, read while a customer waits", wish, {.Top = Window, .Rested = 20, .HasWayOut = true, .HasPlace = true}, {}},
        {"a building where none can stand",
         task,
         {.Mode = GameMode::ConstructionBuilding, .Rested = 5.5, .HasWayOut = true, .HasPlace = true, .Collides = true},
         {.MakesRoom = true}},
    };
    for (const auto& [what, part, now, view] : kCases) EXPECT_EQ(Decide(part, now), view) << what;
}
