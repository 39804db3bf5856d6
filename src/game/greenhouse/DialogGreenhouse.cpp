#include <algorithm>
#include <array>

#include "engine/ui/Figure.h"
#include "engine/ui/Templates.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/greenhouse/Greenhouses.h"
#include "game/map/GameUI.h"
#include "game/ui/ProductCells.h"
#include "game/ui/UITooltip.h"
#include "game/ui/Widgets.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/requests/Greenhouse.h"

using GreenhouseUtils::Feature;

// The window of a greenhouse: the vegetable, the weather, the helper, the boosters and the nearest rivals.
class DialogGreenhouse final : public GreenhouseWindow {
 public:
    void Awake() override {
        OnClick("ButtonUpgrade", [this] { OpenUpgrade(*_greenhouseBehaviour); });
        OnClick("ButtonWeather", [] { OpenWeather(); });
        OnClick("ButtonRating", [this] {
            if (_greenhouseBehaviour->IsRatingUpdate) OpenRating(*_greenhouseBehaviour);
        });
        OnClick("ButtonLog", [this] { OpenLog(*_greenhouseBehaviour); });
        OnClick("ButtonHire", [this] { OpenWorker(*_greenhouseBehaviour); });
        OnClick("ButtonFeed", [this] { Tend(Requests::GreenhouseFeedWorker{Bid()}); });
        OnClick("ButtonPlant", [this] { OpenPlant(*_greenhouseBehaviour); });
        for (const auto& [line, what] :
             {std::pair("GrowthOnline", "growPercentOnline"), std::pair("GrowthOffline", "growPercentOffline")}) {
            const std::string key = "greenhouse.vegetable." + std::string(what);
            Need<UITooltipFull>(line).Init(key + ".name", key + ".hint");
        }
        Need<UITooltipFull>("Corruption").Init("greenhouse.vegetable.corruption.name", "greenhouse.vegetable.corruption.hint");
    }

    void OnEnable() override {
        GreenhouseWindow::OnEnable();
        EventManager::AddListener<E_VegetablesGreenhouseUpdate, &DialogGreenhouse::Redraw>(this, WhileShown);
        EventManager::AddListener<E_VegetablesGreenhouseRefillEnergy, &DialogGreenhouse::Redraw>(this, WhileShown);
        EventManager::AddListener<E_VegetablesUpdateLocalRating, &DialogGreenhouse::ShowRivals>(this, WhileShown);
        EventManager::AddListener<E_VegetablesVegetableFriendHelp, &DialogGreenhouse::RedrawOneSecond>(this, WhileShown);
        EventManager::AddListener<E_ChangeTotalConsum, &DialogGreenhouse::RedrawBoosterSlots>(this, WhileShown);
    }

    void Activate(GreenhouseBehaviour& greenhouse) {
        _greenhouseBehaviour = greenhouse;
        if (!greenhouse.Greenhouse()) return;
        ForgetVegetable();  // it may have grown since
        Redraw();
        Open();
        OpenEvent(greenhouse);
    }

