#pragma once

#include <string>
#include <string_view>

#include "game/core/Purse.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIUtils.h"
#include "records/Consum.h"

// Offers the player what they lack for an action. `result` is called exactly once, whatever happens. After `OK` the player owns
// the goods, and the caller repeats the action:
//
//     const auto answered = [this](DialogBuyItem::ConfirmResult result, std::int64_t rubies) {
//         if (result == DialogBuyItem::ConfirmResult::OK) Build();
//     };
//     DialogBuyItem::Ask(ProjectUtils::NeededConsumsArray(price), Alive(this, answered));
//
// Where only "bought or not" matters, UIUtils::UseDialogBuyItem is shorter.
class DialogBuyItem final : public Dialog {
 public:
    enum class ConfirmResult : int { OK = 0, CANCEL, CANCEL_WITH_CLOSE };
    using Result = Callback<ConfirmResult, std::int64_t>;  // with the price in rubies

    // `needed`: missing amounts by type. `useful` is checked every second, and the window closes when it returns false. If the
    // game has no such window, the result is CANCEL at once.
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
    bool IsBuying() const { return _purchase != nullptr; }

    Consums _needed;
    Result _dialogResult;  // empty once it has been called, or while _purchase holds it
    Callback<> _resultTiket;
    Ref<Dialog> _dialogOwner;
    std::function<bool()> _useful;
    std::int64_t _checkedTime = 0;
    std::int64_t _price = 0;  // in rubies
    double _sellsFrom = 0;    // time from which BtnRuby buys: the player may still be tapping on the map when the window opens
    bool _openHard = false;   // rubies are among the missing goods
    std::shared_ptr<Purchase> _purchase;  // set while the server is asked and the window is still open for it
};
