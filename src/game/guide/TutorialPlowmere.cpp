#include "game/guide/TutorialPlowmere.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Session.h"
#include "game/core/Stage.h"
#include "game/guide/InfoAlert.h"
#include "game/guide/NPCManager.h"
#include "game/guide/Places.h"
#include "game/guide/Presses.h"
#include "game/guide/Supply.h"
#include "game/guide/TutorialAlfred.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/net/PlayerUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "records/Player.h"
#include "records/static/Farm.h"

namespace {

bool IsGuest() { return Session::OnFriendFarm(); }
DataStoreManager::SaveData* Seen() { return DataStoreManager::Instance().Data(); }

}  // namespace

void TutorialPlowmere::Init() {
    if (!Seen()) return;
    _bubble = InfoAlert::Make();
    if (IsGuest()) return;
    Reconcile();
    Listen();
    _timer.Add<&TutorialPlowmere::Check>(this);
    _timer.Start();
}

// ---- what is behind the player ---------------------------------------------------------------------------------

const GuideStep* TutorialPlowmere::CurrentTutorMapStep() const {
    if (IsGuest()) return nullptr;
    for (const GuideStep& step : GuideScript())
        if (!IsCompleteTutorialStep(step.Id)) return &step;
    return nullptr;
}

bool TutorialPlowmere::IsCompleteTutorialStep(std::string_view step) const { return Contains(MyFarm().player.Oneoff, step); }

bool TutorialPlowmere::IsCompleteTutorialStepPart(std::int32_t part) const {
    return Seen() && Contains(Seen()->EndedTutorialSteps, part);
}

void TutorialPlowmere::CompleteTutorialStepPart(std::int32_t part, bool silent) {
    if (IsGuest() || Session::NeedsReset() || !Seen() || IsCompleteTutorialStepPart(part)) return;
    Seen()->EndedTutorialSteps.push_back(part);
    DataStoreManager::Instance().DataSave();
    if (!silent) EventManager::TriggerEvent(E_TutorMapStep_PartComplete{part});
}

void TutorialPlowmere::CompleteTutorialStep(const std::string& step, bool skipped) {
    if (IsGuest() || Session::NeedsReset() || IsCompleteTutorialStep(step)) return;
    const auto pause = [self = Ref(this)](double seconds) {
        if (self) self->_memory.PausesUntil = Time::Now() + seconds;
    };
    const auto noted = [pause, step, player = Session::Mine()] {
        constexpr float kPause = 0.5f, kLook = 3;  // seconds
        const bool rests = FindGuideStep(step)->Rests;
        pause(rests ? std::max(ProjectUtils::GetConstFloat("startTutorialStepDelay"), kLook) : kPause);
        if (!Contains(player->Oneoff, step)) player->Oneoff.push_back(step);
        EventManager::TriggerEvent(E_TutorMapStep_Complete{step});
    };
    constexpr double kForever = 1e9, kRetry = 5;
    pause(kForever);
    PlayerUtils::CompleteTutorialStep(step, skipped, noted, [pause] { pause(kRetry); });
}

// The server's steps are the truth. What this device remembers of later ones is only kept where it tells of something that the
// player has done; and what he was asked to do before he left the game is said again.
void TutorialPlowmere::Reconcile() {
    auto& ended = Seen()->EndedTutorialSteps;
    const GuideStep* current = CurrentTutorMapStep();
    for (const GuideStep& step : GuideScript())
        for (const GuidePart& part : step.Parts) {
            const bool done = IsCompleteTutorialStep(step.Id);
            if (done && !Contains(ended, part.Id)) ended.push_back(part.Id);
            if (!done && &step != current && !part.Ends) std::erase(ended, part.Id);
        }
    if (!current) return;

    const auto isEnded = [&](const GuidePart& part) { return Contains(ended, part.Id); };
    auto open = std::find_if_not(current->Parts.begin(), current->Parts.end(), isEnded);
    if (open == current->Parts.end()) return;
    // What is said over a window needs that window again.
    if (!open->Over.empty())
        while (open != current->Parts.begin() && !open->IsTask()) std::erase(ended, (--open)->Id);
    if (open != current->Parts.begin() && open->IsTask() && !open->IsPassive() && !open[-1].IsTask())
        std::erase(ended, open[-1].Id);
}

// ---- the way through the script --------------------------------------------------------------------------------

