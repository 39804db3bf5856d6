#include "rules/PiggyBank.h"

#include <algorithm>

#include "records/Player.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "records/static/Progress.h"
#include "records/static/Shop.h"
#include "records/static/Static.h"
#include "rules/Action.h"
#include "rules/Constants.h"
#include "rules/Timers.h"

using ProjectUtils::GetConstLong;
using ProjectUtils::IsExpired;
using ProjectUtils::IsInProgress;

namespace PiggyBankUtils {

const Net::Static::PiggyBankData* DataOf(const Farm& farm) {
    const auto& current = farm.player.PiggyBank->Current;
    const auto& all = farm.config.PiggyBankDatas;
    const auto found =
        std::ranges::find_if(all, [&](const auto& data) { return current && data.IsEnabled && data.Id == current->PiggyDataId; });
    return found == all.end() ? nullptr : &*found;
}

std::string StoreIdOf(const Net::Static::PiggyBankData& data) { return "piggybank_" + data.BankId; }

PiggyBankState StateOf(const Farm& farm) {
    using enum PiggyBankState;
    if (!DataOf(farm)) return Disable;
    const auto& pig = *farm.player.PiggyBank->Current;
    if (IsExpired(pig.Expire, farm.now) && IsExpired(pig.Cooldown, farm.now)) return NeedUpdate;
    if (pig.LockedTo > 0) return farm.now > pig.LockedTo ? NeedUpdate : Locked;
    if (IsInProgress(pig.Expire, farm.now)) return Active;
    return IsExpired(pig.Expire, farm.now) && IsInProgress(pig.Cooldown, farm.now) ? Cooldown : Disable;
}

bool IsFull(const Farm& farm) {
    return StateOf(farm) == PiggyBankState::Active && farm.player.PiggyBank->Current->Amount >= DataOf(farm)->CapacityMax;
}

bool CanBuy(const Farm& farm) {
    const PiggyBankState state = StateOf(farm);
    return state != PiggyBankState::Disable && state != PiggyBankState::Locked &&
           farm.player.PiggyBank->Current->Amount >= DataOf(farm)->CapacityMin;
}

bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task) {
    if (StateOf(farm) != PiggyBankState::Active || IsFull(farm)) return false;
    const auto& data = *DataOf(farm);
    const auto reward = data.RewardsByTaskType.find(task.Id);
    if (reward == data.RewardsByTaskType.end()) return false;
    auto& amount = farm.player.PiggyBank->Current->Amount;
    amount = std::min(amount + reward->second, data.CapacityMax);
    farm.effects.Change(farm, "piggybank", 1);  // the game animates a sign for it
    return true;
}

void UpdateAtLogin(OwnFarm& farm, Dice& dice) {
    const Requests::PiggyBankUpdate update;
    update.Do(farm, update.Draw(farm, dice));
}

}  // namespace PiggyBankUtils

namespace Requests {

// Keeps the current piggy bank until its time and the pause after it are over, and as long as a payment for it is pending. If
// the result of a payment is unknown, the next one starts with the same rubies, because the payment may still arrive.
PiggyBankUpdate::Reply PiggyBankUpdate::Draw(const Farm& farm, Dice&) const {
    Reply bank = *farm.player.PiggyBank;
    std::int64_t perhapsPaid = 0;
    if (PiggyBankUtils::DataOf(farm)) {
        auto& pig = *bank.Current;
        if (pig.LockedTo >= farm.now) return bank;
        if (pig.LockedTo > 0) perhapsPaid = pig.Amount;
        pig.LockedTo = 0;
        if (!IsExpired(pig.Expire, farm.now) || !IsExpired(pig.Cooldown, farm.now)) return bank;
    }
    bank.Current.reset();
    for (const auto& data : farm.config.PiggyBankDatas) {
        if (!data.IsEnabled || farm.player.Level < data.FromLevel || farm.player.Level >= data.ToLevel) continue;
        const std::int64_t lives = GetConstLong(farm, "piggyBankDuration");
        bank.Current = {.PiggyDataId = data.Id,
                        .Expire = {farm.now, lives},
                        .Cooldown = {farm.now + lives, GetConstLong(farm, "piggyBankPause")},
                        .Amount = std::min(perhapsPaid, data.CapacityMax),
                        .IsNew = true};
        break;
    }
    return bank;
}
Outcome PiggyBankUpdate::Do(OwnFarm& farm, const Reply& reply) const {
    farm.player.PiggyBank = reply;
    if (auto& pig = farm.player.PiggyBank->Current) pig->IsNew = false;  // only the reply itself contains IsNew
    return {};
}

Outcome PiggyBankSetLock::Do(OwnFarm& farm) const {
    if (auto& pig = farm.player.PiggyBank->Current)
        pig->LockedTo = IsLocked ? farm.now + GetConstLong(farm, "piggyBankLockDelay") : 0;
    return {};
}

}  // namespace Requests
