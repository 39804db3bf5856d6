#include "platform/RemoteSettings.h"

#include "base/Json.h"
#include "engine/Files.h"
#include "engine/Routine.h"
#include "platform/EventFile.h"

namespace {
Routine Answer(std::string environment, std::function<void(bool, const RemoteSettings::Values&)> done) {
    co_await NextFrame();
    RemoteSettings::Values values;
    const auto text = Files::Read(Files::Data("remote.json"));
    const bool success = !text || FromJson(*text, values);
    WriteEvent("remote", "fetch environment=" + environment + (success ? " ok" : " failed"));
    done(success, values);
}
}  // namespace

void RemoteSettings::Fetch(Owner& owner, const std::string& environment, std::function<void(bool, const Values&)> done) {
    StartRoutine(owner, Answer(environment, std::move(done)));
}