// They would talk into what he has just begun to show.
bool TutorialPlowmere::ArePeopleFirst() {
    const auto* people = Game::Here()->Get<NPCManager>();
    return people && people->IsAboutToTalk();
}

bool TutorialPlowmere::MayGoOn() const {
    const bool listens = DialogSystem::OpenedCount() == 0 && PanelSystem::OpenedCount() == 0 && ArePeopleFirst();
    return Time::Now() >= _memory.PausesUntil && !Session::NeedsReset() && !listens && !DialogSystem::IsOpen("DialogNewLevel");
}

// They are about a window that the player has left. Only the last word of a step can do without.
static bool HasLostWindow(const GuideStep& step, const GuidePart& words) {
    return !words.Over.empty() && &words != &step.Parts.back() && !IsWindowOpen(words.Over);
}

void TutorialPlowmere::Check() {
    const GuideStep* step = MayGoOn() ? CurrentTutorMapStep() : nullptr;
    if (step && !GoOn(*step)) step = nullptr;
    const GuidePart* part = step && IsTime(*step) ? NextPart(*step) : nullptr;
    if (part && TutorialAlfred::IsTelling(part->Id) && HasLostWindow(*step, *part)) return DialogSystem::Close<TutorialAlfred>();
    const bool lacksCoins = part && part->LacksCoins();
    const bool isIdle = !part || part->IsPassive(), waits = isIdle || part->MustWait();
    if (!waits) _memory.Helps = false;
    const GuidePart* wish = step && waits ? HelpMeanwhile(lacksCoins) : nullptr;
    // Nobody is told to earn coins while all that he can do is wait for them.
    const bool mustRest = lacksCoins && _memory.Helps && !wish;
    if (_bubble) _bubble->Tell(part && !mustRest ? part->Asks : "", lacksCoins ? "tutor.earnCoins" : "");
    Show(wish || isIdle ? wish : part);
}

// Notes what is behind the player, and tells the server when that is all of it. Then it is over, and false.
bool TutorialPlowmere::GoOn(const GuideStep& step) {
    const bool isNew = std::exchange(_memory.Begun, step.Id) != step.Id;
    // What waits for the player's leisure may lose its use meanwhile.
    const bool waits = step.AtLeisure && !IsCompleteTutorialStepPart(step.Parts.front().Id);
    const bool skips = isNew ? IsSkipped(step) : waits && step.SkipIf && step.SkipIf();
    if (skips) _memory.Skipped = step.Id;
    const GuidePart* next = skips ? nullptr : NextPart(step);
    if (next && !IsTime(step)) return true;  // what he has opened meanwhile may be closed again by then
    for (const GuidePart& part : step.Parts) {
        if (&part == next) return true;
        CompleteTutorialStepPart(part.Id, skips);
    }
    Finish(step);
    return false;
}

// What nobody waits for comes when the player turns to it and hesitates, or when he looks on: one thing at a time.
bool TutorialPlowmere::IsTime(const GuideStep& step) const {
    constexpr double kBetween = 30, kLooksOn = 5, kHesitates = 2;  // seconds
    const GuidePart& first = step.Parts.front();
    if (!step.AtLeisure || IsCompleteTutorialStepPart(first.Id)) return true;
    const bool hesitates = GuidePresses::IsInPanel(first.Place()) && Input::Rested() >= kHesitates;
    return hesitates || (Time::Now() >= _memory.PausesUntil + kBetween && Input::Rested() >= kLooksOn);
}

// Whoever does not know what to do while the guide waits is led through one wish of a customer, in his first days sooner, and
// soonest when he is asked to earn coins.
const GuidePart* TutorialPlowmere::HelpMeanwhile(bool lacksCoins) {
    constexpr std::int64_t kBeginner = 9;
    const bool busy = DialogSystem::OpenedCount() > 0 || Game::Here()->GameMode != GameMode::Normal;  // he may be reading
    const double patience = busy ? 25 : lacksCoins ? 2.5 : GuidePlaces::IsNewcomer() ? 6 : 12;
    _memory.Helps = GuidePlaces::Level() < kBeginner && (_memory.Helps || Input::Rested() >= patience);
    return _memory.Helps ? EasiestWish(lacksCoins) : nullptr;
}

