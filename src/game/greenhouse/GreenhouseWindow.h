#pragma once

#include <functional>
#include <string>

#include "game/greenhouse/Greenhouses.h"
#include "game/services/AnalyticsEnums.h"
#include "game/ui/BaseElement.h"
#include "game/ui/DialogSystem.h"

struct E_DialogClose;

// Base of the windows of a greenhouse. They are updated every second, and close when a vegetable is done, in whichever
// greenhouse. The smaller ones close with the greenhouse's own window, DialogGreenhouse.
class GreenhouseWindow : public Dialog {
 public:
    void OnEnable() override;
    void Update() override;

 protected:
    virtual void RedrawOneSecond() {}

    // These fill widgets with the names given here. A window without such widgets must not call them.
    void ShowEnergy(const GreenhouseUtils::Energy& energy);            // "ButtonEnergy", "Energy", "EnergyFill"
    void ShowCorruption(const GreenhouseUtils::Vegetable& vegetable);  // "CorruptionValue", "CorruptionFill"
    void ShowVegetable(const GreenhouseBehaviour& greenhouse);         // "Vegetable" on its "Scale"
    void ShowVegetable(const GreenhouseUtils::Stage& stage, double weight);
    // How much small vegetables are enlarged, so that the player can see details on them: 0 not at all; 1: all have the same
    // size.
    float _closeness = 0;
    void ForgetVegetable() { _shownStage = nullptr; }

    std::int64_t Bid() const { return _greenhouseBehaviour->Greenhouse()->Bid; }  // the building's id for requests
    static void Inform(const char* key);
    static bool HasNoAdverts();
    void AfterAdvert(const std::string& what, std::function<void()> watched);

    Ref<GreenhouseBehaviour> _greenhouseBehaviour;

 private:
    void OnChangeState(const E_VegetablesGreenhouseChangeState& change);
    void OnDialogClose(const E_DialogClose& event);
    const GreenhouseUtils::Stage* _shownStage = nullptr;
    std::int64_t _second = 0;
};

// The energy of a greenhouse. A tap opens the window with the water, the tooltip tells the maximum.
class GreenhouseButtonEnergyElement final : public BaseElement {
 public:
    Ref<GreenhouseBehaviour> Greenhouse;
    void OnClick() override;
    void OnShortTap() override;
};

// One of the greenhouse's boosters.
class GreenhouseBoosterSlotElement final : public BaseElement {
 public:
    std::function<void(bool isAds)> Clicked;
    void Init(const GreenhouseUtils::Booster& booster, bool growing);
    void OnClick() override;
    void OnShortTap() override;

 protected:
    void InitOnCreate() override;

 private:
    std::string _type;
    float _effect = 0;
};

void OpenUpgrade(GreenhouseBehaviour& greenhouse);
void OpenWeather();
void OpenRating(GreenhouseBehaviour& greenhouse);
void OpenLog(GreenhouseBehaviour& greenhouse);
void OpenWorker(GreenhouseBehaviour& greenhouse);
void OpenPlant(GreenhouseBehaviour& greenhouse);
