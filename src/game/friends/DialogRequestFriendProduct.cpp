#include "game/building/StoragePicker.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/MessageUtils.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "rules/Tickets.h"

// Asks all friends for one product. Each request begins a pause, and another one during the pause costs a ticket or some rubies,
// and takes a second tap.
class DialogRequestFriendProduct final : public Dialog {
 public:
    void Awake() override {
        Need<StoragePicker>("Picker").OnChoose.Listen(*this, [this] { ShowChosen(); });
        OnClick("ButtonRequest", [this] { ButtonRequestProduct_Click(); });
        OnClick("ButtonConfirm", [this] { ButtonConfirmProduct_Click(); });
        _timer.Add<&DialogRequestFriendProduct::ShowPrice>(this);
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeTotalConsum, &DialogRequestFriendProduct::ShowPrice>(this, WhileShown);
        EventManager::AddListener<E_FriendsUpdate, &DialogRequestFriendProduct::CloseWithoutFriends>(this, WhileShown);
        _timer.Start();
        Need<StoragePicker>("Picker").Offer(StoragePicker::Wish::Get, [](const Net::Static::ProductData& product) {
            return MessageUtils::MayBeRequested(MyFarm(), product);
        });
        ShowChosen();
        ShowPrice();
    }
    void OnDisable() override { _timer.Stop(); }
    void Update() override { _timer.Tick(); }

 private:
    const Net::Static::ProductData* Chosen() const { return Need<StoragePicker>("Picker").Chosen(); }
    static bool HasTicket() { return ProjectUtils::IsEnough(TicketUtils::TicketChat, 1); }

    void CloseWithoutFriends() {
        if (!MessageUtils::IsChatAvailable()) Close();
    }
    void ShowChosen() {
        const auto* product = Chosen();
        SetActive("Product", product);
        SetActive("Hint", !product);
        SetActive("ButtonRequest", product);
        SetActive("ButtonConfirm", false);
        if (product) UIUtils::ShowConsum(Need("Product"), {product->Id, MessageUtils::GetRequestAmount(MyFarm(), *product)});
    }
    void ShowPrice() {
        SetActive("Price", !MessageUtils::IsRequestFree(MyFarm()));
        UIUtils::ShowPrice(Need("Price"), MessageUtils::GetRequestPrice(MyFarm(), HasTicket()));
    }

    void ButtonRequestProduct_Click() {
        if (_waitResponse || !Chosen()) return;
        if (MessageUtils::IsRequestFree(MyFarm())) return ButtonConfirmProduct_Click();
        SetActive("ButtonRequest", false);
        SetActive("ButtonConfirm", true);
    }

    void ButtonConfirmProduct_Click() {
        const auto* product = Chosen();
        if (_waitResponse || !product) return;
        _waitResponse = true;
        const Vec3 place{Need("Buttons").Rect->OnScreen().Center(), 0};
        for (const char* button : {"ButtonRequest", "ButtonConfirm"}) SetActive(button, false);
        const Callback<> close = StillOpen(this, [this] { Close(); });
        const auto sent = [this, close] {
            _waitResponse = false;
            close();
        };
        const auto notSent = [this] {
            _waitResponse = false;
            ShowChosen();
        };
        MessageUtils::SendMessage(Consum{product->Id, MessageUtils::GetRequestAmount(MyFarm(), *product)}, HasTicket(), {}, place,
                                  Alive(this, sent), Alive(this, notSent));
    }

    TickTimer _timer{1000};
    bool _waitResponse = false;
};

template Component& AddNamed<DialogRequestFriendProduct>(Object&);
