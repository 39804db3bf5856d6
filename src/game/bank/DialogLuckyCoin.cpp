#include "engine/Routine.h"
#include "engine/Tween.h"
#include "game/bank/Bank.h"
#include "game/bank/LuckyCoin.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/Act.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/PanelSystem.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "rules/LuckyCoin.h"

using namespace LuckyCoinUtils;

// The window where the player spins the lucky coin and sees how much more the next pack from the bank will contain.
class DialogLuckyCoin final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonSpin", [this] { StartRoutine(*this, Spin()); });
        for (const char* type : {"coins", "ruby"})
            OnClick("Button_" + std::string(type), [this, type] {
                Dialog::Close();
                OpenBank(type, true);
            });
    }
    void Activate() {
        const Farm farm = MyFarm();
        const auto& coin = CoinOf(farm);
        if (!IsAvaliable(farm) || coin.Slots.empty()) return;
        PanelSystem::CloseAll(true);
        DialogSystem::CloseAll(true);
        for (std::size_t i = 0; i < kFields && i < coin.Slots.size(); ++i)
            SetText("Field" + std::to_string(i), GetCoinBonusWithRule(coin.Slots[i]));
        Need("Wheel").SetTurn(0);
        SetActive("Win", false);
        ShowView(coin.IsActivated ? View::Bonus : View::Roulette);
        Open();
    }
    void OnEnable() override { EventManager::AddListener<&DialogLuckyCoin::OnChangeState>(this, WhileShown); }
    bool CanBackClose() override { return false; }
    void Close() override {
        if (_view == View::Bonus) Dialog::Close();
    }

 private:
    static constexpr std::size_t kFields = 6;
    static constexpr float kSpins = 5;
    enum class View { Roulette, RouletteRoll, Bonus };

    void OnChangeState(const E_LuckyCoinChangeState& event) {
        if (event.NewState == LuckyCoinState::Disable) Close();  // its time is up
    }

    void ShowView(View view) {
        _view = view;
        const Farm farm = MyFarm();
        SetActive("Roulette", view != View::Bonus);
        SetActive("Bonus", view == View::Bonus);
        SetActive("ButtonClose", view == View::Bonus);
        SetActive("ButtonSpin", view == View::Roulette);
        const bool won = IsActivated(farm);
        SetText("Value", won ? GetCoinBonusWithRule(CoinOf(farm).Value) : "");
        SetActive("Banks", won);
        SetKey("BonusText", won ? "window.DialogLuckyCoin.won" : "errors.600");
    }

    // The wheel stops at the value that the server has drawn. The bonus is shown once the server has confirmed the spin.
    Routine Spin() {
        if (_view != View::Roulette) co_return;
        ShowView(View::RouletteRoll);
        const auto& coin = CoinOf(MyFarm());
        const auto field = std::size_t(std::ranges::find(coin.Slots, coin.Value) - coin.Slots.begin());
        const float turns = 5 + 1 - float(field < coin.Slots.size() ? std::min(field, kFields - 1) : 0) / float(kFields);
        const auto activated = Act(Requests::LuckyCoinActivate{});
        UIUtils::PlayOneShot("whoosh");
        TurnTo(Need("Wheel"), -360 * turns, kSpins).SetEase(Ease::OutCubic);
        co_await Seconds(kSpins + 0.2f);
        SetActive("Win", true);
        UIUtils::PlayOneShot("reward");
        co_await Answered(activated);
        co_await Seconds(1.2f);
        if (activated && activated->Ok)
            EventManager::TriggerEvent(E_LuckyCoinChangeState{LuckyCoinState::Activated, LuckyCoinState::Enable});
        ShowView(View::Bonus);
    }

    View _view = View::Roulette;
};

void OpenLuckyCoin() {
    if (auto* dialog = DialogSystem::Get<DialogLuckyCoin>()) dialog->Activate();
}

template Component& AddNamed<DialogLuckyCoin>(Object&);