// Whoever has done a later part needs no way to it, nor does anybody where nothing is left, such as after the last bush.
// Something that is just being replaced may be out of sight for a moment.
bool TutorialPlowmere::IsDone(const GuideStep& step, const GuidePart& part) const {
    const auto isBehind = [this](const GuidePart& one) { return one.IsTask() && IsCompleteTutorialStepPart(one.Id); };
    return IsCompleteTutorialStepPart(part.Id) || (part.Done && part.Done()) ||
           std::any_of(&part, step.Parts.data() + step.Parts.size(), isBehind) ||
           (part.Ends && !part.Needs && part.HasPlace() && !part.Place() && Stage::IsFree());
}

// Also while the server has yet to hear of it.
bool TutorialPlowmere::IsOver(std::string_view step) const {
    return IsCompleteTutorialStepPart(FindGuideStep(step)->Parts.back().Id);
}

// Whether the player has no use for a step whose turn has come, or has done it all before.
bool TutorialPlowmere::IsSkipped(const GuideStep& step) const {
    const auto& parts = step.Parts;
    const bool isBegun = IsCompleteTutorialStepPart(parts.front().Id);
    if (IsCompleteTutorialStepPart(parts.back().Id)) return !isBegun;
    if (isBegun && !NextPart(step)) return false;
    if (GuidePlaces::Level() > step.UpTo || (step.SkipIf && step.SkipIf())) return true;
    if (step.Closing) return _memory.Skipped == (&step - 1)->Id;
    if (isBegun) return false;
    const auto isTask = [](const GuidePart& part) { return part.IsTask() && !part.IsPassive(); };
    const auto isDone = [&](const GuidePart& part) { return !isTask(part) || IsDone(step, part); };
    return std::ranges::any_of(parts, isTask) && std::ranges::all_of(parts, isDone);
}

// The first part that is not behind the player.
const GuidePart* TutorialPlowmere::NextPart(const GuideStep& step) const {
    for (const GuidePart& part : step.Parts)
        if (!IsCompleteTutorialStepPart(part.Id) && !(part.IsTask() ? IsDone(step, part) : IsPointless(step, part))) return &part;
    return nullptr;
}

// All that the words ask for is done already. Where they send him to the shop, that is what he buys there.
bool TutorialPlowmere::IsPointless(const GuideStep& step, const GuidePart& words) const {
    if (TutorialAlfred::IsTelling(words.Id)) return false;
    if (words.SkipIf && words.SkipIf()) return true;
    if (HasLostWindow(step, words)) return true;
    const auto end = step.Parts.data() + step.Parts.size();
    const auto first = std::find_if(&words, end, [](const GuidePart& part) { return part.IsTask(); });
    const auto last = std::find_if(
        first, end, [&](const GuidePart& part) { return !part.IsTask() || first->Buys.empty() != part.Buys.empty(); });
    return first != last &&
           std::all_of(first, last, [&](const GuidePart& part) { return !part.IsPassive() && IsDone(step, part); });
}

void TutorialPlowmere::Finish(const GuideStep& step) {
    const bool skipped = _memory.Skipped == step.Id;
    CompleteTutorialStep(std::string(step.Id), skipped);
    if (step.Then) step.Then(skipped);
    Guarded("Error in send analytics events", [&] {
        const std::string_view id = step.Id == "catalyst" ? step.Story : step.Id;
        if (!step.Story.empty()) AnalyticsManager::Events_Tutorial(std::string(step.Story), std::string(id), skipped);
        if (step.IsMilestone) AnalyticsManager::Instance()->Attribution_StartTutorialComplete();
    });
}

// ---- answers to others -----------------------------------------------------------------------------------------

// While the player can only wait, for days perhaps, there is time for others.
bool TutorialPlowmere::IsLeading() {
    const GuidePart* part = OpenPart();
    return part && !part->IsPassive() && !part->MustWait() && IsTime(*CurrentTutorMapStep());
}

// Nor while he leads somewhere: the offer would lie over it.
bool TutorialPlowmere::IsBlockShowFreeTry() { return !IsOver("market_buy") || IsLeading(); }

bool TutorialPlowmere::IsPaddlerReady(const Building& building) {
    const auto& player = MyFarm().player;
    if (building.Type() == "lucas") return player.Consums.contains("sugar") || player.Level > 2;
    return building.Type() == "irma" && IsOver("pier_complete") && GuidePlaces::HasServedThePier();
}
