#pragma once

#include "game/core/Singleton.h"
#include "game/core/TickTimer.h"
#include "rules/PiggyBank.h"

struct E_IAPPurchaseBlock;
struct E_IAPPurchaseFailed;

// Follows the piggy bank (rules/PiggyBank.h): tells the game when its state changes, keeps it from running away while it is being
// paid for, and asks for the next one.
class PiggyBankManager final : public Singleton<PiggyBankManager> {
 public:
    void Init();  // on every start of the farm

    void Update() override { _timer.Tick(); }

 private:
    void UpdateState();
    void OnPurchaseBlock(const E_IAPPurchaseBlock& event);
    void OnPurchaseFailed(const E_IAPPurchaseFailed& event);
    void Lock(bool isLocked);  // while it is being paid for; then it may be time for the next one
    void AskForNext();

    PiggyBankState _state = PiggyBankState::Start;
    TickTimer _timer{1000};
    bool _ticks = false;
};
