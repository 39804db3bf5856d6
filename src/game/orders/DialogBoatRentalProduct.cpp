#include "game/building/StoragePicker.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/TimeTexts.h"
#include "game/orders/BoatRentalBehaviour.h"
#include "game/ui/Dialog.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Deliveries.h"
#include "rules/Timers.h"

namespace Rental = BoatRentalUtils;

// Asks which product the boat should fetch.
class DialogBoatRentalProduct final : public Dialog {
 public:
    void Awake() override {
        Need<StoragePicker>("Picker").OnChoose.Listen(*this, [this] { Redraw(); });
        OnClick("BtnGo", [this] { ClickStartDelivery(); });
    }
    void OnEnable() override {
        const Farm farm = MyFarm();
        _byTicket = Rental::HasTicket(farm);
        _hired = ProjectUtils::IsInProgress(Rental::GetHire(farm), farm.now);
        Need<StoragePicker>("Picker").Offer(StoragePicker::Wish::Get,
                                            [level = farm.player.Level](const Net::Static::ProductData& product) {
                                                return product.Delivery && product.NeedLevel <= level;
                                            });
        Redraw();
    }
    void Update() override {
        const std::int64_t now = GameClock::Now();
        if (IsOpen() && std::exchange(_shownTime, now) != now) Redraw();
    }

 private:
    void Redraw();
    void ClickStartDelivery() {
        const auto* product = Need<StoragePicker>("Picker").Chosen();
        auto* boat = BoatRentalBehaviour::Here();
        if (product && boat) boat->StartDelivery(product->Id);
    }

    bool _byTicket = false, _hired = false;
    std::int64_t _shownTime = 0;
};

void DialogBoatRentalProduct::Redraw() {
    const Farm farm = MyFarm();
    const auto hire = Rental::GetHire(farm), pause = Rental::GetPause(farm);
    const auto endOf = [](const Net::AuthResponse::Timer& timer) { return timer.StartTime + timer.Duration; };
    const bool waits = ProjectUtils::IsInProgress(pause, farm.now);
    const auto* product = Need<StoragePicker>("Picker").Chosen();
    SetActive("Picker", !waits);
    SetActive("NextGo", waits);
    SetActive("Order", !waits);
    SetActive("EmptyContent", !product);
    SetActive("ProductImage", product);
    if (product) SetSprite("ProductImage", ProjectUtils::GetIcon(*product));
    SetActive("Price", product);
    if (product) {
        SetKey("UpTo", "window.DialogBoatRentalProduct.upTo",
               {{"count", std::to_string(Rental::GetCount(farm, Rental::kChoices, *product))}});
        Need("UnitPrice").Need<Label>("Count").SetText(product->CoinsPrice);
    }
    Need("BtnGo").Get<Button>()->Interactable = product;
    Need("BtnGo").Get<UIEffect>()->Factor = product ? 0 : 1;
    if (waits) SetText("NextGoTimer", ProjectUtils::ParseTimeGood(ProjectUtils::GetTimeLeft(pause, farm.now), true));
    SetActive("HireTime", !_byTicket);
    SetActive("StillHired", !_byTicket && endOf(hire) > endOf(pause));  // there is time for another trip
    SetActive("Ticket", _byTicket);
    const std::int64_t left = ProjectUtils::GetTimeLeft(hire, farm.now);
    for (const char* label : {"EndOfRentText", "StillHired"})
        SetKey(label, left > pause.Duration || waits ? "delivery.hired" : "delivery.lastTrip",
               {{"time", ProjectUtils::ParseTimeGood(left, true)}});
    if (!_hired || ProjectUtils::IsInProgress(hire, farm.now)) return;
    Close();  // the hire is over: Activate opens the offers again
    if (auto* boat = BoatRentalBehaviour::Here()) boat->Activate();
}

template Component& AddNamed<DialogBoatRentalProduct>(Object&);
