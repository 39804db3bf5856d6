#include "game/greenhouse/GreenhouseBehaviour.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "game/core/EventManager.h"
#include "game/core/FlagOfThisRun.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/friends/FriendUtils.h"
#include "game/greenhouse/DialogGreenhouseReward.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseView.h"
#include "game/greenhouse/Greenhouses.h"
#include "game/map/Act.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/ViewAddons.h"
#include "game/map/Windows.h"
#include "game/net/Operation.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/CommonDialogs.h"
#include "game/ui/DialogSystem.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/Social.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Static.h"
#include "rules/Days.h"

namespace {

constexpr std::int64_t kMinute = 60;
FlagOfThisRun theServerIsAskedForPlaces;  // only one greenhouse asks at a time

std::int64_t MinPlayerLevel() { return ProjectUtils::GetConstLong("vegetablesPlayerMinLevel"); }

}  // namespace

void GreenhouseBehaviour::Start() {
    EventManager::AddListener<E_VegetablesUpdate, &GreenhouseBehaviour::InitGreenhouse>(this);
    EventManager::AddListener<E_VegetablesGreenhouseUpdate, &GreenhouseBehaviour::InitGreenhouse>(this);
    EventManager::AddListener<&GreenhouseBehaviour::OnFriendHelp>(this);
    AlertsView::Of(View()).AlwaysShow = true;  // visitors see there whether they can help
    _sign.emplace(Building, "icons/bell", Alive(this, [this] { Activate(); }));
    InitGreenhouse();
}

void GreenhouseBehaviour::InitGreenhouse() {
    const auto record = GreenhouseUtils::Find(FarmOnScreen().player, Building.Id());
    if (!record) return;
    if (_greenhouse && _greenhouse->NextEventTime != record->NextEventTime) InsectSlots.clear();  // those of the previous event
    _greenhouse = *record;
    CalculateGrowth();
    const std::string kind = record->Vegetable ? record->Vegetable->Type : "";
    if (kind != _placesOf) {
        LocalPlaces.clear(), SeasonPlaces.clear();
        IsRatingUpdate = false;
        _placesOf = kind, _placesDue = _seasonDay = 0;
    }
    OneSecondUpdate();
}

void GreenhouseBehaviour::OneSecondUpdate() {
    if (!_greenhouse) return;
    const float energy = _greenhouse->Energy.Current;
    CalculateGrowth();
    UpdateState();
    ShowSign();
    if (Session::OnFriendFarm()) return;
    InitInsect();
    AskForPlaces();
    Guarded("Error in send analytics events", [&] { ReportGrowth(_greenhouse->Energy.Current - energy); });
}

// Calculates the growth from the server's record each time instead of adding it up, so that the two can't differ more and more.
void GreenhouseBehaviour::CalculateGrowth() {
    const auto record = GreenhouseUtils::Find(FarmOnScreen().player, Building.Id());
    if (!record) return;
    _greenhouse->Energy = record->Energy;
    _greenhouse->Vegetable = record->Vegetable;
    GreenhouseUtils::Grow(GreenhouseUtils::ClimateHere(), *_greenhouse, GameClock::Now());
}

bool GreenhouseBehaviour::IsEventDue() const {
    return _greenhouse && GreenhouseUtils::IsEventDue(*_greenhouse, GameClock::Now());
}

// ---- state and appearance

void GreenhouseBehaviour::UpdateState() {
    const auto* vegetable = Vegetable();
    const std::int64_t now = GameClock::Now();
    const VegetableState before = _state;
    if (!vegetable)
        _state = VegetableState::Empty;
    else if (ProjectUtils::IsInProgress(vegetable->ExpirationTimer, now))
        _state = VegetableState::InProgress;
    else if (ProjectUtils::IsExpired(vegetable->ExpirationTimer, now))
        _state = _greenhouse->Rewards ? VegetableState::Reward : VegetableState::Complete;
    UpdateAnimState();
    if (_state != before) EventManager::TriggerEvent(E_VegetablesGreenhouseChangeState{*this});
}

void GreenhouseBehaviour::UpdateAnimState() {
    auto* view = View().Get<GreenhouseView>();
    const auto* stage = GreenhouseUtils::StageOf(FarmOnScreen().config, *_greenhouse);
    if (view) view->SetVegetableState(stage);
    const bool isNew = stage && stage != _stage;
    _stage = stage;
    if (!view || !stage) return;
    const double weight = Vegetable()->Weight;
    if (isNew) view->SetParam(stage->Skin, stage->Anim, GreenhouseUtils::GetScaleByWeight(*stage, weight), float(weight));
    view->SetWeight(float(weight));
}

void GreenhouseBehaviour::ShowSign() {
    if (!_sign) return;
    const bool visits = Session::OnFriendFarm(), reward = IsComplete() || IsReward();
    _sign->SetIcon(visits ? "icons/heart" : reward ? "icons/gift" : "icons/bell");
    visits ? _sign->Show(CanHelp(), false) : _sign->Show(IsEventDue() || reward);
}

