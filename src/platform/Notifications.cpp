#include "platform/Notifications.h"

#include <map>

#include "engine/Routine.h"
#include "platform/EventFile.h"

namespace {

Routine Grant(std::function<void(bool)> done) {
    co_await NextFrame();
    done(true);
}

std::map<std::int32_t, std::string> planned;
std::int32_t lastId = 0;

void WritePlan() {
    std::string text;
    for (const auto& [id, line] : planned) text += line + "\n";
    WriteState("notifications", text);
}

}  // namespace

void Notifications::RequestPermission(Owner& owner, std::function<void(bool)> done) {
    WriteEvent("notifications", "permission granted");
    StartRoutine(owner, Grant(std::move(done)));
}

std::int32_t Notifications::Schedule(const std::string& title, const std::string& text, std::time_t at) {
    std::tm local{};
    localtime_r(&at, &local);
    char time[32];
    std::strftime(time, sizeof time, "%Y-%m-%d %H:%M:%S", &local);
    planned[++lastId] = time + ("  " + title + ": " + text);
    WriteEvent("notifications", "schedule " + std::to_string(lastId) + " at " + planned[lastId]);
    WritePlan();
    return lastId;
}

void Notifications::Cancel(std::int32_t id) {
    if (!planned.erase(id)) return;
    WriteEvent("notifications", "cancel " + std::to_string(id));
    WritePlan();
}

void Notifications::CancelAll() {
    planned.clear();
    WriteEvent("notifications", "cancel all");
    WritePlan();
}
