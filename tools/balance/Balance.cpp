// How a patient player gets on, hour by hour: build/balance [hours] [seed].
#include <cstdio>
#include <cstdlib>

#include "Player.h"
#include "base/Paths.h"
#include "records/Buildings.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "rules/Inventory.h"
#include "rules/LevelUp.h"

int main(int count, char** arguments) {
    const int hours = count > 1 ? std::atoi(arguments[1]) : 20, seed = count > 2 ? std::atoi(arguments[2]) : 1;
    const Server::Content content(ContentFolder());
    PatientPlayer player(content, std::uint64_t(seed));
    std::puts("hour  level  to next   coins  ruby  barn  silo  idle  full   orders: coins    xp  refused");
    for (int hour = 1; hour <= hours; ++hour) {
        player.log = {};
        player.PlayUntil(hour * 3600);
        const auto& record = player.Record();
        const auto owned = [&](const char* type) { return ProjectUtils::OwnedAmount(record, type); };
        const auto& log = player.log;
        std::printf("%4d  %5lld  %6.0f%%  %6lld  %4lld  %3.0f%%  %3.0f%%  %3.0f%%  %3.0f%%  %6d  %6lld  %5lld  %4d %s\n", hour,
                    (long long)record.Level, 100. * double(owned("xp")) / double(PlayerUtils::GetXpForUp(player.TheFarm())),
                    (long long)owned("coins"), (long long)owned("ruby"), 100 * player.FillOf(StorageType::Barn),
                    100 * player.FillOf(StorageType::Silo), double(log.Idle) / 36, double(log.BarnFull + log.SiloFull) / 36,
                    log.Orders, (long long)log.CoinsFromOrders, (long long)log.XpFromOrders, log.Skipped, log.News.c_str());
        if (hour % 6 == 0) {
            std::string stock;
            for (const auto& [type, amount] : record.Consums)
                if (amount > 0) stock += "  " + type + " " + std::to_string(amount);
            std::printf("      owns%s\n", stock.c_str());
            std::string wishes;
            for (const auto& order : record.Orders) {
                wishes += "  " + order->Customer + (order->Recreate.StartTime ? "(away)" : "") + ":";
                for (const auto& product : order->Products) wishes += " " + product.Type + " " + std::to_string(product.Amount);
            }
            std::map<std::string, int> works;
            for (const auto& slot : record.Slots) ++works[slot->Pid];
            for (const auto& [type, amount] : works) wishes += " | " + type + " " + std::to_string(amount);
            std::printf("      orders%s\n", wishes.c_str());
        }
    }
}
