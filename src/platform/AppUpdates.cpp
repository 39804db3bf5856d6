#include "platform/AppUpdates.h"

#include "platform/EventFile.h"

std::shared_ptr<AppUpdates::Info> AppUpdates::GetInfo() {
    WriteEvent("updates", "asked: no newer version");
    return std::make_shared<Info>(Info{true, true, Availability::NotAvailable});
}

std::shared_ptr<AppUpdates::Info> AppUpdates::StartUpdate(const Info& info) {
    return std::make_shared<Info>(Info{true, false, info.Is, info.Version});
}
