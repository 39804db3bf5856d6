#include "game/bank/LuckyCoin.h"

#include "base/EnumerableEx.h"
#include "base/MathUtils.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/bank/Bank.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/GameUI.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/GetterController.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "platform/AppStoreClient.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/static/Shop.h"
#include "rules/LuckyCoin.h"

using namespace LuckyCoinUtils;

namespace {
bool blocked = false;
}

void LuckyCoinUtils::SetBlock(bool block) { blocked = block; }
std::string LuckyCoinUtils::GetCoinBonusWithRule(double value) {
    return "x" + LocalizeManager::Number(MathUtils::TrueMathRound(value, 1), 1);
}

// The lucky coin on the main screen while it is active, with the time left and its bonus. Also decides when a coin that hasn't
// been found yet drops.
class LuckyCoinGUI final : public Component {
 public:
    void Start() override {
        ExpectCoin();
        FlyingGoods::LuckyCoinFalls = [coin = Ref(this)] { return coin && coin->CanDropLuckyCoin(); };
        if (GameUI* screen = GameUI::Here())
            GetterController::AddDroppedItemGetter("luckyCoin", &screen->Host().Need("LuckyCoinPlace"));
        Host().Need<Button>("Coin").OnClick.Listen(*this, OpenLuckyCoin);
        EventManager::AddListener<&LuckyCoinGUI::OnChangeState>(this);
        EventManager::AddListener<E_ChangeLevel, &LuckyCoinGUI::Redraw>(this);  // a coin works only in its range of levels
        EventManager::AddListener<&LuckyCoinGUI::OnChangeMainConsum>(this);
        _timer.Add<&LuckyCoinGUI::OneSecondUpdate>(this);
        _timer.Start();
        Redraw();
    }
    void Update() override { _timer.Tick(); }

 private:
    void ExpectCoin() {
        const Farm farm = MyFarm();
        _hasDropped = false;
        if (const auto* data = DataOf(farm))
            _dropsFrom = farm.now + EnumerableEx::SharedDice().Between(data->MinSessionStartTimer, data->MaxSessionStartTimer);
    }
    void OnChangeState(const E_LuckyCoinChangeState& event) {
        if (event.NewState == LuckyCoinState::Enable) ExpectCoin();  // a new one has come while the farm is open
        Redraw();
    }
    // Whether the coin drops now: each coin at most once after a start of the farm, and only where there is a store.
    bool CanDropLuckyCoin() {
        const Farm farm = MyFarm();
        if (!AppStoreClient::IsThere() || _hasDropped || _dropsFrom == 0 || farm.now <= _dropsFrom ||
            StateOf(farm) != LuckyCoinState::Enable)
            return false;
        return _hasDropped = true;
    }
    // The dropped coin has arrived among the goods. It is removed there, as only the coin's own record counts, and the window
    // to spin it opens.
    void OnChangeMainConsum(const E_ChangeMainConsum& change) {
        if (change.Consum.Type != "lucky_coin" || change.DeltaAmount <= 0) return;
        ProjectUtils::RemoveConsum("lucky_coin", change.DeltaAmount);
        MyFarm().player.Consums.erase("lucky_coin");
        if (Session::OnFriendFarm()) return;  // it can't be spun there; it drops again at home
        DialogSystem::ToQueue("DialogLuckyCoin", [](Dialog&) { OpenLuckyCoin(); });
    }

    void Redraw() {
        const Farm farm = MyFarm();
        const bool works = IsActivated(farm) && !Session::OnFriendFarm();
        UIUtils::ShowSign(Host(), works);
        for (const char* counter : {"CoinsCounter", "RubyCounter"}) {
            Object& bonus = GameUI::Here()->Host().Need(counter).Need("Bonus");
            bonus.SetActive(works);
            bonus.Need<Label>("BonusText").SetText(GetCoinBonusWithRule(CoinOf(farm).Value));
        }
        OneSecondUpdate();
    }
    void OneSecondUpdate() {
        OwnFarm farm = MyFarm();
        if (!IsActivated(farm)) return;
        if (End(farm, blocked))
            return EventManager::TriggerEvent(E_LuckyCoinChangeState{LuckyCoinState::Disable, LuckyCoinState::Activated});
        const auto& timer = CoinOf(farm).ExpirationTimer;
        Host().Need<Image>("Left").Fill.amount = ProjectUtils::ProgressInvert(timer);
        Host().Need<Label>("Time").SetText(ProjectUtils::ParseTimeGood(ProjectUtils::GetTimeLeft(timer), true));
    }

    std::int64_t _dropsFrom = 0;  // the time from which the coin can drop; 0: there is none
    bool _hasDropped = false;
    TickTimer _timer{1000};
};

template Component& AddNamed<LuckyCoinGUI>(Object&);
