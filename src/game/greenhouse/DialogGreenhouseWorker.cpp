#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/requests/Greenhouse.h"

// Offers to hire the helper. An offer has to be tapped twice. Of those that last longer than the vegetable still needs, only the
// first is shown, as "until the harvest".
class DialogGreenhouseWorker final : public GreenhouseWindow {
 public:
    void Awake() override {
        for (std::int64_t number = 1; number <= GreenhouseUtils::kOffers; ++number) {
            Object* card = Templates::Make("GreenhouseWorkerElement", &Need("Offers"));
            Object& button = card->Need("ButtonHire");
            button.Name = "ButtonHire" + std::to_string(number);
            button.Get<Button>()->OnClick.Listen(*this, [this, number] { Buy(number); });
            _offers.push_back(card);
        }
    }

    void Activate(GreenhouseBehaviour& greenhouse) {
        if (!greenhouse.Vegetable() || !greenhouse.Greenhouse()->Worker) return;
        _greenhouseBehaviour = greenhouse;
        _chosen = _elementCount = 0;
        SetKey("Hint", "window.DialogGreenhouseWorker.hint",
               {{"food", LocalizeManager::Get("products." + greenhouse.Greenhouse()->Worker->NextFoodType + ".name")},
                {"time", ProjectUtils::ParseTimeGood(ProjectUtils::GetConstLong("vegetablesWorkerFeedDuration"))},
                {"events", std::to_string(greenhouse.Greenhouse()->Worker->Events)}});
        RedrawOneSecond();
        Open();
    }

 protected:
    void RedrawOneSecond() override {
        if (!_greenhouseBehaviour || !_greenhouseBehaviour->Vegetable()) return;
        const std::int64_t left = ProjectUtils::GetTimeLeft(_greenhouseBehaviour->Vegetable()->ExpirationTimer);
        std::int64_t count = 1;
        while (count < GreenhouseUtils::kOffers && left >= OfferOf(count).Seconds) ++count;
        if (std::exchange(_elementCount, count) != count) Redraw();
    }

 private:
    GreenhouseUtils::Offer OfferOf(std::int64_t number) const {
        return GreenhouseUtils::OfferOf(MyFarm(), *_greenhouseBehaviour->Greenhouse(), number);
    }

    void Redraw() {
        for (std::int64_t number = 1; number <= std::int64_t(_offers.size()); ++number) {
            Object& card = *_offers[std::size_t(number - 1)];
            const auto offer = OfferOf(number);
            card.SetActive(number <= _elementCount && offer.Seconds > 0);
            if (number == _elementCount)
                card.Need<Label>("Time").SetKey("greenhouse.worker.forAllTime");
            else
                card.Need<Label>("Time").SetText(ProjectUtils::ParseTimeGood(offer.Seconds));
            const bool chosen = number == _chosen;
            card.Need("Confirm").SetActive(chosen);
            UIUtils::ShowPrice(card.Need("ButtonHire" + std::to_string(number)), offer.Price);
        }
    }

    void Buy(std::int64_t number) {
        if (_chosen != number) {
            EventSystem::AwaitPause();
            _chosen = number;
            return Redraw();
        }
        _chosen = 0;
        Redraw();
        Tend(Requests::GreenhouseHireWorker{Bid(), number}, {}, StillOpen(this, [this] { Close(); }));
    }

    std::vector<Object*> _offers;
    std::int64_t _chosen = 0, _elementCount = 0;
};

void OpenWorker(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseWorker>()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhouseWorker>(Object&);
