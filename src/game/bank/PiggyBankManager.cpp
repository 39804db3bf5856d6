#include "game/bank/PiggyBankManager.h"

#include "base/EnumName.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/ShopEvents.h"
#include "game/map/Act.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"

using Requests::PiggyBankSetLock;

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
    _state = PiggyBankState::Start;  // during a visit nobody could ask for the next pig
    UpdateState();
}

void PiggyBankManager::UpdateState() {
    const Farm farm = MyFarm();
    const PiggyBankState state = PiggyBankUtils::StateOf(farm), before = std::exchange(_state, state);
    if (state == before) return;
    DebugX::Log("PiggyBank ChangeState " + std::string(EnumName(state)));
    EventManager::TriggerEvent(E_PiggyBankChangeState{state, before});
    if (state != PiggyBankState::NeedUpdate) return;
    if (farm.player.PiggyBank->Current->LockedTo > 0)
        Act(PiggyBankSetLock{false}, {}, Alive(this, [this](const Outcome* done) {
                if (done) AskForNext();
            }));
    else
        AskForNext();
}

void PiggyBankManager::AskForNext() {
    const auto ended = Alive(this, [this](const Outcome* done) {
        UpdateState();
        if (done) EventManager::TriggerEvent(E_PiggyBankUpdate{});
    });
    Act(Requests::PiggyBankUpdate{}, {}, ended);
}

void PiggyBankManager::OnPurchaseBlock(const E_IAPPurchaseBlock& event) {
    if (IsMine(event.PurchaseID)) Act(PiggyBankSetLock{true}, {}, Alive(this, [this] { UpdateState(); }));
}
void PiggyBankManager::OnPurchaseFailed(const E_IAPPurchaseFailed& event) {
    if (IsMine(event.PurchaseID)) Act(PiggyBankSetLock{false}, {}, Alive(this, [this] { UpdateState(); }));
}
