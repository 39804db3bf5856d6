// Plays the game by itself and prints how the farm develops, to check prices and rewards (docs/testing.md).
//
//     build/balance [HOURS] [SEED]         plays without a break
//     build/balance days [DAYS] [SEED]     plays three times a day for a quarter of an hour
//     build/balance raise LEVEL FOLDER     continues the farm of ./play --data FOLDER up to this level
//
// After `raise`, open the farm with the --date that it prints.

#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <exception>
#include <fstream>
#include <string>
#include <string_view>

#include "Farmer.h"
#include "Report.h"
#include "base/Paths.h"

namespace {

constexpr std::int64_t kHour = 3600, kVisit = kHour / 4;

void PlayDay(Farmer& farmer, int day, const std::function<bool()>& enough = [] { return false; }) {
    constexpr int kHours[] = {0, 5, 12, 24};  // since the start: on a new farm, at eight in the morning
    for (int visit = 0; visit < 3; ++visit) {
        const int hour = kHours[visit], next = kHours[visit + 1];
        farmer.SleepUntil((day * 24 + hour) * kHour);
        farmer.Away = (next - hour) * kHour;
        farmer.Play(kVisit, enough);
    }
}

int Raise(Server::Content& content, int level, const std::string& data) {
    std::ifstream guest(data + "/guest.txt");
    std::string login;
    if (!(guest >> login)) return std::fprintf(stderr, "balance: nobody has played in %s yet\n", data.c_str()), 1;
    Farmer farmer(content, 1, data + "/server", login);
    const auto grown = [&] { return farmer.Record().Level >= level; };
    constexpr int kYear = 365;
    for (int day = 0; day < kYear && !grown(); ++day) PlayDay(farmer, day, grown);
    farmer.LearnGuide();
    farmer.Keep();
    const std::time_t now = farmer.TheFarm().now;
    char date[32];
    std::strftime(date, sizeof date, "%Y-%m-%dT%H:%M", std::gmtime(&now));
    return std::puts(date), 0;
}

}  // namespace

int main(int count, char** arguments) {
    const std::string_view mode = count > 1 ? arguments[1] : "";
    Server::Content content(ContentFolder());
    if (mode == "raise" && count > 3) try {
            return Raise(content, std::atoi(arguments[2]), arguments[3]);
        } catch (const std::exception& error) {
            return std::fprintf(stderr, "balance: %s\n", error.what()), 1;
        }
    const bool byDays = mode == "days";
    const auto number = [&](int place, int otherwise) {
        return count > place + byDays ? std::atoi(arguments[place + byDays]) : otherwise;
    };
    Farmer farmer(content, std::uint64_t(number(2, 1)));
    Report::PrintHead();
    for (int period = 1; period <= number(1, byDays ? 30 : 20); ++period) {
        byDays ? PlayDay(farmer, period - 1) : farmer.Play(kHour);
        Report::PrintPeriod(period, farmer);
    }
    Report::PrintLevels(farmer);
    Report::PrintPurse(farmer);
    Report::PrintGoods(farmer);
}
