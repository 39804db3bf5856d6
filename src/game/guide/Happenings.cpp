// What the player does on the farm, as far as the guide waits for it or has to remember it.
#include "base/Lookup.h"
#include "engine/Time.h"
#include "game/core/DataStoreManager.h"
#include "game/core/events/MapEvents.h"
#include "game/core/events/MineEvents.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SeaEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/core/events/WindowEvents.h"
#include "game/guide/Places.h"
#include "game/guide/TutorialAlfred.h"
#include "game/guide/TutorialPlowmere.h"
#include "game/map/Building.h"
#include "game/production/APElements.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DialogSystem.h"
#include "records/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Orders.h"

namespace {

DataStoreManager::SaveData& Seen() { return *DataStoreManager::Instance().Data(); }

// Completed or skipped.
void HadWishOf(std::string_view customer) {
    if (customer != "lucas" || std::exchange(Seen().completeFirstLucasOrder, true)) return;
    DataStoreManager::Instance().DataSave();
}

// Counts up to what is enough.
void Count(std::int32_t& counter, std::int64_t by, std::int32_t enough) {
    if (counter >= enough) return;
    counter += std::int32_t(by);
    DataStoreManager::Instance().DataSave();
}

// What is cleared away, by a part of its kind's name.
constexpr struct {
    std::string_view kind;
    std::int32_t part;
} kCleared[] = {{"bush_", 330}, {"Grass", 340}, {"stone", 390}, {"chest", 410}, {"_tree_", 430}};

// Windows that come by themselves. After them the guide lets the player look around first.
constexpr std::string_view kInterrupting[] = {"DialogRating", "DialogSale", "DialogSeasonInfo", "DialogSeasonLevel",
                                              "DialogBoatRentalBegin"};

}  // namespace

void TutorialPlowmere::Listen() {
    EventManager::AddListener<&TutorialPlowmere::OnHarvest>(this);
    EventManager::AddListener<&TutorialPlowmere::OnSeed>(this);
    EventManager::AddListener<&TutorialPlowmere::OnProduce>(this);
    EventManager::AddListener<&TutorialPlowmere::OnConsum>(this);
    EventManager::AddListener<&TutorialPlowmere::OnOrder>(this);
    EventManager::AddListener<&TutorialPlowmere::OnSkipOrder>(this);
    EventManager::AddListener<&TutorialPlowmere::OnRemove>(this);
    EventManager::AddListener<&TutorialPlowmere::OnOpenChest>(this);
    EventManager::AddListener<&TutorialPlowmere::OnMove>(this);
    EventManager::AddListener<&TutorialPlowmere::OnTool>(this);
    EventManager::AddListener<&TutorialPlowmere::OnDialogOpen>(this);
    EventManager::AddListener<&TutorialPlowmere::OnDialogClose>(this);
    EventManager::AddListener<&TutorialPlowmere::OnMenuFriends>(this);
    EventManager::AddListener<&TutorialPlowmere::OnNextStep>(this);
    EventManager::AddListener<E_CompletePierOrder, &TutorialPlowmere::OnPierOrder>(this);
    EventManager::AddListener<E_RecreatePierOrder, &TutorialPlowmere::OnPierReward>(this);
    EventManager::AddListener<E_MenuFriendsButtonAddFriendClick, &TutorialPlowmere::OnAddFriend>(this);
}

void TutorialPlowmere::OnNextStep(const E_DialogTutorialAlfredNextStep& event) {
    _said = -1;
    CompleteTutorialStepPart(event.TutorialId, false);
    if (event.TutorialId == 540)
        Guarded("Error in send analytics events", [] { AnalyticsManager::Instance()->Attribution_StartTutorialComplete(); });
    Check();
    // Something else may come first, such as a new level: then he steps back instead of repeating himself.
    auto* window = DialogSystem::Get<TutorialAlfred>();
    if (window && _queued < 0 && window->IsTelling(event.TutorialId)) window->Close();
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
    Helped();
    if (event.Order) HadWishOf(event.Order->Customer);
}
void TutorialPlowmere::OnSkipOrder(const E_OrderSkip& event) {
    if (event.Order) HadWishOf(event.Order->Customer);
}
void TutorialPlowmere::OnPierOrder() {
    Helped();
    CompleteTutorialStepPart(280, false);
}
void TutorialPlowmere::OnPierReward() {
    Helped();
    CompleteTutorialStepPart(292, false);
}

// ---- what stands about --------------------------------------------------------------------------------------------

void TutorialPlowmere::OnRemove(const E_BuildingRemove& event) {
    for (const auto& row : kCleared)
        if (event.BuildingData && event.BuildingData->Type.find(row.kind) != std::string::npos)
            return CompleteTutorialStepPart(row.part, false);
}
void TutorialPlowmere::OnOpenChest(const E_OpenChest& event) {
    if (!event.Fast) CompleteTutorialStepPart(441, false);
}
void TutorialPlowmere::OnMove(const E_BuildingMove& event) {
    if (event.Building && event.Building->Group() == "chest") CompleteTutorialStepPart(461, false);
}

// Whoever picked the lock while the key is explained would have to wait for hours.
void TutorialPlowmere::OnTool(const E_ToolAPElementRedraw& event) {
    if (event.Tool != "unlock") return;
    event.Element->BlockUnlock = IsAt("chest") && IsCompleteTutorialStepPart(400) && !GuidePlaces::LacksKey();
    if (event.Element->BlockUnlock) event.Element->Block();
}

// ---- windows -------------------------------------------------------------------------------------------------------

void TutorialPlowmere::OnDialogOpen(const E_DialogOpen& event) {
    if (event.DialogType == "DialogNewLevel") {  // he says it again afterwards
        if (auto* words = DialogSystem::Get<TutorialAlfred>(); words && !words->IsClose()) words->Close();
    }
    const GuideStep* step = CurrentTutorMapStep();
    const GuidePart* part = step ? NextPart(*step) : nullptr;
    if (part && part->Opens == event.DialogType) CompleteTutorialStepPart(part->Id, false);
}

void TutorialPlowmere::OnDialogClose(const E_DialogClose& event) {
    constexpr std::int64_t kBeginner = 9;
    constexpr double kLook = 2, kShort = 0.5;
    const GuideStep* step = CurrentTutorMapStep();
    if (event.DialogType == "DialogNewLevel") {
        if (step) std::erase(_looked, step->Id);  // the new level may have made it needless
        _restUntil = std::max(_restUntil, Time::Now() + kShort);
    } else if (Contains(kInterrupting, event.DialogType) && GuidePlaces::Level() < kBeginner) {
        _restUntil = std::max(_restUntil, Time::Now() + kLook);
    } else if (event.DialogType == "DialogBoatPier" && IsCompleteTutorialStepPart(360)) {
        CompleteTutorialStepPart(361, false);
    }
}

void TutorialPlowmere::OnMenuFriends(const E_MenuFriendsAnimationScrollMenu& event) {
    if (event.Show && IsAt("friend_invitation")) CompleteTutorialStepPart(482, false);
}
void TutorialPlowmere::OnAddFriend() {
    if (IsAt("friend_invitation")) CompleteTutorialStepPart(484, false);
}
