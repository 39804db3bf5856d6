#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "game/map/Building.h"
#include "rules/Slots.h"

// What the player does with the places where buildings work: fields, trees, hives, yards, workshops, building sites and chests.
// The rules are those of rules/Slots.h; here they ask the server.
//
// Each action checks first, changes at once what the player must see at once, asks, and does the rest when the server has agreed
// or takes back what it did. One of its callbacks is called, once. Those that say so hand over whether it has worked: refresh and
// close windows always, but report what was spent or won only then.
namespace SlotUtils {

using SlotPtr = std::shared_ptr<Slot>;

// ---- the rules for the farm on the screen
bool InProgress(const Slot& slot);
bool IsComplete(const Slot& slot);
bool CanProduceCancel(const Slot& slot);
std::int64_t GetTimeLeft(const Slot& slot);
float GetProgressInverted(const Slot& slot);
Net::AuthResponse::Consum GetSkipPrice(const ::Building& building, const Slot& slot);
SlotPtr GetFirstProduceSlot(const ::Building& building);  // the work that is done now; none while the building rests
Vec3 GetCenter(const ::Building& building);               // of its footprint, where goods fly from
std::vector<Net::AuthResponse::Consum> GetHarvest(const Net::Static::ProductData& product);  // what must find room

SlotPtr Create(::Building& building);
void Reset(const SlotPtr& slot);  // and tells it
inline SlotPtr Copy(const Slot& slot) { return std::make_shared<Slot>(slot); }
void Set(Slot& slot, const Slot& source);  // but not what the catalyst and adverts did

// ---- actions
// Takes the price, which the caller has checked, and starts. `before` comes when the slot has changed and nothing is sent yet.
void Produce(const SlotPtr& slot, ::Building& building, std::string_view pid, Callback<> before = {}, Callback<> end = {},
             Failure failed = {});
// Empties the slot; the harvest is the caller's. The position is where signs of progress fly from.
void Collect(const SlotPtr& slot, ::Building& building, Vec3 position, Callback<> end = {}, Failure failed = {});
// Gives the price back; it flies from that place of the screen. Calls nothing when there is no room for it.
void Cancel(const SlotPtr& slot, ::Building& building, Vec3 position, Callback<bool> ended = {});
// Finishes it for rubies, or shortens it by a ticket. Without enough rubies it offers to buy them and does no more; without a
// ticket it calls nothing.
void Accelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended = {}, bool useTicket = false);
void AdvAxelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended = {});  // an advert was watched
// The mark on the slot and the price are the caller's, before he calls.
void Fertilize(const SlotPtr& slot, ::Building& building, Vec3 position, Callback<> end = {}, Failure failed = {});
void Buy(::Building& building, Callback<> end = {}, Failure failed = {});  // the slot and its price are the caller's
// What bees have carried, by "<slot of the bush>_<slot of the hive>"; it stands in both slots already.
void CollectNectar(const std::map<std::string, std::int64_t, std::less<>>& transactions, Callback<> end = {},
                   Failure failed = {});
void OpenChest(::Building& building, bool momentum, Callback<> end = {}, Failure failed = {});  // `momentum`: at once, with a key

// The catalyst offers some products; one of them is chosen and then takes less time for a while.
void RandAxel(const Net::AuthResponse::Consum& price, Vec3 position, Callback<> end = {}, Failure failed = {});
void SelectAxel(std::string_view pid, Callback<> end = {}, Failure failed = {});

}  // namespace SlotUtils
