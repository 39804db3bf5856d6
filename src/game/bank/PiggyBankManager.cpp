#include "game/bank/PiggyBankManager.h"

#include <algorithm>

#include "base/EnumName.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/Act.h"
#include "game/shop/MultiStoreManager.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"

namespace {

bool IsMine(const std::string& storeId) {
    const auto* data = PiggyBankUtils::DataOf(MyFarm());
    return data && storeId == PiggyBankUtils::StoreIdOf(*data);
}

}  // namespace

void PiggyBankManager::Init() {
    EventManager::AddListener<E_ChangeLevel, &PiggyBankManager::AskForNext>(this);
    EventManager::AddListener<E_IAPPurchaseComplete, &PiggyBankManager::AskForNext>(this);
    EventManager::AddListener<&PiggyBankManager::OnPurchaseBlock>(this);
    EventManager::AddListener<&PiggyBankManager::OnPurchaseFailed>(this);
    if (!std::exchange(_ticks, true)) _timer.Add<&PiggyBankManager::UpdateState>(this);
    _timer.Start();
    _state = PiggyBankState::Start;  // handle the state anew: on a friend's farm the next piggy bank couldn't be requested
    UpdateState();
    // If the game was closed during a payment, the piggy bank is still locked: unlock it. If that payment arrives later after
    // all, the player gets the rubies that are in the piggy bank by then.
    const auto& paying = MultiStoreManager::Instance()->BlockedContent;
    if (_state == PiggyBankState::Locked && std::ranges::none_of(paying, IsMine)) SetLock(false);
}

void PiggyBankManager::SetLock(bool isLocked) {
    Act(Requests::PiggyBankSetLock{isLocked}, {}, Alive(this, [this, isLocked] { isLocked ? UpdateState() : AskForNext(); }));
}

void PiggyBankManager::UpdateState() {
    const Farm farm = MyFarm();
    const PiggyBankState state = PiggyBankUtils::StateOf(farm), before = std::exchange(_state, state);
    if (state == before) return;
    DebugX::Log("PiggyBank ChangeState " + std::string(EnumName(state)));
    EventManager::TriggerEvent(E_PiggyBankChangeState{state, before});
    if (state == PiggyBankState::NeedUpdate) AskForNext();  // only the server knows whether it has been paid for
}

void PiggyBankManager::AskForNext() {
    const auto ended = Alive(this, [this](const Outcome* done) {
        UpdateState();
        if (done) EventManager::TriggerEvent(E_PiggyBankUpdate{});
    });
    Act(Requests::PiggyBankUpdate{}, {}, ended);
}

void PiggyBankManager::OnPurchaseBlock(const E_IAPPurchaseBlock& event) {
    if (IsMine(event.PurchaseID)) SetLock(true);
}
void PiggyBankManager::OnPurchaseFailed(const E_IAPPurchaseFailed& event) {
    if (IsMine(event.PurchaseID)) SetLock(false);
}
