#include "platform/Attribution.h"

#include "engine/Device.h"

std::string Attribution::DeviceId() { return Device::Id(); }
std::string Attribution::AdvertisingId() { return ""; }
