#pragma once

#include <cstdint>
#include <ctime>
#include <optional>
#include <string>
#include <vector>

#include "records/static/Texts.h"
#include "rules/Farm.h"

// The content and the times of notifications, found from the farm's record.
namespace Reminders {

using Row = Net::Static::NotificationData;

struct Reminder {
    Row Kind;
    std::int64_t After = 0;  // seconds from now
    std::string Text;
    std::int64_t Ends = 0;  // when the work ends, by the farm's clock
};

// The first row of the type that holds at the player's level; null when there is none.
const Row* TryGetNotificationDataByType(const Farm& farm, std::string_view type);

// The reminder for the first of `kinds` for which there is work that takes long enough. It tells the end of the longest one.
std::optional<Reminder> OfWork(const Farm& farm, const std::vector<Row>& kinds);
// Whether anything on the farm still ends when the reminder says so.
bool Holds(const Farm& farm, const Reminder& ofWork);
// The reminders that invite the player to come back.
std::vector<Reminder> OfAbsence(const Farm& farm);

// The type of the rows for work in such a building; "" when there are no reminders for it.
std::string_view KindOfWork(const Net::Static::BuildData& building);

// Local hours in which reminders may be shown: two spans a day.
struct Hours {
    int From1, To1, From2, To2;
};
// Returns `moment` if it lies in one of the spans, otherwise the beginning of the next one.
std::time_t Allowed(std::time_t moment, const Hours& hours);

}  // namespace Reminders
