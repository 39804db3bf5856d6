#include "Report.h"

#include <algorithm>
#include <cstdio>

#include "base/Lookup.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"
#include "rules/Buildings.h"
#include "rules/Constants.h"
#include "rules/LevelUp.h"

namespace Report {

namespace {

using Net::Static::Static;

std::string Short(std::int64_t amount) {
    return amount < 10000 ? std::to_string(amount) : std::to_string((amount + 500) / 1000) + "k";
}

// Lists each text once, with its number if it occurs several times: "3 field".
std::string Counted(const std::vector<std::string>& all) {
    std::vector<std::pair<std::string, int>> counts;
    for (const std::string& one : all) {
        const auto found = std::ranges::find(counts, one, &std::pair<std::string, int>::first);
        found == counts.end() ? void(counts.emplace_back(one, 1)) : void(++found->second);
    }
    std::string text;
    for (const auto& [one, count] : counts) text += "  " + (count > 1 ? std::to_string(count) + " " : "") + one;
    return text;
}

// ---- what a level brings

std::vector<std::string> NewsOf(const Static& config, std::int64_t level) {
    std::vector<std::string> news;
    for (const auto& product : config.ProductDatas)
        if (product.NeedLevel == level && product.Duration > 0 && product.Group != "chest") news.push_back(product.Id);
    for (const auto& kind : config.BuildDatas) {
        if (!kind.Salable && kind.Group != "repair" && kind.Group != "delivery") continue;
        for (const auto& row : kind.Prices)
            if (row.Level == level) news.push_back((&row == &kind.Prices.front() ? "" : "+") + kind.Id);
    }
    for (const auto& region : config.RegionDatas)
        if (region.NeedLevel == level) news.push_back("land" + region.Id);
    for (const auto& constant : config.ConstDatas)
        if (constant.Key.find("inLevel") != std::string::npos && constant.Value.Text == std::to_string(level))
            news.push_back(constant.Key);
    return news;
}

// ---- goods

constexpr std::string_view kColumns[] = {"coins", "ruby", "tickets", "moonstone", "materials", "land", "tools", "xp"};

std::string ColumnOf(const Static& config, const std::string& type) {
    if (type == "coins" || type == "ruby" || type == "xp") return type;
    const auto* product = config.FindProduct(type);
    return product ? product->Group : "";
}

}  // namespace

void PrintHead() {
    std::puts(
        "      level  next   coins     in    out  ruby  in out  barn silo  idle full  served of waiting sent away | lacking for "
        "something "
        "| news");
}

void PrintPeriod(int number, Farmer& farmer) {
    const auto& log = farmer.log;
    const auto today = [&](const char* type) { return farmer.books.Today[type]; };
    const double played = double(std::max<std::int64_t>(1, log.Played)) / 100;
    std::printf("%4d  %5lld  %3.0f%%  %6lld  %5s  %5s  %4lld %3lld %3lld  %3.0f%% %3.0f%%  %3.0f%% %3.0f%%  %6d %4d/%-5d %9d |",
                number, (long long)farmer.Record().Level,
                100. * double(farmer.Owned("xp")) / double(PlayerUtils::GetXpForUp(farmer.TheFarm())),
                (long long)farmer.Owned("coins"), Short(today("coins").In).c_str(), Short(today("coins").Out).c_str(),
                (long long)farmer.Owned("ruby"), (long long)today("ruby").In, (long long)today("ruby").Out,
                100 * farmer.FillOf(StorageType::Barn), 100 * farmer.FillOf(StorageType::Silo), double(log.Idle) / played,
                double(log.BarnFull + log.SiloFull) / played, log.Orders, log.WaitedServed, log.Waited, log.Skipped);
    for (const auto& [type, seconds] : log.Lacking)
        if (double(seconds) > 10 * played) std::printf(" %s %.0f%%", type.c_str(), double(seconds) / played);
    std::printf(" |%s\n", Counted(log.News).c_str());
    farmer.log = {};
    farmer.books.Today.clear();
}

void PrintLevels(const Farmer& farmer) {
    std::puts("\nlevel  after  on day  brings");
    for (const auto& level : farmer.Config().LevelDatas) {
        const auto reached = farmer.levels.find(level.Level);
        if (reached == farmer.levels.end())
            std::printf("%5lld               ", (long long)level.Level);
        else
            std::printf("%5lld  %4.1fh  %6lld  ", (long long)level.Level, double(reached->second.first) / 3600,
                        (long long)reached->second.second / 86400 + 1);
        std::printf("%s\n", Counted(NewsOf(farmer.Config(), level.Level)).c_str());
    }
}

void PrintPurse(const Farmer& farmer) {
    std::printf("\n%-44s", "in / out by");
    for (const auto column : kColumns) std::printf("%14s", std::string(column).c_str());
    std::map<std::string_view, Books::Flow> sums;
    for (const auto& [use, flows] : farmer.books.All) {
        std::map<std::string, Books::Flow> columns;
        for (const auto& [type, flow] : flows) {
            Books::Flow& column = columns[ColumnOf(farmer.Config(), type)];
            column.In += flow.In, column.Out += flow.Out;
        }
        std::string line;
        bool any = false;
        for (const auto name : kColumns) {
            const Books::Flow flow = columns[std::string(name)];
            sums[name].In += flow.In, sums[name].Out += flow.Out;
            any |= flow.In || flow.Out;
            const std::string text = flow.In || flow.Out ? Short(flow.In) + " / " + Short(flow.Out) : "";
            line += std::string(14 - std::min<std::size_t>(14, text.size()), ' ') + text;
        }
        if (any) std::printf("\n%-44s%s", use.c_str(), line.c_str());
    }
    std::printf("\n%-44s", "all");
    for (const auto name : kColumns) std::printf("%14s", (Short(sums[name].In) + " / " + Short(sums[name].Out)).c_str());
    std::puts("");
}

void PrintGoods(Farmer& farmer) {
    // What uses goods: the beginnings of names in the books.
    constexpr std::string_view kTakers[] = {"orders", "slots", "lighthouse", "expedition", "trades", "consums", "builds"};
    std::printf("\n%-20s%8s", "goods", "came");
    for (const auto taker : kTakers) std::printf("%11s", std::string(taker).c_str());
    std::printf("%8s%8s%9s\n", "left", "waited", "longest");
    for (const auto& product : farmer.Config().ProductDatas) {
        std::int64_t came = 0;
        std::map<std::string_view, std::int64_t> taken;
        for (const auto& [use, flows] : farmer.books.All) {
            const auto flow = flows.find(product.Id);
            if (flow == flows.end()) continue;
            came += flow->second.In;
            for (const auto taker : kTakers)
                if (use.starts_with(taker)) taken[taker] += flow->second.Out;
        }
        if (came == 0 || !Inventory::StorageOf(farmer.Config(), product.Id)) continue;
        std::printf("%-20s%8lld", product.Id.c_str(), (long long)came);
        for (const auto taker : kTakers) std::printf("%11lld", (long long)taken[taker]);
        const Farmer::Wait& wait = farmer.waiting[product.Id];
        std::printf("%8lld%7.0f%%%8.1fh\n", (long long)farmer.Owned(product.Id),
                    100. * double(wait.All) / double(farmer.Played()), double(wait.Longest) / 3600);
    }
}

}  // namespace Report
