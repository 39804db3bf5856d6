#include "game/greenhouse/DialogGreenhouseReward.h"

#include <algorithm>

#include "engine/ui/Templates.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/greenhouse/GreenhouseRatingElement.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Greenhouse.h"
#include "records/static/Static.h"

void DialogGreenhouseReward::Awake() {
    _closeness = 0.4f;
    OnClick("ButtonTake", [this] { ButtonGetRewardClick(); });
}

void DialogGreenhouseReward::Activate(GreenhouseBehaviour& greenhouse) {
    const auto* vegetable = greenhouse.Vegetable();
    if (!vegetable) return;
    _greenhouseBehaviour = greenhouse;
    const auto find = [](auto fits) -> std::optional<RatingReward> {
        const auto& waiting = MyFarm().player.Vegetables->RatingRewards;
        const auto found = std::find_if(waiting.begin(), waiting.end(), fits);
        return found == waiting.end() ? std::nullopt : std::optional(*found);
    };
    const std::string& rating = greenhouse.Greenhouse()->LocalRatingId;
    _local = find([&](const auto& one) { return one.RatingType == kLocalRating && one.LocalRatingId == rating; });
    _season = find([&](const auto& one) { return one.RatingType == kSeasonRating && one.VegetableId == vegetable->Type; });
    Redraw(vegetable->Type, vegetable->Weight);
    Open();
}

void DialogGreenhouseReward::Activate(const RatingReward& reward) {
    const auto& waiting = MyFarm().player.Vegetables->RatingRewards;
    if (std::none_of(waiting.begin(), waiting.end(), [&](const auto& one) { return one.Id == reward.Id; })) return;
    _greenhouseBehaviour = nullptr;
    _local.reset(), _season.reset();
    (reward.RatingType == kLocalRating ? _local : _season) = reward;
    Redraw(reward.VegetableId, double(reward.Score));
    Open();
}

void DialogGreenhouseReward::Redraw(const std::string& vegetable, double weight) {
    const auto* kind = MyFarm().config.FindVegetable(vegetable);
    const auto* stage = kind ? GreenhouseUtils::StageOf(*kind, weight) : nullptr;
    ForgetVegetable();
    SetActive("Scale", stage);  // the reward is paid even if the configuration no longer has the vegetable
    if (stage) ShowVegetable(*stage, weight);
    SetText("SelfWeight", [weight] { return GreenhouseUtils::ParseWeight(weight); });
    ShowRecord(vegetable, weight);

    Object& rewards = Need("Rewards");
    rewards.DestroyChildren();
    SetActive("Harvest", bool(_greenhouseBehaviour));
    if (_greenhouseBehaviour)
        for (const auto& reward : _greenhouseBehaviour->Greenhouse()->Rewards.value_or(Consums()))
            Templates::Make("RewardCell", &rewards)->Get<DefaultElement>()->Init(reward);
    ShowPlace("Local", _local);
    ShowPlace("Season", _season);
    RedrawOneSecond();
}

void DialogGreenhouseReward::ShowRecord(const std::string& vegetable, double weight) {
    if (!_greenhouseBehaviour) return SetText("Record", "");
    const auto& bests = MyFarm().player.Vegetables->PersonalBest;
    const auto best = bests.find(vegetable);
    if (best == bests.end()) return SetKey("Record", "greenhouse.reward.description.newTop");
    const bool better = best->second.Weight < std::int64_t(weight);
    SetKey("Record", better ? "greenhouse.reward.description.top" : "greenhouse.reward.description.noTop",
           {{"weight", GreenhouseUtils::ParseWeight(double(best->second.Weight))}});
}

void DialogGreenhouseReward::ShowPlace(const char* block, const std::optional<RatingReward>& reward) {
    SetActive(block, reward.has_value());
    if (!reward) return;
    const auto& player = MyFarm().player;
    Object& here = Need(block);
    here.Need<GreenhouseRatingElement>("Own").Init(
        {.Uid = player.Uid, .Name = player.Name, .Score = reward->Score, .Place = reward->Place, .Rewards = reward->List});
    const char* key = reward->RatingType != kLocalRating         ? "greenhouse.reward.season.title"
                      : reward->Place > GreenhouseUtils::kPrizes ? "greenhouse.reward.local.missed"
                                                                 : "greenhouse.reward.local.title";
    here.Need<Label>("BlockTitle").SetText([key, place = *reward] {
        const std::string season = "greenhouse.weather.seasonType." + place.SeasonType;  // empty for a local rating
        return LocalizeManager::Get(key, {{"place", std::to_string(place.Place)},
                                          {"season", LocalizeManager::GetOrEmpty(season)},
                                          {"last", std::to_string(GreenhouseUtils::kPrizes)},
                                          {"weight", GreenhouseUtils::ParseWeight(double(place.NextScore - place.Score))}});
    });
}

// Shows how long the local rating still runs. Its reward comes when it has ended.
void DialogGreenhouseReward::RedrawOneSecond() {
    const std::int64_t left = _greenhouseBehaviour ? _greenhouseBehaviour->LocalPlacesFinishTime - GameClock::Now() : 0;
    SetActive("RatingEnds", left > 0 && !_local);
    if (left > 0) SetText("RatingTime", ProjectUtils::ParseTimeGood(left, true));
}

// Both requests are sent now: by the time of the first answer the player may have opened another greenhouse.
void DialogGreenhouseReward::ButtonGetRewardClick() {
    const auto take = [this](const auto& request, const char* from) {
        Tend(request, {.From = Need(from).WorldPosition(), .IsUI = true}, StillOpen(this, [this] { Close(); }));
    };
    Requests::GreenhouseGetRatingReward places;
    for (const auto* reward : {&_local, &_season})
        if (*reward) places.RewardIdList.push_back((*reward)->Id);
    if (_greenhouseBehaviour) take(Requests::GreenhouseCollectVegetable{Bid()}, "Rewards");
    if (!places.RewardIdList.empty()) take(places, _local ? "Local" : "Season");
}

void OpenReward(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseReward>()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhouseReward>(Object&);
