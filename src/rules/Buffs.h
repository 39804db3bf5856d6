#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Farm.h"

enum class EBuffType { PRODUCE, STORAGE, NOADS };

// Temporary advantages: quicker work, more room, no adverts.
namespace BuffUtils {

struct BuffEffect {
    float Effect;  // the factor
    bool IsChanged;
    std::vector<const Net::Static::BuffData*> BuffDatas;  // what made it
};
// The start value plus what the active buffs of the type add, which accept everything or one of the payloads; within the limits
// of the configuration, if there are any.
BuffEffect GetBuffEffect(const Farm& farm, EBuffType type, std::span<const std::string> payloads, float startValue = 1);

bool ExistPlayerAdsBuff(const Farm& farm);

// Such a product is not kept but switches a buff on.
bool IsBuffProduct(const Net::Static::Static& config, std::string_view product);
// Adds the buff, or lets the one that runs last longer. Null, with a warning, when the configuration does not allow it.
std::shared_ptr<Net::AuthResponse::Buff> ActivateByProduct(OwnFarm& farm, const Net::Static::ProductData& product);

// Ends when the season's rewards are taken, not by the clock.
bool IsSeasonBuff(const Net::Static::Static& config, std::string_view id);
// Around the taking of the season's rewards: they don't count while it waits for the server, and go when it is done.
void SetStateSeasonBuffs(OwnFarm& farm, bool active);
void ClearSeasonBuffs(OwnFarm& farm);
// Takes a buff away whose time is over; one that runs stays.
void Expire(OwnFarm& farm, std::string_view id);

}  // namespace BuffUtils
