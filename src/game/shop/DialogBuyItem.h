#pragma once

#include <string>
#include <string_view>

#include "game/core/Purse.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIUtils.h"
#include "records/Consum.h"

// Sells what the player lacks for something he wants to do. Whoever opens it is told exactly once how it ended, whatever
// happened; after `OK` the goods are owned, and he does again what was short:
//
//     DialogBuyItem::Ask(ProjectUtils::NeededConsumsArray(price), Alive(this, [this](DialogBuyItem::ConfirmResult result,
//     std::int64_t rubies) {
//         if (result == DialogBuyItem::ConfirmResult::OK) Build();
//     }));
//
// Where only "bought or not" matters, UIUtils::UseDialogBuyItem is shorter.
class DialogBuyItem final : public Dialog {
 public:
    enum class ConfirmResult : int { OK = 0, CANCEL, CANCEL_WITH_CLOSE };
    using Result = Callback<ConfirmResult, std::int64_t>;  // with the rubies that it cost

    // `needed` is what is missing, by type. Also answers where there are no windows. Closes when the goods are no longer
    // `useful`.
    static void Ask(Purse::Amounts needed, Result result, UIUtils::Ticket ticket = {}, Dialog* owner = nullptr,
                    std::function<bool()> useful = {});
    void Activate(const Purse::Amounts& neededConsums, Result result, Callback<> resultTiket = {}, std::string_view ticketId = {},
                  Dialog* dialogOwner = nullptr, std::function<bool()> useful = {});

    void Awake() override;
    void Update() override;
    void Hide(Callback<> hidden) override;

 private:
    struct Purchase;

    void ButtonBuy_Click();
    void BtnGotoShop_Click();
    void ButtonTicket_Click();
    void BtnGoToMyMarket();
    void SilentlyHidden() override;
    void Report(ConfirmResult result);
    bool Waits() const { return _purchase != nullptr; }

    Consums _needed;
    Result _dialogResult;  // empty once its answer is given, or a purchase has taken it along
    Callback<> _resultTiket;
    Ref<Dialog> _dialogOwner;
    std::function<bool()> _useful;
    std::int64_t _checkedTime = 0;
    std::int64_t _price = 0;              // in rubies
    double _sellsFrom = 0;                // whoever was still at work sees the price first
    bool _openHard = false;               // rubies are missing themselves
    std::shared_ptr<Purchase> _purchase;  // waits for the server behind this very window
};
