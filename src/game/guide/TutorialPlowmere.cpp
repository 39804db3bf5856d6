#include "game/guide/TutorialPlowmere.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "game/core/DataStoreManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Session.h"
#include "game/guide/InfoAlert.h"
#include "game/guide/NPCManager.h"
#include "game/guide/Places.h"
#include "game/guide/Supply.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/net/PlayerUtils.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "records/Player.h"

namespace {

bool IsGuest() { return Session::OnFriendFarm(); }
// Each friend's butler has words of his own.
std::string Greeting() { return LocalizeManager::InTurn("alfred.guest", FarmOnScreen().player.ShortUid); }
DataStoreManager::SaveData* Seen() { return DataStoreManager::Instance().Data(); }

}  // namespace

void TutorialPlowmere::Init() {
    if (!Seen()) return;
    _touchedAt = _beganAt = Time::Now();
    if (!IsGuest()) {
        Reconcile();
        Listen();
    }
    _timer.Add<&TutorialPlowmere::Check>(this);
    _timer.Start();
}

void TutorialPlowmere::LateUpdate() {
    _touchedAt = std::max(_touchedAt, Time::Now() - Input::Rested());
    _timer.Tick();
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
    const GuideStep* row = FindGuideStep(step);
    if (IsGuest() || Session::NeedsReset() || !row || IsCompleteTutorialStep(step) || Contains(_sent, row->Id)) return;
    _sent.push_back(row->Id);
    const auto noted = [self = Ref(this), step, player = Session::Mine()] {
        if (!Contains(player->Oneoff, step)) player->Oneoff.push_back(step);
        if (self) std::erase(self->_sent, step);
        EventManager::TriggerEvent(E_TutorMapStep_Complete{step});
    };
    const auto failed = [this, step] {
        constexpr float kRetry = 5;
        std::erase(_sent, step);
        _restUntil = Time::Now() + kRetry;
    };
    PlayerUtils::CompleteTutorialStep(step, skipped, noted, Alive(this, failed));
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

    // What is said over a window needs that window again.
    const auto isEnded = [&](const GuidePart& part) { return Contains(ended, part.Id); };
    auto open = std::find_if_not(current->Parts.begin(), current->Parts.end(), isEnded);
    if (open != current->Parts.end() && !open->Over.empty())
        while (open != current->Parts.begin() && !open->IsTask()) std::erase(ended, (--open)->Id);

    for (std::size_t i = 1; i < current->Parts.size(); ++i) {
        const GuidePart &before = current->Parts[i - 1], &next = current->Parts[i];
        if (!next.IsTask() || before.IsTask() || isEnded(next)) continue;
        if (!next.IsPassive()) std::erase(ended, before.Id);
        return;
    }
}

// ---- the way through the script --------------------------------------------------------------------------------

namespace {

// Nor can he do anything now for goods that are missing.
bool IsOutOfReach(const GuidePart& part) {
    return part.Needs && !ProjectUtils::CheckIsCanBuy(part.Needs()) && !NextSupply(part.Needs()).At;
}

}  // namespace

void TutorialPlowmere::Check() {
    if (!_bubble) _bubble = InfoAlert::Make();
    if (IsGuest()) {
        constexpr double kGreets = 7;  // seconds; then one can see what lies behind the words
        if (_bubble) _bubble->Tell(Time::Now() - _beganAt < kGreets ? Greeting() : "");
        return;
    }
    const GuideStep* step = CurrentTutorMapStep();
    const GuidePart* part = nullptr;
    // The people of the valley first: they would talk into what he has just begun to show.
    const auto* people = Game::Here()->Get<NPCManager>();
    const bool listens = people && people->IsAboutToTalk() && DialogSystem::OpenedCount() == 0 && PanelSystem::OpenedCount() == 0;
    if (step && !Contains(_sent, step->Id) && Time::Now() >= _restUntil && !Session::NeedsReset() && !listens &&
        !DialogSystem::IsOpen("DialogNewLevel")) {
        if (IsSkipped(*step)) {
            _skipped.push_back(step->Id);
            for (const GuidePart& one : step->Parts) CompleteTutorialStepPart(one.Id, true);
        }
        part = NextPart(*step);
        if (!part) Finish(*step);
    }
    if (_bubble) _bubble->Tell(part ? part->Asks : "");
    if (part) Show(*part);
    const GuidePart* meanwhile = part && (part->IsPassive() || IsOutOfReach(*part)) ? HelpMeanwhile() : nullptr;
    PointAt(meanwhile || (part && part->IsPassive()) ? meanwhile : part);
}

// Whoever does not know what to do while the guide waits is led through one wish of a customer, in his first days sooner.
const GuidePart* TutorialPlowmere::HelpMeanwhile() {
    const bool busy = DialogSystem::OpenedCount() > 0 || Game::Here()->GameMode != GameMode::Normal;
    constexpr std::int64_t kNewcomer = 3, kBeginner = 9;
    const double patience = busy ? 25 : GuidePlaces::Level() <= kNewcomer ? kPatience / 2 : kPatience;  // he may be reading
    if (GuidePlaces::Level() >= kBeginner || (!_helps && Time::Now() - _touchedAt < patience)) return nullptr;
    _helps = true;
    return EasiestWish();
}
void TutorialPlowmere::Helped() {
    _helps = false;
    _touchedAt = Time::Now();
}

