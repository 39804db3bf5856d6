#pragma once

#include "engine/Device.h"
#include "game/core/DataStoreManager.h"

namespace Vibration {

// A click in the hand when something notable is done; not when the player switched it off.
inline void VibrateShort() {
    if (DataStoreManager::Instance().Options().Vibration) Device::Vibrate(20);
}

}  // namespace Vibration
