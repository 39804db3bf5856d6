#pragma once

#include <cstdint>
#include <string_view>

#include "records/Player.h"
#include "records/static/Static.h"

class Dice;
enum class TaskType : int;
struct Farm;

// What follows from a change of the farm. This class only keeps the books, which is what the server needs; the game's own also
// tells everybody who listens and lets the goods fly.
class Effects {
 public:
    virtual ~Effects() = default;
    // What may be spent of a resource: what the player owns; in the game also what still flies, without what is promised.
    virtual std::int64_t Spendable(const Farm& farm, std::string_view type) const;
    // Gives, or takes when the amount is negative. Buffs are switched on instead of counted.
    virtual void Change(Farm& farm, std::string_view type, std::int64_t amount);
    virtual void CustomChanged(Farm&, std::string_view /*key*/) {}
    virtual void BuffChanged(Farm&, const std::shared_ptr<Net::AuthResponse::Buff>&) {}
    // A step of the player's tasks, seasons and achievements; the payload is what it was done with (rules/Tasks.h).
    void Progress(Farm& farm, TaskType type, std::int64_t amount, std::string_view payload);
    virtual void TaskCounted(Farm&, std::string_view /*tracker: "achievs"*/) {}
};

// What a rule may see and touch; it reaches for nothing else.
struct Farm {
    Net::AuthResponse::Player& player;
    const Net::Static::Static& config;
    std::int64_t now;  // server seconds
    Dice& dice;
    Effects& effects;
};
