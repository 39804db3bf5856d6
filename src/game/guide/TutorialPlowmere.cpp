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

// ---- completed steps and parts ---------------------------------------------------------------------------------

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

// Brings the device's parts in line with the server's steps, which decide. Of later steps, only parts that end by an event stay
// complete, because the farm doesn't show whether they are done. The phrase before an open task is said again, because the player
// may have forgotten it since the last session.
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
    // A phrase about a window needs that window: go back to the task that opens it.
    if (!open->Over.empty())
        while (open != current->Parts.begin() && !open->IsTask()) std::erase(ended, (--open)->Id);
    if (open != current->Parts.begin() && open->IsTask() && !open->IsPassive() && !open[-1].IsTask())
        std::erase(ended, open[-1].Id);
}

// ---- the way through the script --------------------------------------------------------------------------------

// The guide waits for a conversation that is about to open: otherwise that one would interrupt it.
bool TutorialPlowmere::IsConversationDue() {
    const auto* people = Game::Here()->Get<NPCManager>();
    return people && people->IsAboutToTalk();
}

bool TutorialPlowmere::MayGoOn() const {
    const bool listens = DialogSystem::OpenedCount() == 0 && PanelSystem::OpenedCount() == 0 && IsConversationDue();
    return Time::Now() >= _memory.PausesUntil && !Session::NeedsReset() && !listens && !DialogSystem::IsOpen("DialogNewLevel");
}

// True if the phrase is about a window that the player has closed. The last phrase of a step makes sense without it.
static bool HasLostWindow(const GuideStep& step, const GuidePart& phrase) {
    return !phrase.Over.empty() && &phrase != &step.Parts.back() && !IsWindowOpen(phrase.Over);
}

void TutorialPlowmere::Check() {
    const GuideStep* step = MayGoOn() ? CurrentTutorMapStep() : nullptr;
    if (step && !CompleteDoneParts(*step)) step = nullptr;
    const GuidePart* part = step && IsTime(*step) ? NextPart(*step) : nullptr;
    if (part && TutorialAlfred::IsShowing(part->Id) && HasLostWindow(*step, *part)) return DialogSystem::Close<TutorialAlfred>();
    const bool lacksCoins = part && part->LacksCoins();
    const bool isIdle = !part || part->IsPassive(), waits = isIdle || part->MustWait();
    if (!waits) _memory.Helps = false;
    const GuidePart* sideTask = step && waits ? HelpMeanwhile(lacksCoins) : nullptr;
    // Don't tell players to earn coins while all they can do is wait for them.
    const bool mustRest = lacksCoins && _memory.Helps && !sideTask;
    if (_bubble) _bubble->Tell(part && !mustRest ? part->Asks : "", lacksCoins ? "tutor.earnCoins" : "");
    Show(sideTask || isIdle ? sideTask : part);
}

// Completes the parts that are done, and the step when no part is left. Returns false when the step is over.
bool TutorialPlowmere::CompleteDoneParts(const GuideStep& step) {
    const bool isNew = std::exchange(_memory.Begun, step.Id) != step.Id;
    // A step that waits for a pause (AtLeisure) may become needless before it begins.
    const bool waits = step.AtLeisure && !IsCompleteTutorialStepPart(step.Parts.front().Id);
    const bool skips = isNew ? IsSkipped(step) : waits && step.SkipIf && step.SkipIf();
    if (skips) _memory.Skipped = step.Id;
    const GuidePart* next = skips ? nullptr : NextPart(step);
    // Don't complete parts before the step begins: until then, the player may close a window that a part counts as opened.
    if (next && !IsTime(step)) return true;
    for (const GuidePart& part : step.Parts) {
        if (&part == next) return true;
        CompleteTutorialStepPart(part.Id, skips);
    }
    Finish(step);
    return false;
}

// Steps that aren't urgent begin one at a time: when the player has selected their object and hesitates, or has done nothing
// for a while.
bool TutorialPlowmere::IsTime(const GuideStep& step) const {
    constexpr double kBetween = 30, kLooksOn = 5, kHesitates = 2;  // seconds
    const GuidePart& first = step.Parts.front();
    if (!step.AtLeisure || IsCompleteTutorialStepPart(first.Id)) return true;
    const bool hesitates = GuidePresses::IsInPanel(first.Place()) && Input::IdleSeconds() >= kHesitates;
    return hesitates || (Time::Now() >= _memory.PausesUntil + kBetween && Input::IdleSeconds() >= kLooksOn);
}

