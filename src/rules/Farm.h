#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

enum class TaskType : int;
struct Farm;
struct OwnFarm;

// Forward declarations of the records that the rules use. Include a record's own header to access its members.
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

// The side effects of changes to a farm. This class only updates the record, which is enough for the server. The game's
// subclass (game/core/GameFarm.cpp) also notifies listeners and animates the goods.
class Effects {
 public:
    virtual ~Effects() = default;
    // How much of a resource the player can spend: what the player owns. The game also counts goods that are still being
    // animated, and leaves out what pending actions will take.
    virtual std::int64_t Spendable(const Farm& farm, std::string_view type) const;
    // Whether an action whose answer is still pending will bring more of it.
    virtual bool IsComing(std::string_view /*type*/) const { return false; }
    // Adds the amount, which may be negative. A product that stands for a buff is not stored: it activates the buff.
    virtual void Change(OwnFarm& farm, std::string_view type, std::int64_t amount);
    virtual void CustomChanged(OwnFarm&, std::string_view /*key*/) {}
    virtual void BuffChanged(OwnFarm&, const std::shared_ptr<Net::AuthResponse::Buff>&) {}
    // Counts towards the player's tasks, seasons and achievements. The payload is what it was done with, such as a product
    // (rules/Tasks.h).
    void Progress(OwnFarm& farm, TaskType type, std::int64_t amount, std::string_view payload);
    virtual void TaskCounted(OwnFarm&, std::string_view /*tracker: "achievs"*/) {}
    virtual void ChainTaskCounted(OwnFarm&, const Net::AuthResponse::ChainTask&) {}
};

// The data that a rule reads, and nothing else. During a visit it can be a friend's farm.
struct Farm {
    const Net::AuthResponse::Player& player;
    const Net::Static::Static& config;
    std::int64_t now;  // server seconds
    Effects& effects;
};

// The player's own farm. Rules change no other farm.
struct OwnFarm : Farm {
    Net::AuthResponse::Player& player;

    OwnFarm(Net::AuthResponse::Player& player, const Net::Static::Static& config, std::int64_t now, Effects& effects)
        : Farm{player, config, now, effects}, player(player) {}
};
