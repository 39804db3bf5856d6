#pragma once

#include <functional>
#include <string>

#include "game/greenhouse/Greenhouses.h"
#include "game/services/AnalyticsEnums.h"
#include "game/ui/BaseElement.h"
#include "game/ui/DialogSystem.h"

// What the windows of a greenhouse share: they follow its seconds, and close when its vegetable is done.
class GreenhouseWindow : public Dialog {
 public:
    void OnEnable() override;
    void Update() override;

 protected:
    virtual void RedrawOneSecond() {}

    // Widgets by their usual names; a window without them does not call these.
    void ShowEnergy(const GreenhouseUtils::Energy& energy);            // "ButtonEnergy", "Energy", "EnergyFill"
    void ShowCorruption(const GreenhouseUtils::Vegetable& vegetable);  // "CorruptionValue", "CorruptionFill"
    void ShowVegetable(const GreenhouseBehaviour& greenhouse);         // "Vegetable" on its "Scale"
    void ShowVegetable(const GreenhouseUtils::Stage& stage, double weight);
    // Small ones are shown larger where the player has to see something on them: 0 as they are, 1 all alike.
    float _closeness = 0;
    void ForgetVegetable() { _shownStage = nullptr; }

    std::int64_t Bid() const { return _greenhouseBehaviour->Greenhouse()->Bid; }  // the building, as requests name it
    static void Inform(const char* key);
    static bool HasNoAdverts();
    void AfterAdvert(const std::string& what, std::function<void()> watched);

    Ref<GreenhouseBehaviour> _greenhouseBehaviour;

 private:
    void OnChangeState(const E_VegetablesGreenhouseChangeState& change);
    const GreenhouseUtils::Stage* _shownStage = nullptr;
    std::int64_t _second = 0;
};

// The energy of a greenhouse: a tap leads to the water, held it tells how much there may be.
class EnergyGauge final : public BaseElement {
 public:
    Ref<GreenhouseBehaviour> Greenhouse;
    void OnClick() override;
    void OnShortTap() override;
};

// A booster that the greenhouse has room for.
class BoosterCell final : public BaseElement {
 public:
    std::function<void(bool isAds)> Clicked;
    void Init(const GreenhouseUtils::Booster& booster, bool growing);
    void OnClick() override;
    void OnShortTap() override;

 protected:
    void InitOnCreate() override;

 private:
    std::string _type;
};

void OpenUpgrade(GreenhouseBehaviour& greenhouse);
void OpenWeather();
void OpenRating(GreenhouseBehaviour& greenhouse);
void OpenLog(GreenhouseBehaviour& greenhouse);
void OpenWorker(GreenhouseBehaviour& greenhouse);
void OpenPlant(GreenhouseBehaviour& greenhouse);
