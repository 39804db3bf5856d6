#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/events/GreenhouseEvents.h"
#include "game/core/events/ServerEvents.h"
#include "game/map/AttentionSign.h"
#include "game/map/BuildingBehaviour.h"
#include "rules/Greenhouse.h"

// A greenhouse of the contest. It shows the vegetable on the map, and a sign when something waits for the player. A tap opens
// the window that fits.
class GreenhouseBehaviour final : public BuildingBehaviour {
 public:
    using Places = std::vector<Net::AuthResponse::VegetablesRatingPlace>;
    enum class VegetableState { Start, Empty, InProgress, Complete, Reward };

    using BuildingBehaviour::BuildingBehaviour;

    // The record, calculated for the current second; null while there is none.
    const GreenhouseUtils::Greenhouse* Greenhouse() const { return _greenhouse ? &*_greenhouse : nullptr; }
    const GreenhouseUtils::Vegetable* Vegetable() const {
        return _greenhouse && _greenhouse->Vegetable ? &*_greenhouse->Vegetable : nullptr;
    }
    const GreenhouseUtils::Stage* VegetableLastStage() const { return _stage; }  // the one that is shown
    bool IsEmpty() const { return _state == VegetableState::Empty; }
    bool IsInProgress() const { return _state == VegetableState::InProgress; }
    bool IsComplete() const { return _state == VegetableState::Complete; }
    bool IsReward() const { return _state == VegetableState::Reward; }
    bool IsEventDue() const;

    // The insects on the vegetable: their kinds by their places on the figure.
    std::map<std::string, std::string> InsectSlots;
    void InsectRemove(const std::string& slot);

    bool IsRatingUpdate = false;  // the places have been received
    Places LocalPlaces, SeasonPlaces;
    std::int64_t LocalPlacesFinishTime = 0;

    void InitGreenhouse();  // call it when the record has changed
    void AddWaterConsumForAnalytics() { ++_waterUsed; }

    void Activate() override;
    void Start() override;
    void OneSecondUpdate() override;
    bool WorksOnFriendFarm() const override { return true; }

 private:
    void CalculateGrowth();
    void UpdateState();
    void UpdateAnimState();
    void InitInsect();
    void ShowSign();
    void AskForPlaces();
    void ReportGrowth(float energy);
    bool CanHelp() const;
    void HelpToFriend();
    void OnFriendHelp(const SE_VegetableFriendHelp& help);

    std::optional<GreenhouseUtils::Greenhouse> _greenhouse;
    std::optional<AttentionSign> _sign;
    VegetableState _state = VegetableState::Start;
    bool _isRewardQueued = false;                    // its window opens by itself, unless a tap has opened it before
    const GreenhouseUtils::Stage* _stage = nullptr;  // a row of the configuration
    std::int64_t _helpedOn = 0;                      // the day on which the player has helped here
    std::int64_t _placesDue = 0, _seasonDay = 0;
    std::string _placesOf;  // the kind of vegetable to which the places belong

    // For the statistics.
    std::int64_t _reportDue = 0, _waterUsed = 0;
    float _energyGained = 0;
    int _tier = -1;
};
