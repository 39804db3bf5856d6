#pragma once

#include <cstdint>
#include <ctime>
#include <optional>
#include <string>
#include <vector>

#include "records/static/Texts.h"
#include "rules/Farm.h"

// What the player is told while the game is closed, as it follows from the farm's record.
namespace Reminders {

using Row = Net::Static::NotificationData;

struct Reminder {
    Row Kind;
    std::int64_t After = 0;  // seconds from now
    std::string Text;
    std::int64_t Ends = 0;  // the work, by the farm's clock
};

// The first row of the type that holds at the player's level; null when there is none.
const Row* FindRow(const Farm& farm, std::string_view type);

// The end of the work that takes longest, of the first kind of which any is worth waiting for.
std::optional<Reminder> OfWork(const Farm& farm, const std::vector<Row>& kinds);
// Whether anything on the farm still ends when the reminder says so.
bool Holds(const Farm& farm, const Reminder& ofWork);
// The calls to come back.
std::vector<Reminder> OfAbsence(const Farm& farm);

// The type of the rows that announce the work of such a building; "" when nobody hears of it.
std::string_view KindOfWork(const Net::Static::BuildData& building);

// Local hours in which a reminder may come, two spans a day.
struct Hours {
    int From1, To1, From2, To2;
};
// The moment itself, or else the next beginning of a span.
std::time_t Allowed(std::time_t moment, const Hours& hours);

}  // namespace Reminders
