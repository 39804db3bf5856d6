#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "game/map/Act.h"
#include "game/map/Building.h"
#include "rules/Slots.h"

// What the player does with the places where buildings work: fields, trees, hives, yards, workshops, building sites and chests.
// The rules are those of rules/Slots.h; here they ask the server.
//
// `ended` is called on every way out: refresh and close windows always. `sent` comes before it once the price is paid, for which
// the player may have to buy something first.
namespace SlotUtils {

using SlotPtr = std::shared_ptr<Slot>;

// ---- the rules for the farm on the screen
bool InProgress(const Slot& slot);
bool IsComplete(const Slot& slot);
bool CanProduceCancel(const Slot& slot);
std::int64_t GetTimeLeft(const Slot& slot);
float GetProgressInverted(const Slot& slot);
Net::AuthResponse::Consum GetSkipPrice(const ::Building& building, const Slot& slot);
SlotPtr GetFirstProduceSlot(const ::Building& building);  // the work that is done now; null while the building rests
Vec3 GetCenter(const ::Building& building);               // of its footprint, where goods fly from
std::vector<Net::AuthResponse::Consum> GetHarvest(const Net::Static::ProductData& product);  // what must find room

void Reset(const SlotPtr& slot);  // and tells it

// ---- actions (game/map/Act.h); null when it may not be done now. `ended` gets null after a refusal.
using Ended = Callback<const Outcome*>;
// The slot changes at once, and its price is taken; after a refusal both are as they were.
std::shared_ptr<Acting> Produce(const SlotPtr& slot, ::Building& building, std::string_view pid, Ended ended = {},
                                Callback<> sent = {});
// The goods fly when the server has agreed.
std::shared_ptr<Acting> Collect(const SlotPtr& slot, ::Building& building, Ended ended = {});
std::shared_ptr<Acting> Fertilize(const SlotPtr& slot, ::Building& building, Ended ended = {}, Callback<> sent = {});
// Gives the price back; it flies from that place of the screen.
void Cancel(const SlotPtr& slot, ::Building& building, Vec3 position, Ended ended = {});
// Finishes it for rubies, or shortens it by a ticket. Without enough rubies it offers to buy them and does no more.
void Accelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended = {}, bool useTicket = false);
void AdvAxelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended = {});  // an advert was watched
std::shared_ptr<Acting> Buy(::Building& building, Ended ended = {});

}  // namespace SlotUtils
