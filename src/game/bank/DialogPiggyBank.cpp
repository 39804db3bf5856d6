#include "base/StringUtils.h"
#include "game/bank/Bank.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/shop/MultiStoreManager.h"
#include "game/shop/StoreButton.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/PiggyBank.h"
#include "rules/Purchases.h"

// The window of the piggy bank: how many rubies are in it, how many it needs before it can be bought, and its price.
class DialogPiggyBank final : public Dialog {
 public:
    void Activate() {
        const Farm farm = MyFarm();
        if (PiggyBankUtils::StateOf(farm) != PiggyBankState::Active) return;
        const auto* pack = farm.config.FindBank(PiggyBankUtils::DataOf(farm)->BankId);
        if (!pack || !Purchases::PriceOf(*pack)) return;
        Redraw();
        Open();
    }
    void OnEnable() override {
        EventManager::AddListener<&DialogPiggyBank::OnChangeMainConsum>(this, WhileShown);
        EventManager::AddListener<&DialogPiggyBank::OnUnblock>(this, WhileShown);
        EventManager::AddListener<E_PiggyBankUpdate, &DialogPiggyBank::Redraw>(this, WhileShown);  // there is a new piggy bank
    }
    void Update() override {
        if (GameClock::Now() != _second) RedrawTimer();
    }
    void Close() override {
        if (MayClose()) Dialog::Close();
    }
    bool CanBackClose() override { return MayClose(); }
    bool MayClose() const override { return MultiStoreManager::Instance()->BlockedContent.empty(); }

 private:
    void Redraw() {
        const Farm farm = MyFarm();
        const auto* data = PiggyBankUtils::DataOf(farm);
        if (!data) return;
        const std::int64_t amount = farm.player.PiggyBank->Current->Amount;
        const auto share = [&](std::int64_t part) {
            return std::clamp(float(part) / float(std::max<std::int64_t>(data->CapacityMax, 1)), 0.f, 1.f);
        };
        const bool ready = PiggyBankUtils::CanBuy(farm);
        // In the key, the "c" of "canBuy" is a Cyrillic letter.
        SetKey("Description", ready ? "piggybank.\u0441anBuy" : "piggybank.notEnought");
        SetKey("Hint", ready ? "piggybank.hint.full" : "piggybank.hint.enough",
               {{"amount", StringUtils::PrettyBigNumber(ready ? data->CapacityMax : data->CapacityMin)}});
        SetActive("Hint", amount < data->CapacityMax);
        SetText("Amount", StringUtils::PrettyBigNumber(amount));
        SetText("Enough", StringUtils::PrettyBigNumber(data->CapacityMin));
        SetText("Full", StringUtils::PrettyBigNumber(data->CapacityMax));
        Need<Image>("Fill").Fill.amount = share(amount);
        const Vec2 enough{share(data->CapacityMin), 0.5f};
        Need<RectTransform>("EnoughMark").SetAnchors(enough, enough);
        if (const auto* pack = farm.config.FindBank(data->BankId))
            Need<StoreButton>("ButtonBuy").Sell(SaleUtils::GetStoreId(*pack), "piggybank.price");
        Need<StoreButton>("ButtonBuy").SetAvailable(ready);
        RedrawTimer();
    }
    void RedrawTimer() {
        _second = GameClock::Now();
        const Farm farm = MyFarm();
        if (PiggyBankUtils::StateOf(farm) == PiggyBankState::Disable) return Close();
        const auto& lives = farm.player.PiggyBank->Current->Expire;
        if (!ProjectUtils::IsExpired(lives))
            return SetText("Time", ProjectUtils::ParseTimeGood(ProjectUtils::Remaining(lives), true));
        SetKey("Time", "piggybank.expire");
        SetActive("Hint", false);  // it no longer fills
    }
    void OnChangeMainConsum(const E_ChangeMainConsum& change) {
        if (change.Consum.Type == "piggybank") Redraw();
    }
    void OnUnblock(const E_IAPPurchaseUnblock& event) {
        if (event.PurchaseID.starts_with("piggybank")) Dialog::Close();
    }

    std::int64_t _second = 0;
};

void OpenPiggyBank() {
    if (auto* dialog = DialogSystem::Get<DialogPiggyBank>()) dialog->Activate();
}

template Component& AddNamed<DialogPiggyBank>(Object&);
