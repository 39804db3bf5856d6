#include "rules/Mine.h"

#include "base/Lookup.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/requests/Sea.h"
#include "rules/Action.h"
#include "rules/AdvertLimits.h"
#include "rules/Constants.h"

// The actions of a dig in the mine.
namespace Requests {

using namespace MineUtils;
using namespace ProjectUtils;

namespace {

template <class MineRecord>
auto FindCell(MineRecord& mine, std::int64_t id) {
    return FindBy(mine.Slots, &Net::AuthResponse::MineSlot::Id, id);
}

// An advert gives more strikes when all have been used, but not when most of the field is already open.
Refusal MayAddForAdvert(const Farm& farm) {
    const Mine& mine = *farm.player.Mine;
    const bool little = double(mine.SlotCollected) < GetConstDouble(farm, "advMineFactor") * double(mine.Slots.size());
    if (!mine.Started || mine.Attempts > 0 || HaveOpenedBomb(mine) || !little) return ErrorConsts::REFUSED;
    return AdvertLimits::MayWatch(farm, Advert::Mine);
}

}  // namespace

// ---- more strikes, for a tool or an advert

Refusal MineAdd::May(const Farm& farm) const {
    if (Adv) return MayAddForAdvert(farm);
    const Mine& mine = *farm.player.Mine;
    return FindTool(Type) && !mine.Started && !mine.Slots.empty() ? Refusal() : ErrorConsts::REFUSED;
}

Consums MineAdd::Price(const Farm&) const { return Adv ? Consums{} : Consums{{Type, 1}}; }

Outcome MineAdd::Do(OwnFarm& farm) const {
    Mine& mine = *farm.player.Mine;
    mine.Completed = false;
    if (Adv) {
        mine.Attempts += GetConstLong(farm, "advMineAttemptsInc");
        AdvertLimits::CountWatched(farm, Advert::Mine);
        return {};
    }
    mine.Attempts += GetConstLong(farm, FindTool(Type)->attempts);
    mine.Started = mine.FirstTry = true;
    mine.SlotCollected = 0;
    return {};
}

// ---- a strike

Refusal MineOpen::May(const Farm& farm) const {
    const Mine& mine = *farm.player.Mine;
    const auto* cell = FindCell(mine, Sid);
    return mine.Started && !IsOver(mine) && cell && !cell->IsOpen ? Refusal() : ErrorConsts::REFUSED;
}

Outcome MineOpen::Do(OwnFarm& farm) const {
    Mine& mine = *farm.player.Mine;
    auto& cell = *FindCell(mine, Sid);
    cell.IsOpen = true;
    const bool first = std::exchange(mine.FirstTry, false);
    if (first && cell.Type == kBomb) cell.Type = kEmpty;
    const bool bombed = cell.Type == kBomb;
    mine.Completed = --mine.Attempts <= 0 || bombed;
    if (bombed) return {};
    ++mine.SlotCollected;
    return {.Steps = {{TaskType::MINE_OPEN_CELLS_TOTAL}}};
}

// ---- the end of a dig

Refusal MineComplete::May(const Farm& farm) const { return IsOver(*farm.player.Mine) ? Refusal() : ErrorConsts::REFUSED; }

Mine MineComplete::Draw(const Farm& farm, Dice& dice) const { return DrawField(farm, dice); }

Outcome MineComplete::Do(OwnFarm& farm, const Mine& field) const {
    const Mine dug = std::exchange(*farm.player.Mine, field);
    Outcome outcome{.Gained = MineUtils::GetRewards(dug)};
    IncPlayerDrops(farm.player, outcome.Gained);
    if (std::int64_t& best = farm.player.Service.MineSlotCollected; dug.SlotCollected > best) {
        best = dug.SlotCollected;
        outcome.Steps.push_back({TaskType::MINE_OPEN_CELLS_ONCE, best});
    }
    outcome.Steps.push_back({TaskType::MINE_COMPLETE});
    return outcome;
}

}  // namespace Requests
