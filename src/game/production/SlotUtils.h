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

// Actions of the player on slots, the places where buildings work: fields, trees, hives, yards, workshops, building sites and
// chests. The rules are in rules/Slots.h; these functions ask the server.
//
// `ended` is called when an action that was started is over, also after a failure: refresh and close windows there. `sent` is
// called before it, once the price is paid; the player may have to buy something for that first.
namespace SlotUtils {

using SlotPtr = std::shared_ptr<Slot>;

// ---- the rules for the farm on the screen
bool InProgress(const Slot& slot);
bool IsComplete(const Slot& slot);
bool CanProduceCancel(const Slot& slot);
std::int64_t GetTimeLeft(const Slot& slot);
float GetProgressInverted(const Slot& slot);
Net::AuthResponse::Consum GetSkipPrice(const ::Building& building, const Slot& slot);
SlotPtr GetFirstProduceSlot(const ::Building& building);  // the job that is being done now; null while the building rests
Vec3 GetCenter(const ::Building& building);               // the building's middle, from which goods fly
// The goods for which the storage needs room before the product is collected.
std::vector<Net::AuthResponse::Consum> GetHarvest(const Net::Static::ProductData& product);

void Reset(const SlotPtr& slot);  // also sends E_ResetSlot

// ---- actions (game/map/Act.h). They return null if they aren't possible now. `ended` gets null after a refusal.
using Ended = Callback<const Outcome*>;
// Changes the slot and takes the price at once; after a refusal both are restored.
std::shared_ptr<Acting> Produce(const SlotPtr& slot, ::Building& building, std::string_view pid, Ended ended = {},
                                Callback<> sent = {});
// The goods fly when the server has agreed.
std::shared_ptr<Acting> Collect(const SlotPtr& slot, ::Building& building, Ended ended = {});
std::shared_ptr<Acting> Fertilize(const SlotPtr& slot, ::Building& building, Ended ended = {}, Callback<> sent = {});
// Gives the price back; it flies from `position` on the screen.
void Cancel(const SlotPtr& slot, ::Building& building, Vec3 position, Ended ended = {});
// Finishes the job for rubies, or shortens it by a ticket. If rubies are missing, it only offers to buy some.
void Accelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended = {}, bool useTicket = false);
void AdvAxelerate(const SlotPtr& slot, ::Building& building, Callback<bool> ended = {});  // an advert was watched
// `before`: see Requests::SlotsBuy.
std::shared_ptr<Acting> Buy(::Building& building, Ended ended = {}, std::optional<std::int64_t> before = {});

}  // namespace SlotUtils
