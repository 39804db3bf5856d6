// What the guide remembers of the player's actions, and how it reacts to them. The events that end its parts are in Script.cpp.
#include "base/Lookup.h"
#include "engine/Time.h"
#include "game/core/DataStoreManager.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/guide/Places.h"
#include "game/guide/TutorialAlfred.h"
#include "game/guide/TutorialPlowmere.h"
#include "game/map/Game.h"
#include "game/production/APElements.h"
#include "game/ui/DialogSystem.h"
#include "records/Progress.h"
#include "records/static/Orders.h"

namespace {

DataStoreManager::SaveData& Seen() { return *DataStoreManager::Instance().Data(); }

// Called when an order was completed or skipped.
void RememberOrderOf(std::string_view customer) {
    if (customer != "lucas" || std::exchange(Seen().completeFirstLucasOrder, true)) return;
    DataStoreManager::Instance().DataSave();
}

// Raises the counter until it has reached `enough`.
void Count(std::int32_t& counter, std::int64_t by, std::int32_t enough) {
    if (counter >= enough) return;
    counter += std::int32_t(by);
    DataStoreManager::Instance().DataSave();
}

// Windows that open by themselves. After them the guide pauses, so that the player can look around.
constexpr std::string_view kInterrupting[] = {
    "DialogRating",          "DialogSale",       "DialogSeasonInfo", "DialogSeasonLevel",
    "DialogBoatRentalBegin", "DialogDailyBonus", "DialogNPC"};

}  // namespace

void TutorialPlowmere::Listen() {
    for (const GuideStep& step : GuideScript())
        for (const GuidePart& part : step.Parts)
            if (part.Ends) part.Ends->Await(*this);
    for (const GuidePart& task : GuideSideTasks()) task.Ends->Await(*this);
    EventManager::AddListener<&TutorialPlowmere::OnHarvest>(this);
    EventManager::AddListener<&TutorialPlowmere::OnSeed>(this);
    EventManager::AddListener<&TutorialPlowmere::OnProduce>(this);
    EventManager::AddListener<&TutorialPlowmere::OnConsum>(this);
    EventManager::AddListener<&TutorialPlowmere::OnOrder>(this);
    EventManager::AddListener<&TutorialPlowmere::OnSkipOrder>(this);
    EventManager::AddListener<&TutorialPlowmere::OnTool>(this);
    EventManager::AddListener<&TutorialPlowmere::OnDialogClose>(this);
    EventManager::AddListener<&TutorialPlowmere::OnNextStep>(this);
}

void TutorialPlowmere::OnNextStep(const E_DialogTutorialAlfredNextStep& event) {
    CompleteTutorialStepPart(event.TutorialId, false);
    Check();
    // If the next phrase can't follow now, for example because a new level comes first, close the window instead of leaving the
    // old phrase there.
    const bool goesOn = DialogSystem::IsQueued("TutorialAlfred") && !Game::Here()->NewLevelWaits;
    if (TutorialAlfred::IsShowing(event.TutorialId) && !goesOn) DialogSystem::Close<TutorialAlfred>();
    const bool isLongWait = !OpenPart() || !OpenPart()->ComesSoon;
    _memory.Helps = isLongWait && GuidePlaces::IsNewcomer();  // more experienced players get help only when they hesitate
}

// ---- fields and workshops ----------------------------------------------------------------------------------------

void TutorialPlowmere::OnHarvest(const E_HarvestField& event) {
    if (event.product == "sugarcane" && IsAt("harvest")) Count(Seen().sugarcaneHarvested, 1, 5);
}
void TutorialPlowmere::OnSeed(const E_SeedField& event) {
    if (event.product == "sugarcane") Count(Seen().sugarcaneSeeded, 1, 5);
    if (event.product == "wheat") Count(Seen().wheatSeeded, 1, 5);
}
void TutorialPlowmere::OnProduce(const E_ProduceSlot& event) {
    if (event.Product && event.Product->Id == "egg") Count(Seen().eggProduce, 1, 3);
}
void TutorialPlowmere::OnConsum(const E_ChangeMainConsum& event) {
    if (event.Consum.Type != "sugarcane") return;
    if (event.DeltaAmount > 0 && IsAt("harvest")) Count(Seen().sugarcaneReceived, event.DeltaAmount, 10);
    if (event.DeltaAmount < 0 && IsAt("seed")) Count(Seen().sugarcaneSpent, -event.DeltaAmount, 5);
}

// ---- customers ----------------------------------------------------------------------------------------------------

void TutorialPlowmere::OnOrder(const E_CompleteOrder& event) {
    if (event.Order) RememberOrderOf(event.Order->Customer);
}
void TutorialPlowmere::OnSkipOrder(const E_OrderSkip& event) {
    if (event.Order) RememberOrderOf(event.Order->Customer);
}

// ---- tools and windows ----------------------------------------------------------------------------------------------

// Disables the tool that the open part forbids: the lock pick while the key is explained, because picking a lock takes hours.
void TutorialPlowmere::OnTool(const E_ToolAPElementRedraw& event) {
    const GuidePart* part = OpenPart();
    event.Element->BlockUnlock = part && part->Forbids == event.Tool;
    if (event.Element->BlockUnlock) event.Element->Block();
}

void TutorialPlowmere::OnDialogClose(const E_DialogClose& event) {
    constexpr std::int64_t kBeginner = 9;
    constexpr double kLook = 4, kShort = 0.5;
    if (event.DialogType == "DialogNewLevel") {
        _memory.Begun = {};  // checks again whether the step can be skipped: the new level may have made it needless
        _memory.PausesUntil = std::max(_memory.PausesUntil, Time::Now() + kShort);
    } else if (Contains(kInterrupting, event.DialogType) && GuidePlaces::Level() < kBeginner) {
        _memory.PausesUntil = std::max(_memory.PausesUntil, Time::Now() + kLook);
    }
}