// Whoever has done a later part needs no way to it.
bool TutorialPlowmere::IsDone(const GuideStep& step, const GuidePart& part) const {
    const auto isBehind = [this](const GuidePart& one) { return one.IsTask() && IsCompleteTutorialStepPart(one.Id); };
    return IsCompleteTutorialStepPart(part.Id) || (part.Done && part.Done()) ||
           std::any_of(&part, step.Parts.data() + step.Parts.size(), isBehind);
}

// Also while the server has yet to hear of it.
bool TutorialPlowmere::IsOver(std::string_view step) const {
    return IsCompleteTutorialStepPart(FindGuideStep(step)->Parts.back().Id);
}

// Asked when a step begins: whether the player has no more use for it, or has done it all before.
bool TutorialPlowmere::IsSkipped(const GuideStep& step) {
    if (Contains(_looked, step.Id)) return false;
    _looked.push_back(step.Id);
    const auto& parts = step.Parts;
    if (IsCompleteTutorialStepPart(parts.back().Id)) return !IsCompleteTutorialStepPart(parts.front().Id);
    const auto isDone = [&](const GuidePart& part) { return IsDone(step, part); };
    if (IsCompleteTutorialStepPart(parts.front().Id) && std::all_of(parts.begin(), parts.end(), isDone)) return false;
    if (GuidePlaces::Level() > step.UpTo || (step.SkipIf && step.SkipIf())) return true;
    if (step.Closing) return !_skipped.empty() && &step != &GuideScript().front() && _skipped.back() == (&step - 1)->Id;
    const auto isTask = [](const GuidePart& part) { return part.IsTask() && !part.IsPassive(); };
    return !IsCompleteTutorialStepPart(parts.front().Id) && std::any_of(parts.begin(), parts.end(), isTask) &&
           std::all_of(parts.begin(), parts.end(), [&](const GuidePart& part) { return !isTask(part) || IsDone(step, part); });
}

// The first part that is not behind the player. Those that he has done are noted on the way.
const GuidePart* TutorialPlowmere::NextPart(const GuideStep& step) {
    for (std::size_t i = 0; i < step.Parts.size(); ++i) {
        const GuidePart& part = step.Parts[i];
        if (IsCompleteTutorialStepPart(part.Id)) continue;
        if (part.IsTask() ? !IsDone(step, part) && !HasNothingLeft(part) : !IsPointless(step, i)) return &part;
        CompleteTutorialStepPart(part.Id, false);
    }
    return nullptr;
}

// All that the words ask for is done already. Where they send him to the shop, that is what he buys there.
bool TutorialPlowmere::IsPointless(const GuideStep& step, std::size_t words) const {
    if (_said == step.Parts[words].Id) return false;  // he is reading them
    const auto all = std::span(step.Parts).subspan(words);
    const auto first = std::find_if(all.begin(), all.end(), [](const GuidePart& part) { return part.IsTask(); });
    const auto end = std::find_if(
        first, all.end(), [&](const GuidePart& part) { return !part.IsTask() || first->Buys.empty() != part.Buys.empty(); });
    return first != end &&
           std::all_of(first, end, [&](const GuidePart& part) { return !part.IsPassive() && IsDone(step, part); });
}

// Such as the last bush. Something that is just being replaced may be out of sight for a moment.
bool TutorialPlowmere::HasNothingLeft(const GuidePart& part) {
    constexpr double kMoment = 2;
    const bool lost = part.Ends && !part.Needs && part.HasPlace() && !PlaceOf(part);
    if (!lost) _lostSince = -1;
    if (lost && _lostSince < 0) _lostSince = Time::Now();
    return lost && Time::Now() - _lostSince > kMoment;
}

void TutorialPlowmere::Finish(const GuideStep& step) {
    const bool skipped = Contains(_skipped, step.Id);
    CompleteTutorialStep(std::string(step.Id), skipped);
    if (!skipped && step.Then) step.Then();
    constexpr float kPause = 0.5f, kLook = 3;  // seconds
    _restUntil = Time::Now() + (step.Rests ? std::max(ProjectUtils::GetConstFloat("startTutorialStepDelay"), kLook) : kPause);
    Guarded("Error in send analytics events", [&] {
        if (!step.Story.empty()) AnalyticsManager::Events_Tutorial(std::string(step.Story), std::string(step.Id), skipped);
        if (step.IsMilestone) AnalyticsManager::Instance()->Attribution_StartTutorialComplete();
    });
}

// ---- answers to others -----------------------------------------------------------------------------------------

// Nor while he leads somewhere: the offer would lie over it.
bool TutorialPlowmere::IsBlockShowFreeTry() {
    const GuideStep* step = CurrentTutorMapStep();
    return !IsOver("market_buy") || (step && !std::ranges::all_of(step->Parts, &GuidePart::IsPassive));
}

bool TutorialPlowmere::IsPaddlerReady(const Building& building) {
    const auto& player = MyFarm().player;
    if (building.Type() == "lucas") return player.Consums.contains("sugar") || player.Level > 2;
    if (building.Type() != "irma") return false;
    constexpr std::string_view kServed[] = {"gustav_counter", "nicolas_counter", "alfred_counter"};
    return IsOver("pier_complete") &&
           std::any_of(std::begin(kServed), std::end(kServed), [&](auto counter) { return player.Custom.contains(counter); });
}