// While the guide's own part has to wait, it helps players who hesitate with one of GuideSideTasks: newcomers sooner, and soonest
// when they were told to earn coins.
const GuidePart* TutorialPlowmere::HelpMeanwhile(bool lacksCoins) {
    constexpr std::int64_t kBeginner = 9;
    // The player may be reading.
    const bool busy = DialogSystem::OpenedCount() > 0 || Game::Here()->GameMode != GameMode::Normal;
    const double patience = busy ? 25 : lacksCoins ? 2.5 : GuidePlaces::IsNewcomer() ? 6 : 12;
    _memory.Helps = GuidePlaces::Level() < kBeginner && (_memory.Helps || Input::IdleSeconds() >= patience);
    return _memory.Helps ? EasiestSideTask(lacksCoins) : nullptr;
}

// A part is also done if a later task of the step is, or if its place no longer exists, such as after the last bush. While
// something is being animated (Stage) a missing place doesn't count: the building may just be being replaced.
bool TutorialPlowmere::IsDone(const GuideStep& step, const GuidePart& part) const {
    const auto isBehind = [this](const GuidePart& one) { return one.IsTask() && IsCompleteTutorialStepPart(one.Id); };
    return IsCompleteTutorialStepPart(part.Id) || (part.Done && part.Done()) ||
           std::any_of(&part, step.Parts.data() + step.Parts.size(), isBehind) ||
           (part.Ends && !part.Needs && part.HasPlace() && !part.Place() && Stage::IsFree());
}

// True as soon as the last part is complete, even if the server hasn't answered yet.
bool TutorialPlowmere::IsOver(std::string_view step) const {
    return IsCompleteTutorialStepPart(FindGuideStep(step)->Parts.back().Id);
}

// Whether to skip a step whose turn has come: the player doesn't need it, or has already done everything it asks for.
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

// Returns the first part that isn't complete; null if all are.
const GuidePart* TutorialPlowmere::NextPart(const GuideStep& step) const {
    for (const GuidePart& part : step.Parts)
        if (!IsCompleteTutorialStepPart(part.Id) && !(part.IsTask() ? IsDone(step, part) : IsPointless(step, part))) return &part;
    return nullptr;
}

// True if all tasks that follow the phrase are done already. If the first one is a purchase, only the purchases count.
bool TutorialPlowmere::IsPointless(const GuideStep& step, const GuidePart& phrase) const {
    if (TutorialAlfred::IsShowing(phrase.Id)) return false;
    if (phrase.SkipIf && phrase.SkipIf()) return true;
    if (HasLostWindow(step, phrase)) return true;
    const auto end = step.Parts.data() + step.Parts.size();
    const auto first = std::find_if(&phrase, end, [](const GuidePart& part) { return part.IsTask(); });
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
        // The statistics spell this step like its category, with a Cyrillic letter.
        const std::string_view id = step.Id == "catalyst" ? step.Story : step.Id;
        if (!step.Story.empty()) AnalyticsManager::Events_Tutorial(std::string(step.Story), std::string(id), skipped);
        if (step.IsMilestone) AnalyticsManager::Instance()->Attribution_StartTutorialComplete();
    });
}

// ---- questions of other components -----------------------------------------------------------------------------

// False while the player can only wait, maybe for days: other features may ask for attention then.
bool TutorialPlowmere::IsLeading() {
    const GuidePart* part = OpenPart();
    return part && !part->IsPassive() && !part->MustWait() && IsTime(*CurrentTutorMapStep());
}

// Also blocked while the guide leads the player: the offer would cover what it shows.
bool TutorialPlowmere::IsBlockShowFreeTry() { return !IsOver("market_buy") || IsLeading(); }

bool TutorialPlowmere::IsPaddlerReady(const Building& building) {
    const auto& player = MyFarm().player;
    if (building.Type() == "lucas") return player.Consums.contains("sugar") || player.Level > 2;
    return building.Type() == "irma" && IsOver("pier_complete") && GuidePlaces::HasServedThePier();
}