// ---- insects

void GreenhouseBehaviour::InitInsect() {
    const auto* event = IsEventDue() ? FarmOnScreen().config.FindEvent(_greenhouse->NextEventType) : nullptr;
    if (!event || event->Type != GreenhouseUtils::kInteractive) return InsectSlots.clear();
    if (!InsectSlots.empty() || IsAsked(Requests::GreenhouseResolveEvent::kMethod.Alone) || !_stage) return;
    for (const std::string& slot : _stage->InsectSlots) InsectSlots[slot] = event->InsectType;
}

void GreenhouseBehaviour::InsectRemove(const std::string& slot) {
    if (!InsectSlots.erase(slot) || !InsectSlots.empty()) return;
    // If the server refuses, the insects are back in the next second.
    Tend(Requests::GreenhouseResolveEvent{.Bid = Building.Id()});
}

// ---- taps

void GreenhouseBehaviour::Activate() {
    const std::int64_t needed = MinPlayerLevel();
    if (MyFarm().player.Level < needed)
        return ShowText(Session::OnFriendFarm() ? LocalizeManager::Get("produce.needLevel", {{"level", std::to_string(needed)}})
                                                : LocalizeManager::Get("content.upcoming"));
    if (Session::OnFriendFarm()) return HelpToFriend();
    Select();
    Windows::CloseAll();
    if (Game::Here()) Game::Here()->ResetToolMode();
    StayInView(Zoom::Near);
    if (IsInProgress() || IsEmpty()) return OpenGreenhouse(*this);
    _isRewardQueued = false;
    if (IsReward()) return OpenReward(*this);
    if (!IsComplete()) return;
    // Asks for the rewards of the ratings, too, before it opens the window: that one shows everything.
    const auto open = Alive(this, [this] {
        if (!IsReward()) return;
        if (Windows::MayOpenLate()) return OpenReward(*this);
        // The player is doing something else by now, so the window waits until that has ended.
        _isRewardQueued = true;
        DialogSystem::ToQueue<DialogGreenhouseReward>([self = Ref(*this)](DialogGreenhouseReward& dialog) {
            if (self && self->_isRewardQueued && self->IsReward()) dialog.Activate(*self);
        });
    });
    Tend(Requests::GreenhouseGenerateRewards{.Bid = Building.Id()}, {}, [open](const Outcome* outcome) {
        if (outcome) CheckForRatingRewards(open);
    });
}

// ---- ratings

void GreenhouseBehaviour::AskForPlaces() {
    const std::int64_t now = GameClock::Now();
    if (!IsInProgress() || now < _placesDue || theServerIsAskedForPlaces) return;
    _placesDue = now + kMinute;
    theServerIsAskedForPlaces = true;
    const auto ended = [](const OpError*) { theServerIsAskedForPlaces = false; };
    const std::string kind = Vegetable()->Type;
    using LocalRating = Net::AuthResponse::VegetablesLocalRatingData;
    const Callback<Places&> season = Alive(this, [this, now, kind](Places& places) {
        if (kind != _placesOf) return;
        SeasonPlaces = std::move(places);
        _seasonDay = ProjectUtils::GetDayBegin(now);
    });
    const Callback<LocalRating&> local = Alive(this, [this, kind](LocalRating& data) {
        if (kind != _placesOf) return;
        LocalPlaces = std::move(data.Places);
        LocalPlacesFinishTime = data.FinishTime;
        IsRatingUpdate = true;
        EventManager::TriggerEvent(E_VegetablesUpdateLocalRating{});
    });
    const auto askForSeason = [=, isDue = _seasonDay != ProjectUtils::GetDayBegin(now)] {
        if (!isDue) return ended(nullptr);
        SendOperation(
            Requests::GreenhouseGetSeasonPlaces{kind},
            [=](Places& places) {
                season(places);
                ended(nullptr);
            },
            ended);
    };
    if (_greenhouse->LocalRatingId.empty()) return askForSeason();  // the vegetable takes part in no local rating
    SendOperation(
        Requests::GreenhouseGetLocalPlaces{Building.Id(), kind},
        [=](LocalRating& places) {
            local(places);
            askForSeason();
        },
        ended);
}

// ---- friends

// Only friends can help, once a day. A finished vegetable counts, too: a tap then says that it is finished.
bool GreenhouseBehaviour::CanHelp() const {
    const Farm mine = MyFarm(), theirs = FarmOnScreen();
    if (!_greenhouse->Vegetable || mine.player.Level < MinPlayerLevel()) return false;
    if (_helpedOn == ProjectUtils::GetDayBegin(theirs.now)) return false;
    if (!mine.player.Friends->List.contains(theirs.player.ShortUid)) return false;
    return !GreenhouseUtils::IsGrowing(*_greenhouse, theirs.now) ||
           GreenhouseUtils::MayHelp(*_greenhouse, mine.player.ShortUid, theirs.now);
}