 protected:
    void RedrawOneSecond() override {
        if (!_greenhouseBehaviour || !_greenhouseBehaviour->Greenhouse()) return;
        const auto& greenhouse = *_greenhouseBehaviour->Greenhouse();
        ShowEnergy(greenhouse.Energy);
        RedrawBoosterSlots();
        const auto& weather = MyFarm().player.Vegetables->Weather.Current;
        SetText("Humidity", GreenhouseUtils::WithUnit(weather.Humidity, "humidity"));
        SetText("Temperature", GreenhouseUtils::WithUnit(weather.Temperature, "temperature"));
        SetText("Cloudiness", GreenhouseUtils::WithUnit(weather.Cloudiness, "cloudiness"));
        const auto* vegetable = _greenhouseBehaviour->Vegetable();
        SetText("Description", GreenhouseUtils::VegetableName(greenhouse));
        SetText("GrowOnline", vegetable ? GreenhouseUtils::GetGrowOnline(*vegetable) : "0");
        SetText("GrowOffline", vegetable ? GreenhouseUtils::GetGrowOffline(*vegetable) : "0");
        if (!vegetable) return;
        SetText("Time", ProjectUtils::ParseTimeGood(ProjectUtils::GetTimeLeft(vegetable->ExpirationTimer), true));
        ShowCorruption(*vegetable);
        const std::string pests = LocalizeManager::Get("greenhouse.main.corruption");
        const bool more = vegetable->Corruption < GreenhouseUtils::kMaxCorruption;
        SetText("CorruptionSpeed", more ? pests + " " + GreenhouseUtils::GetCorruptionSpeed(*vegetable)
                                        : LocalizeManager::Get("greenhouse.main.corruption.won"));
        SetText("SelfWeight", GreenhouseUtils::ParseWeight(vegetable->Weight));
        ShowVegetable(*_greenhouseBehaviour);
        RedrawWorker(greenhouse);
    }

 private:
    void Redraw() {
        if (!_greenhouseBehaviour || !_greenhouseBehaviour->Greenhouse()) return;
        const auto& greenhouse = *_greenhouseBehaviour->Greenhouse();
        const auto* vegetable = _greenhouseBehaviour->Vegetable();
        const Farm farm = MyFarm();
        const bool upgrades = GreenhouseUtils::IsUnlocked(farm, Feature::Upgrade),
                   better = GreenhouseUtils::NextLevel(farm.config, greenhouse);
        SetActive("Corruption", vegetable && vegetable->IsCorruptionEnabled);
        SetActive("ButtonUpgrade", upgrades && better);
        SetActive("Boosters", upgrades);
        SetActive("Worker", GreenhouseUtils::IsUnlocked(farm, Feature::Worker) && vegetable);
        if (better)
            SetKey("Title", "greenhouse.main.title", {{"level", std::to_string(greenhouse.Level)}});
        else
            SetKey("Title", "greenhouse.main.title.maxLevel");
        for (const char* part : {"Growing", "ButtonLog", "ButtonRating"}) SetActive(part, vegetable);
        SetActive("Empty", !vegetable);
        SetActive("EnergyPlus", vegetable);
        Need<AnimationButton>("ButtonEnergy").SetEnabled(vegetable);
        RedrawOneSecond();
        ShowRivals();
    }

    void RedrawWorker(const GreenhouseUtils::Greenhouse& greenhouse) {
        const std::int64_t now = GameClock::Now();
        const bool hired = GreenhouseUtils::IsHired(greenhouse, now), fed = hired && GreenhouseUtils::IsFed(greenhouse, now);
        SetActive("NeedHire", !hired);
        SetActive("NeedFeed", hired && !fed);
        SetActive("WorkerBusy", fed);
        if (hired && !fed && !greenhouse.Worker->NextFoodType.empty())
            Need<NeedElement>("Food").Init({greenhouse.Worker->NextFoodType, 1});
        if (!fed) return;
        // The hire may end before the helper is hungry again.
        const std::int64_t left = std::min(ProjectUtils::GetTimeLeft(greenhouse.Worker->HiringTimer),
                                           ProjectUtils::GetTimeLeft(greenhouse.Worker->FeedingTimer));
        SetText("WorkerTime", ProjectUtils::ParseTimeGood(left));
    }

