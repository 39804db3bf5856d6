#pragma once

#include <memory>

#include "game/core/Callback.h"
#include "records/Buildings.h"
#include "rules/Buffs.h"

// The player's buffs: temporary advantages.
namespace BuffUtils {

using BuffPtr = std::shared_ptr<Net::AuthResponse::Buff>;

bool ExistPlayerBuffs();    // any active one
bool ExistPlayerAdsBuff();  // the one that removes adverts
// Asks the server to remove a buff whose timer has ended, or that ends with the season. While one request is under way, others
// fail.
void BuffExpire(const BuffPtr& buff, Callback<> end = {}, Failure failed = {});

}  // namespace BuffUtils
