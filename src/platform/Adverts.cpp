#include "platform/Adverts.h"

#include "engine/Routine.h"
#include "platform/EventFile.h"

namespace {
Routine Watch(std::string unit, std::function<void(bool)> done) {
    co_await Seconds(0.5f);
    WriteEvent("adverts", "watched " + unit);
    done(true);
}
}  // namespace

void Adverts::Show(Owner& owner, const std::string& unit, std::function<void(bool)> done) {
    WriteEvent("adverts", "show " + unit);
    StartRoutine(owner, Watch(unit, std::move(done)));
}
