#include "platform/ConsentService.h"

#include "engine/Routine.h"
#include "platform/EventFile.h"

namespace {
Routine Answer(std::function<void(const std::string&)> done) {
    co_await NextFrame();
    done("");
}
}  // namespace

void ConsentService::Reset() { WriteEvent("consent", "reset"); }

void ConsentService::RequestUpdate(Owner& owner, std::function<void(const std::string&)> done) {
    WriteEvent("consent", "update");
    StartRoutine(owner, Answer(std::move(done)));
}

void ConsentService::ShowFormIfRequired(Owner& owner, std::function<void(const std::string&)> done) {
    WriteEvent("consent", "form not required");
    StartRoutine(owner, Answer(std::move(done)));
}

ConsentService::Status ConsentService::ConsentStatus() { return Status::NotRequired; }
bool ConsentService::CanRequestAds() { return true; }
std::string ConsentService::Preference(const std::string&) { return ""; }