void GreenhouseBehaviour::HelpToFriend() {
    if (!_greenhouse) return;
    const auto say = [](const char* key) {
        if (auto* dialog = DialogSystem::Get<DialogInfo>()) dialog->Activate(key, "confirm.ok");
    };
    if (!_greenhouse->Vegetable) return say("friends.vegetables.cantFriendHelp");
    if (!CanHelp()) {
        const bool isFriend = MyFarm().player.Friends->List.contains(FarmOnScreen().player.ShortUid);
        return ShowText(LocalizeManager::Get(isFriend ? "friends.vegetables.helpedToday" : "friends.vegetables.onlyFriends"));
    }
    if (!GreenhouseUtils::IsGrowing(*_greenhouse, FarmOnScreen().now)) return say("friends.vegetables.growingIsFinished");
    const std::int64_t today = ProjectUtils::GetDayBegin(FarmOnScreen().now);
    _helpedOn = today;  // taken back if the server refuses
    ShowSign();
    const std::int64_t owner = FarmOnScreen().player.ShortUid;
    const auto ended = [self = Ref(*this), say, owner, today](const Outcome* outcome, const auto& asked) {
        if (!outcome) {
            const std::int32_t code = asked.Error.Code;
            if (code == ErrorConsts::Player::NO_PLAYER_WITH_SEQ) FriendUtils::TellHasMovedAway(owner);
            if (!self) return;
            if (code == ErrorConsts::Vegetables::FRIEND_GREENHOUSE_IS_EMPTY && Windows::MayOpenLate())
                say("friends.vegetables.cantFriendHelp");
            // The player has helped from another device, or too many friends have helped today.
            const bool isOver = code == ErrorConsts::Vegetables::FRIEND_HELP_ALREADY_DONE;
            self->_helpedOn = isOver ? today : 0;
            if (isOver) self->ShowText(LocalizeManager::Get("friends.vegetables.helpedToday"));
            return;
        }
        if (!self || !self->_greenhouse) return;
        const auto record = GreenhouseUtils::Find(FarmOnScreen().player, self->Building.Id());
        if (!record || !record->Vegetable) return;
        const double effect = ProjectUtils::GetConstInt("vegetablesFriendHelpEffect");
        record->Vegetable->Weight += effect;
        self->ShowText("+" + GreenhouseUtils::ParseWeight(effect));
        self->OneSecondUpdate();
    };
    const Vec3 from = View().Host().WorldPosition() + View().CenterObject;
    if (!Act(Requests::GreenhouseHelpToFriend{Building.Id(), owner}, {.From = from}, ended)) _helpedOn = 0;
}

void GreenhouseBehaviour::OnFriendHelp(const SE_VegetableFriendHelp& help) {
    if (Session::OnFriendFarm() || help.Data->Bid != Building.Id()) return;
    InitGreenhouse();
    EventManager::TriggerEvent(E_VegetablesVegetableFriendHelp{*this});
}

// ---- statistics

void GreenhouseBehaviour::ReportGrowth(float energy) {
    constexpr int kTiers = 10;
    constexpr std::int64_t kEvery = 300;
    _energyGained += std::max(0.f, energy);
    const std::int64_t now = GameClock::Now();
    const auto gained = [&](ActionName name, const char* object, const char* detail, std::int64_t amount) {
        const ActionGroup group = name == ActionName::by_water ? ActionGroup::by_water : ActionGroup::by_time;
        if (amount > 0) AnalyticsManager::Events_VegieEnergy(ActionType::get, group, name, *_greenhouse, object, detail, amount);
    };
    if (!_reportDue) {
        _reportDue = now + kEvery;
        // The login in which the energy was last reported, by greenhouse. Coming back from a friend's farm isn't a new login.
        static std::map<std::int64_t, std::string> toldIn;
        const std::string login = Global::Instance()->SessionID();
        if (std::exchange(toldIn[_greenhouse->Bid], login) != login)
            gained(ActionName::by_time, "by time", "offline", std::int64_t(_greenhouse->Energy.OfflineDelta));
    } else if (now >= _reportDue) {
        _reportDue = now + kEvery;
        gained(ActionName::by_time, "by time", "online", std::int64_t(_energyGained));
        gained(ActionName::by_water, "water", "", _waterUsed);
    }
    const auto* kind = Vegetable() ? MyFarm().config.FindVegetable(Vegetable()->Type) : nullptr;
    float heaviest = 0;
    if (kind)
        for (const auto& stage : kind->Stages) heaviest = std::max(heaviest, stage.WeightFrom);
    if (heaviest <= 0) return;
    const int tier = int(std::min(double(kTiers), std::floor(Vegetable()->Weight / (double(heaviest) / kTiers))));
    if (_tier >= 0 && tier > _tier)
        AnalyticsManager::Events_VegieCycleStages(*_greenhouse, AnalyticEventGreenhouseStatus::size_N);
    _tier = std::max(_tier, tier);
}
