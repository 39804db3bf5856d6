#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/bank/Bank.h"
#include "game/bank/PiggyBankManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/ui/GetterController.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "platform/AppStoreClient.h"
#include "records/Player.h"
#include "records/Shop.h"

// The piggy bank on the main screen, with its rubies and the time left. New rubies fly to it. Hidden where there is no store.
class PiggyBankGUI final : public Component {
 public:
    void Start() override {
        GetterController::AddDroppedItemGetter("piggybank", &Host().Need("Pig"));
        Host().Need<Button>("Pig").OnClick.Listen(*this, OpenPiggyBank);
        EventManager::AddListener<E_PiggyBankChangeState, &PiggyBankGUI::Redraw>(this);
        EventManager::AddListener<E_PiggyBankUpdate, &PiggyBankGUI::Redraw>(this);
        EventManager::AddListener<E_IAPInitialized, &PiggyBankGUI::Redraw>(this);
        EventManager::AddListener<&PiggyBankGUI::OnChangeMainConsum>(this);
        _timer.Add<&PiggyBankGUI::RedrawTimer>(this);
        _timer.Start();
        PiggyBankManager::Instance()->Init();
        Redraw();
    }
    void Update() override { _timer.Tick(); }

 private:
    void Redraw() {
        const Farm farm = MyFarm();
        const bool shown =
            PiggyBankUtils::StateOf(farm) == PiggyBankState::Active && !Session::OnFriendFarm() && AppStoreClient::IsThere();
        UIUtils::ShowSign(Host(), shown);
        if (!shown) return;
        const bool full = PiggyBankUtils::IsFull(farm);
        Host().Need("Complete").SetActive(full);
        Host().Need("InProgress").SetActive(!full);
        Host().Need<Label>("Count").SetText(farm.player.PiggyBank->Current->Amount);
        RedrawTimer();
    }
    void RedrawTimer() {
        const auto& pig = MyFarm().player.PiggyBank->Current;
        if (!pig || !Host().Need("Pig").Active()) return;
        Host().Need<Image>("Left").Fill.amount = ProjectUtils::ProgressInvert(pig->Expire);
        Host().Need<Label>("Time").SetText(ProjectUtils::ParseTimeGood(ProjectUtils::Remaining(pig->Expire), true));
    }
    void OnChangeMainConsum(const E_ChangeMainConsum& change) {
        if (change.Consum.Type != "piggybank") return;
        Redraw();
        Object& icon = Host().Need("Icon");
        Tweens::Kill(icon);
        ScaleTo(icon, 1.2f, 0.1f).From(Vec2{1, 1}).SetLoops(2, LoopType::Yoyo);
    }

    TickTimer _timer{1000};
};

template Component& AddNamed<PiggyBankGUI>(Object&);
