#pragma once

#include <memory>

#include "game/core/Callback.h"
#include "records/Buildings.h"
#include "rules/Buffs.h"

// The player's temporary advantages, as the game handles them.
namespace BuffUtils {

using BuffPtr = std::shared_ptr<Net::AuthResponse::Buff>;

bool ExistPlayerBuffs();    // active ones
bool ExistPlayerAdsBuff();  // no adverts
// Asks the server to take away a buff whose time is over, or one of the season. One at a time: others are refused until it has
// answered.
void BuffExpire(const BuffPtr& buff, Callback<> end = {}, Failure failed = {});

}  // namespace BuffUtils
