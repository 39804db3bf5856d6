// How a farmer gets on. build/balance [hours] [seed]: one who never goes to bed, hour by hour.
// build/balance days [days] [seed]: one who comes for a quarter of an hour, three times a day.
#include <cstdlib>
#include <string_view>

#include "Report.h"
#include "base/Paths.h"

int main(int count, char** arguments) {
    const bool byDays = count > 1 && std::string_view(arguments[1]) == "days";
    const auto number = [&](int place, int otherwise) {
        return count > place + byDays ? std::atoi(arguments[place + byDays]) : otherwise;
    };
    constexpr std::int64_t kHour = 3600, kVisit = kHour / 4;
    Server::Content content(ContentFolder());
    Farmer farmer(content, std::uint64_t(number(2, 1)));
    Report::PrintHead();
    for (int period = 1; period <= number(1, byDays ? 30 : 20); ++period) {
        if (byDays)
            for (const int hour : {0, 5, 12}) {  // after eight in the morning, when it all begins
                farmer.SleepUntil(((period - 1) * 24 + hour) * kHour);
                farmer.Play(kVisit);
            }
        else
            farmer.Play(kHour);
        Report::PrintPeriod(period, farmer);
    }
    Report::PrintLevels(farmer);
    Report::PrintPurse(farmer);
    Report::PrintGoods(farmer);
}
