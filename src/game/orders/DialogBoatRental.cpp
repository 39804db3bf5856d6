#include <utility>

#include "engine/ui/Pointer.h"
#include "engine/ui/Templates.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TimeTexts.h"
#include "game/core/events/ResourceEvents.h"
#include "game/orders/BoatRentalBehaviour.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "rules/Deliveries.h"
#include "rules/Tickets.h"

namespace Rental = BoatRentalUtils;

// Offers the first hire, which is free.
class DialogBoatRentalBegin final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonTry", [] {
            if (auto* boat = BoatRentalBehaviour::Here()) boat->BeginFree();
        });
    }
    void OnEnable() override {
        Global::Instance()->BoatRentalBeginDialogIsShown = true;
        DataStoreManager::Remember([](auto& data) { data.BoatRentalShowFreeTryLastPlayerLevel = MyFarm().player.Level; }, true);
    }
};

// An offer to hire the boat. It has to be tapped twice.
class DBRElement final : public Component {
 public:
    void Show(int number) {
        if (std::exchange(_number, number) != number) Arm(false);
        const auto offer = Rental::GetOffer(MyFarm(), number);
        Label& time = Host().Need<Label>("Time");
        if (number == Rental::kTicketOffer)
            time.SetKey("delivery.hire.ticket");
        else
            time.SetText([seconds = offer->Seconds] {
                return LocalizeManager::Get("delivery.hire", {{"days", ProjectUtils::ParseTimeGood(seconds)}});
            });
        UIUtils::ShowPrice(Host().Need("Price"), offer->Price);
    }
    void Arm(bool armed) {
        _armed = armed;
        Host().Need("Price").SetActive(!armed);
        Host().Need("ConfirmIco").SetActive(armed);
    }
    bool Armed() const { return _armed; }
    int Number() const { return _number; }

 private:
    int _number = 0;
    bool _armed = false;
};

class DialogBoatRental final : public Dialog {
 public:
    void Awake() override {
        for (int i = 0; i < kOffers; ++i) {
            Object& card = *Templates::Make("HireCard", &Need("Offers"));
            card.Name = "Offer" + std::to_string(i + 1);
            _offers.push_back(card.Get<DBRElement>());
            card.Need<Button>("ButtonHire").OnClick.Listen(*this, [this, i] { ElementClick(*_offers[std::size_t(i)]); });
        }
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeMainRuby, &DialogBoatRental::Redraw>(this, WhileShown);
        SetText("Hint", [pause = Rental::GetPause(MyFarm()).Duration] {
            return LocalizeManager::Get("window.DialogBoatRental.hint", {{"time", ProjectUtils::ParseTimeGood(pause)}});
        });
        for (DBRElement* offer : _offers) offer->Arm(false);
        Redraw();
    }

 private:
    static constexpr int kOffers = 3;

    // Players with a ticket can use that instead of the shortest hire.
    void Redraw() {
        const bool ticket = ProjectUtils::GetTotalConsumAmount(TicketUtils::TicketBoatRental) > 0;
        for (int i = 0; i < kOffers; ++i) _offers[std::size_t(i)]->Show(i == 0 && ticket ? Rental::kTicketOffer : i + 1);
    }
    void ElementClick(DBRElement& tapped) {
        for (DBRElement* offer : _offers)
            if (offer != &tapped) offer->Arm(false);
        if (!tapped.Armed()) {
            EventSystem::AwaitPause();
            return tapped.Arm(true);
        }
        tapped.Arm(false);
        if (auto* boat = BoatRentalBehaviour::Here()) boat->HireDelivery(tapped.Number());
    }

    std::vector<DBRElement*> _offers;
};

// Asks how much the player buys of the product that the boat has brought.
class DialogBoatRentalGetCount final : public Dialog {
 public:
    void Awake() override {
        for (int choice = 1; choice <= Rental::kChoices; ++choice) {
            Object& card = *Templates::Make("AmountCard", &Need("Choices"));
            card.Name = "Choice" + std::to_string(choice);
            _choices.push_back(&card);
            card.Need<Button>("ButtonBuy").OnClick.Listen(*this, [choice] {
                if (auto* boat = BoatRentalBehaviour::Here()) boat->RewardDelivery(choice);
            });
        }
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeMainCoins, &DialogBoatRentalGetCount::Redraw>(this, WhileShown);
        Redraw();
    }

 private:
    void Redraw() {
        const Farm farm = MyFarm();
        const auto* product = Rental::GetCargo(farm);
        if (!product) return;
        std::int64_t before = 0;  // the amounts rise with the choice; equal ones are shown once
        for (int choice = 1; choice <= Rental::kChoices; ++choice) {
            Object& card = *_choices[std::size_t(choice - 1)];
            const std::int64_t count = Rental::GetCount(farm, choice, *product);
            card.SetActive(count != before);
            before = count;
            card.Need<Image>("Ico").SetSprite(ProjectUtils::GetIcon(*product));
            card.Need<Label>("Count").SetText("x" + std::to_string(count));
            UIUtils::ShowPrice(card.Need("ButtonBuy"), {"coins", count * product->CoinsPrice});
        }
    }
    std::vector<Object*> _choices;
};

template Component& AddNamed<DBRElement>(Object&);
template Component& AddNamed<DialogBoatRental>(Object&);
template Component& AddNamed<DialogBoatRentalBegin>(Object&);
template Component& AddNamed<DialogBoatRentalGetCount>(Object&);
