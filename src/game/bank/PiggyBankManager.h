#pragma once

#include "game/core/Singleton.h"
#include "game/core/TickTimer.h"
#include "rules/PiggyBank.h"

struct E_IAPPurchaseBlock;
struct E_IAPPurchaseFailed;

// Watches the piggy bank (rules/PiggyBank.h): triggers an event when its state changes, locks it during a payment so that it
// doesn't expire, and requests the next one.
class PiggyBankManager final : public Singleton<PiggyBankManager> {
 public:
    void Init();  // whenever the main screen is created

    void Update() override { _timer.Tick(); }

 private:
    void UpdateState();
    void OnPurchaseBlock(const E_IAPPurchaseBlock& event);
    void OnPurchaseFailed(const E_IAPPurchaseFailed& event);
    void SetLock(bool isLocked);  // true when a payment begins; false when it has failed, which also requests the next piggy bank
    void AskForNext();

    PiggyBankState _state = PiggyBankState::Start;
    TickTimer _timer{1000};
    bool _ticks = false;
};
