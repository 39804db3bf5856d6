#include "platform/Notifications.h"

#include "engine/Routine.h"
#include "platform/EventFile.h"

namespace {
Routine Grant(std::function<void(bool)> done) {
    co_await NextFrame();
    done(true);
}
std::int32_t lastId = 0;
}  // namespace

void Notifications::RequestPermission(Owner& owner, std::function<void(bool)> done) {
    WriteEvent("notifications", "permission granted");
    StartRoutine(owner, Grant(std::move(done)));
}
std::int32_t Notifications::Schedule(const std::string& title, const std::string& text, std::int64_t afterSeconds) {
    WriteEvent("notifications",
               "schedule " + std::to_string(++lastId) + " in " + std::to_string(afterSeconds) + " s: " + title + ": " + text);
    return lastId;
}
void Notifications::Cancel(std::int32_t id) { WriteEvent("notifications", "cancel " + std::to_string(id)); }
void Notifications::CancelAll() { WriteEvent("notifications", "cancel all"); }
