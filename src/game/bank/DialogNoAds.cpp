#include "game/bank/Bank.h"
#include "game/bank/LuckyCoin.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/GoTo.h"
#include "game/core/events/ShopEvents.h"
#include "game/shop/MultiStoreManager.h"
#include "game/shop/StoreButton.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Purchases.h"

// Sells a month without adverts, in which the player gets their rewards at once. `answer` is called once, with whether the
// player has bought it; but not when the game restarts, as an advert would begin on the loading screen then.
class DialogNoAds final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonNo", [this] { Close(); });
    }
    void Activate(std::function<void(bool)> answer) {
        Answer(false);
        _answer = std::move(answer);
        SetKey("Hint", _answer ? "window.DialogNoAds.before" : "window.DialogNoAds.hint");
        SetKey("ButtonNo", _answer ? "window.DialogNoAds.advert" : "ui.later");
        for (const char* offer : {"Offer1", "Offer2"}) SetActive(offer, false);
        bool sells = false;
        for (const auto& pack : MyFarm().config.BankDatas) {
            const std::string number = std::to_string(pack.Order), id = SaleUtils::GetStoreId(pack);
            if (pack.Type != "noads" || id.empty() || !Purchases::ProductOf(pack) || !Host().Find("Offer" + number)) continue;
            sells = true;
            SetActive("Offer" + number, true);
            SetSprite("Banner" + number, Objects::Factory::Instance().GetCustomSprite(pack.BannerId).Id());
            SetKey("Caption" + number, pack.Id + ".caption");
            Need<StoreButton>("ButtonBuy" + number).Sell(id);
        }
        sells ? Open() : Answer(false);
    }
    void OnEnable() override {
        EventManager::AddListener<&DialogNoAds::OnComplete>(this, WhileShown);
        EventManager::AddListener<&DialogNoAds::OnFailed>(this, WhileShown);
        LuckyCoinUtils::SetBlock(true);
    }
    void OnDisable() override { LuckyCoinUtils::SetBlock(false); }
    bool CanBackClose() override { return false; }
    void Close() override {
        if (MayClose()) End(false);
    }
    bool MayClose() const override { return MultiStoreManager::Instance()->BlockedContent.empty(); }

 private:
    void OnComplete(const E_IAPPurchaseComplete& event) {
        if (event.PurchaseID.starts_with("noads")) End(true);
    }
    void OnFailed(const E_IAPPurchaseFailed& event) {
        if (event.PurchaseID.starts_with("noads")) End(false);
    }
    void End(bool bought) {
        Answer(bought);
        Dialog::Close();
    }
    void Answer(bool bought) {
        if (const auto answer = std::exchange(_answer, nullptr)) answer(bought);
    }

    std::function<void(bool)> _answer;
};

void OpenNoAdverts(std::function<void(bool bought)> answer) {
    auto* dialog = MultiStoreManager::Instance()->IsInited() ? DialogSystem::Get<DialogNoAds>() : nullptr;
    if (dialog)
        dialog->Activate(std::move(answer));
    else if (answer)
        answer(false);
}

template Component& AddNamed<DialogNoAds>(Object&);
