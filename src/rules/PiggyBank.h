#pragma once

#include <string>

#include "rules/Farm.h"

class Dice;
namespace Net::Static {
struct PiggyBankData;
}

enum class PiggyBankState : int { Start, Active, Cooldown, NeedUpdate, Locked, Disable };

// The piggy bank. It fills with rubies while the player works. Once it has enough of them, the player can buy them all. It
// leaves after some time, and after a pause the next one comes.
namespace PiggyBankUtils {

const Net::Static::PiggyBankData* DataOf(const Farm& farm);  // the configuration of the current one; null when there is none
std::string StoreIdOf(const Net::Static::PiggyBankData& data);
PiggyBankState StateOf(const Farm& farm);
bool IsFull(const Farm& farm);
bool CanBuy(const Farm& farm);
// Adds rubies for progress of the task. Returns false when the task earns none or the piggy bank is full or inactive.
bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task);

// At a login: creates the next piggy bank if the last one is gone.
void UpdateAtLogin(OwnFarm& farm, Dice& dice);

}  // namespace PiggyBankUtils