    // Shows the nearest rivals, one ahead and one behind. Players in the first or last place see the two next to them.
    void ShowRivals() {
        if (!_greenhouseBehaviour) return;
        const auto& places = _greenhouseBehaviour->LocalPlaces;
        const std::string& uid = MyFarm().player.Uid;
        const auto own =
            std::find_if(places.begin(), places.end(), [&](const auto& place) { return place.Uid == uid; }) - places.begin();
        const auto count = std::ptrdiff_t(places.size());
        std::array<std::ptrdiff_t, 2> shown{own - 1, own + 1};
        if (own == 0) shown = {1, 2};
        if (own > 0 && own == count - 1) shown = {own - 1, own - 2};
        constexpr std::array kPanels{"Rival1", "Rival2"};
        for (std::size_t i = 0; i < kPanels.size(); ++i) {
            const bool there = own < count && shown[i] >= 0 && shown[i] < count;
            SetActive(kPanels[i], there);
            if (!there) continue;
            const auto& place = places[std::size_t(shown[i])];
            Need(kPanels[i]).Need<Label>("Name").SetText(EscapeTags(place.Name));
            Need(kPanels[i]).Need<Label>("Weight").SetText(GreenhouseUtils::ParseWeight(double(place.Score)));
        }
    }

    // ---- boosters

    void RedrawBoosterSlots() {
        if (!_greenhouseBehaviour || !_greenhouseBehaviour->Greenhouse()) return;
        const auto& boosters = _greenhouseBehaviour->Greenhouse()->Boosters;
        Object& row = Need("Boosters");
        while (_boosterSlots.size() < boosters.size()) {
            Object* cell = Templates::Make("GreenhouseBooster", &row);
            const std::size_t slot = _boosterSlots.size();
            cell->Get<GreenhouseBoosterSlotElement>()->Clicked = [this, slot](bool isAds) { ButtonBoosterClick(slot, isAds); };
            _boosterSlots.push_back(cell);
        }
        for (std::size_t i = 0; i < _boosterSlots.size(); ++i) {
            _boosterSlots[i]->SetActive(i < boosters.size());
            if (i < boosters.size())
                _boosterSlots[i]->Get<GreenhouseBoosterSlotElement>()->Init(boosters[i], _greenhouseBehaviour->Vegetable());
        }
    }

    void TellWhyNot(std::size_t slot) {
        const auto& greenhouse = *_greenhouseBehaviour->Greenhouse();
        const auto& booster = greenhouse.Boosters[slot];
        const std::int64_t level = GreenhouseUtils::BoosterLevel(MyFarm().config, booster.Type);
        const auto text = booster.IsAvailable ? LocalizeManager::Get("greenhouse.booster.needsVegetable")
                          : level > greenhouse.Level
                              ? LocalizeManager::Get("greenhouse.booster.fromLevel", {{"level", std::to_string(level)}})
                              : LocalizeManager::Get("greenhouse.eventParameter.booster.lock.hint");  // an event has locked it
        GameUI::Tell(_boosterSlots[slot]->Rect->OnScreen().Center(), text);
    }

    void ButtonBoosterClick(std::size_t slot, bool isAds) {
        const auto& greenhouse = *_greenhouseBehaviour->Greenhouse();
        const auto* vegetable = _greenhouseBehaviour->Vegetable();
        const auto& booster = greenhouse.Boosters[slot];
        if (!vegetable || !booster.IsAvailable) return TellWhyNot(slot);
        if (greenhouse.Energy.Current < float(booster.EnergyNeeded)) return OpenEnergy(*_greenhouseBehaviour);
        const auto atLimit = [&](std::string_view type, float seconds) { return booster.Type == type && seconds <= 1; };
        if (atLimit(GreenhouseUtils::kBoosters[1], vegetable->GrowSecPerUnitOnline))
            return Inform("greenhouse.main.SecPerUnitOnline.limit");
        if (atLimit(GreenhouseUtils::kBoosters[2], vegetable->GrowSecPerUnitOffline))
            return Inform("greenhouse.main.SecPerUnitOffline.limit");
        if (booster.Type == GreenhouseUtils::kBoosters[3] && vegetable->Corruption < 1)
            return Inform("greenhouse.main.corruption.none");
        const Requests::GreenhouseUseBooster request{Bid(), std::int64_t(slot), isAds, HasNoAdverts()};
        const auto use = [request] { Tend(request); };
        isAds ? AfterAdvert(booster.Type, use) : use();
    }

    std::vector<Object*> _boosterSlots;
};

void OpenGreenhouse(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouse>()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhouse>(Object&);
