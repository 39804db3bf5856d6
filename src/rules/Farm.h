#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

enum class TaskType : int;
struct Farm;
struct OwnFarm;

// The records that the rules speak of. Their headers are for those who look inside.
struct RawJson;
namespace Net::AuthResponse {
struct Buff;
struct Build;
struct ChainTask;
struct Consum;
struct Player;
struct PlayerSlot;
struct RegionPrepaid;
}  // namespace Net::AuthResponse
namespace Net::Static {
struct BuffData;
struct BuildData;
struct BuildDataPrice;
struct GiftData;
struct LevelData;
struct ProductData;
struct RegionData;
struct RewardElement;
struct SeasonData;
struct Static;
struct TaskData;
}  // namespace Net::Static

// What follows from a change of the farm. This class only keeps the books, which is what the server needs; the game's own also
// tells everybody who listens and lets the goods fly.
class Effects {
 public:
    virtual ~Effects() = default;
    // What may be spent of a resource: what the player owns; in the game also what still flies, without what is promised.
    virtual std::int64_t Spendable(const Farm& farm, std::string_view type) const;
    // Whether an answer that the game still waits for brings more of it.
    virtual bool IsComing(std::string_view /*type*/) const { return false; }
    // Gives, or takes when the amount is negative. Buffs are switched on instead of counted.
    virtual void Change(OwnFarm& farm, std::string_view type, std::int64_t amount);
    virtual void CustomChanged(OwnFarm&, std::string_view /*key*/) {}
    virtual void BuffChanged(OwnFarm&, const std::shared_ptr<Net::AuthResponse::Buff>&) {}
    // A step of the player's tasks, seasons and achievements; the payload is what it was done with (rules/Tasks.h).
    void Progress(OwnFarm& farm, TaskType type, std::int64_t amount, std::string_view payload);
    virtual void TaskCounted(OwnFarm&, std::string_view /*tracker: "achievs"*/) {}
    virtual void ChainTaskCounted(OwnFarm&, const Net::AuthResponse::ChainTask&) {}
};

// What a rule may look at; it reaches for nothing else. During a visit it can be a friend's farm.
struct Farm {
    const Net::AuthResponse::Player& player;
    const Net::Static::Static& config;
    std::int64_t now;  // server seconds
    Effects& effects;
};

// The farm of the player who acts: the only one that rules may change.
struct OwnFarm : Farm {
    Net::AuthResponse::Player& player;

    OwnFarm(Net::AuthResponse::Player& player, const Net::Static::Static& config, std::int64_t now, Effects& effects)
        : Farm{player, config, now, effects}, player(player) {}
};
