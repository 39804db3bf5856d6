#pragma once

#include "engine/Device.h"
#include "game/core/DataStoreManager.h"

namespace Vibration {

// Vibrates shortly when something notable has happened, unless the player has switched vibration off.
inline void VibrateShort() {
    if (DataStoreManager::Instance().Options().Vibration) Device::Vibrate(20);
}

}  // namespace Vibration
