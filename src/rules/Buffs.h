#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Farm.h"

enum class EBuffType { PRODUCE, STORAGE, NOADS };

// Buffs are temporary advantages: faster production, more storage, no adverts.
namespace BuffUtils {

struct BuffEffect {
    float Effect;  // the resulting factor
    bool IsChanged;
    std::vector<const Net::Static::BuffData*> BuffDatas;  // the buffs that contribute to it
};
// Adds the values of the player's active buffs of the type to `startValue`. A buff counts if it accepts everything or one of
// the payloads (products, groups, kinds of buildings). The configuration may limit the result.
BuffEffect GetBuffEffect(const Farm& farm, EBuffType type, std::span<const std::string> payloads, float startValue = 1);

bool ExistPlayerAdsBuff(const Farm& farm);

// Whether the product stands for a buff: it is never stored, but activates the buff when the player gets it.
bool IsBuffProduct(const Net::Static::Static& config, std::string_view product);
// Activates the buff, or prolongs it if it is active. Returns null and logs a warning when the configuration has no such buff
// or it can't run now.
std::shared_ptr<Net::AuthResponse::Buff> ActivateByProduct(OwnFarm& farm, const Net::Static::ProductData& product);

// Whether the buff lasts until the player takes the season's rewards, instead of a fixed time.
bool IsSeasonBuff(const Net::Static::Static& config, std::string_view id);
// Taking the season's rewards ends these buffs: they are inactive while the request is pending and removed when it has
// succeeded.
void SetStateSeasonBuffs(OwnFarm& farm, bool active);
void ClearSeasonBuffs(OwnFarm& farm);
// Removes the buff if its time is over.
void Expire(OwnFarm& farm, std::string_view id);

}  // namespace BuffUtils
