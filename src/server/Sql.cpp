#include "server/Sql.h"

#include <charconv>
#include <chrono>
#include <thread>

namespace Server {

std::int64_t SqlRow::Number(std::size_t column) const {
    const std::string& text = Text(column);
    std::int64_t number = 0;
    const auto [end, code] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (code != std::errc() || end != text.data() + text.size())
        if (!text.empty()) throw SqlDamaged("a number was expected, not \"" + text.substr(0, 40) + "\"");
    return number;
}

std::int64_t Sql::Next(std::string_view counter, std::int64_t count) {
    const auto last = Query(
        "INSERT INTO counter (name, value) VALUES ($1, $2) ON CONFLICT (name) DO UPDATE SET value = counter.value + $2 "
        "RETURNING value",
        {counter, count});
    return last.at(0).Number(0) - count + 1;
}

void UntilFree(const std::function<void()>& work) {
    constexpr int kTries = 100;
    for (int tries = 1;; ++tries) {
        try {
            return work();
        } catch (const SqlConflict&) {
            if (tries == kTries) throw;
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
    }
}

}  // namespace Server
