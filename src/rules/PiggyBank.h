#pragma once

#include <string>

#include "rules/Farm.h"

class Dice;
namespace Net::Static {
struct PiggyBankData;
}

enum class PiggyBankState : int { Start, Active, Cooldown, NeedUpdate, Locked, Disable };

// A pig that swallows rubies while the player works. When there are enough of them he may buy them all, until it trots off; some
// time later the next one comes.
namespace PiggyBankUtils {

const Net::Static::PiggyBankData* DataOf(const Farm& farm);  // of the present one; null when there is none
std::string StoreIdOf(const Net::Static::PiggyBankData& data);
PiggyBankState StateOf(const Farm& farm);
bool IsFull(const Farm& farm);
bool CanBuy(const Farm& farm);
// A task was worked at: whether the pig got something for it.
bool AddCounter(OwnFarm& farm, const Net::Static::TaskData& task);

// At a login: the next pig comes when the last one is gone.
void Welcome(OwnFarm& farm, Dice& dice);

}  // namespace PiggyBankUtils
