#include "played/OtherTables.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <exception>

#include "base/Json.h"
#include "base/Lookup.h"
#include "base/Values.h"
#include "engine/Files.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Orders.h"
#include "records/static/Progress.h"
#include "records/static/Shop.h"
#include "records/static/Texts.h"

using Net::Static::Static;
using Values::At, Values::Member;

namespace {

// Where things stand and from when on, what windows have room for, and shares of a whole.
constexpr std::string_view kKept[] = {"areas",          "builds",         "collectLimit", "endTime",
                                      "fromHouseLevel", "fromLevel",      "height",       "level",
                                      "maxOrderSize",   "minOrderSize",   "needLevel",    "order",
                                      "ordersCount",    "preset",         "rating",       "showBigRewardStage",
                                      "showLimit",      "startDay",       "startTime",    "toHouseLevel",
                                      "toLevel",        "topRewardStage", "width"};
// What a row can't have from another one.
constexpr std::string_view kOwn[] = {"areas", "builds", "collectLimit", "customer", "dialogId", "group", "id",   "isSetMode",
                                     "key",   "level",  "order",        "stages",   "taskId",   "type",  "value"};
constexpr const char* kGoods[] = {"coins", "ruby", "egg", "wheat", "sugar", "milk", "nail", "plank", "bolt", "axe"};
constexpr double kFactors[] = {0, 0.5, 1, 1, 2, 10};

void EachTable(const std::function<void(const Field&)>& act) {
    const char* only = std::getenv("ONLY");
    for (const Field& table : kShape<Static>.Members())
        if (table.Type->Is == Shape::Kind::List && table.Key != "locDatas" && (!only || table.Key == only)) act(table);
}

std::string Read(const FarmContent& content, const Field& table) {
    return *Files::Read(content.Path + "/config/" + std::string(table.Key) + ".json");
}

void EachItem(const Shape& list, void* value, const std::function<void(void*)>& act) {
    const Shape::Items items = list.List(value);
    for (std::size_t i = 0; i < items.Count; ++i)
        act(const_cast<char*>(static_cast<const char*>(items.First)) + i * list.Inner->Size);
}

}  // namespace

OtherTables::OtherTables(FarmContent& content) : _content(content) {
    EachTable([&](const Field& table) { Json::Read(Read(content, table), *table.Type, Member(&_ours, table), nullptr); });
}

OtherTables::~OtherTables() {
    if (std::uncaught_exceptions() || testing::Test::HasFailure()) std::fputs(_told.c_str(), stderr);
}

void OtherTables::Draw(int seed, int quarter) {
    Static theirs;
    _told = "SEED=" + std::to_string(seed) + " draws these tables again:\n";
    EachTable([&](const Field& table) {
        void* rows = Member(&theirs, table);
        std::string ours;
        Json::Write(ours, *table.Type, Member(&_ours, table));
        Json::Read(ours, *table.Type, rows, nullptr);
        _dice.seed(unsigned(seed * 100 + quarter));  // so a table changes alike without the others
        EachItem(*table.Type, rows, [&](void* row) {
            _factors.clear();
            if (Below(2)) Change(*table.Type->Inner, row, "");
            if (Below(4) == 0) Borrow(table, row);
        });
    });
    Keep(theirs);
    EachTable([&](const Field& table) {
        const OnDifference tell = [&](const std::string& path, const std::string& ours, const std::string& other) {
            _told += std::string(table.Key) + path + " is " + other + " instead of " + ours + "\n";
        };
        Json::Compare(*table.Type, Member(&_ours, table), Member(&theirs, table), &tell);
        std::string text;
        Json::Write(text, *table.Type, Member(&theirs, table));
        // Half of the seeds change only the tables of one group: the first, to which the server assigns the first player.
        _content.Write((seed % 2 ? "" : "groups/A/") + std::string(table.Key), text);
    });
}

// A member is as in another row: another size, level or list, or missing.
void OtherTables::Borrow(const Field& table, void* row) {
    const Shape::Items ours = table.Type->List(Member(&_ours, table));
    const Shape& shape = *table.Type->Inner;
    const Field& member = shape.Members()[Below(shape.Members().size())];
    if (Contains(kOwn, member.Key)) return;
    std::string value;
    Json::Write(value, *member.Type, Member(static_cast<const char*>(ours.First) + Below(ours.Count) * shape.Size, member));
    Json::Read(value, *member.Type, Member(row, member), nullptr);
}

void OtherTables::Change(const Shape& shape, void* value, std::string_view key) {
    if (Contains(kKept, key)) return;
    const bool isPrice = key.find("rice") != key.npos;
    if (isPrice && &shape == &kShape<Consums>) {
        auto& prices = At<Consums>(value);
        if (!prices.empty() && Below(2)) prices.push_back(prices[Below(prices.size())]);  // may name a thing twice
        if (prices.size() > 1 && Below(3) == 0) prices.erase(prices.begin());
    }
    if (isPrice && &shape == &kShape<Consum>)
        if (auto& price = At<Consum>(value); !price.Type.empty() && Below(2)) price.Type = kGoods[Below(std::size(kGoods))];
    switch (shape.Is) {
        case Shape::Kind::Record:
            for (const Field& field : shape.Members()) Change(*field.Type, Member(value, field), field.Key);
            break;
        case Shape::Kind::List: EachItem(shape, value, [&](void* item) { Change(*shape.Inner, item, key); }); break;
        case Shape::Kind::Signed:
            if (shape.Size == 8) At<std::int64_t>(value) = Other(At<std::int64_t>(value), key);
            if (shape.Size == 4) At<std::int32_t>(value) = std::int32_t(Other(At<std::int32_t>(value), key));
            break;
        case Shape::Kind::Raw:
            if (auto& raw = At<RawJson>(value); const auto number = raw.AsNumber())
                if (*number > 1 && *number == std::floor(*number)) raw = RawJson::Of(Other(std::int64_t(*number), key));
            break;
        default: break;
    }
}

// 0 and less have meanings of their own. All numbers of a kind change alike in a row: a least stays below its most.
std::int64_t OtherTables::Other(std::int64_t number, std::string_view key) {
    if (number <= 0) return number;
    std::string kind(key);
    for (const char* end : {"min", "max", "Min", "Max"})
        if (const auto at = kind.find(end); at != kind.npos) kind.erase(at, 3);
    const auto [factor, isNew] = _factors.try_emplace(kind, 0);
    if (isNew) factor->second = kFactors[Below(std::size(kFactors))];
    return std::max<std::int64_t>(1, std::int64_t(double(number) * factor->second));
}

// What check.py asks for.
void OtherTables::Keep(Static& theirs) const {
    for (std::size_t i = 0; i < theirs.ConstDatas.size(); ++i) {
        auto& [key, value] = theirs.ConstDatas[i];
        const RawJson& ours = _ours.ConstDatas[i].Value;
        if (key == "capLevel" && value.AsNumber() < ours.AsNumber()) continue;
        for (const char* word : {"Level", "Type", "Place", "Hour"})
            if (key.find(word) != key.npos) value = ours;
    }
    for (std::size_t i = 0; i < theirs.BuildDatas.size(); ++i) {
        auto& build = theirs.BuildDatas[i];
        if (build.Group != "produce" || build.SlotPrices.empty()) build.StartSlots = _ours.BuildDatas[i].StartSlots;
        if (!build.Salable) build.Width = _ours.BuildDatas[i].Width, build.Height = _ours.BuildDatas[i].Height;
        if (std::ranges::any_of(build.Prices, [](const auto& price) { return price.Duration > 0; }))  // its site is square
            build.Width = build.Height = std::clamp<std::int64_t>(build.Width, 1, 4);
        if (build.Group == "yard") build.SlotPrices.resize(std::size_t(5 - build.StartSlots), {"ruby", 5});
    }
    for (auto& region : theirs.RegionDatas) region.Price.Type = "coins";
    for (auto& event : theirs.EventDatas)
        for (auto& answer : event.Answers) answer.Prices.resize(std::min<std::size_t>(answer.Prices.size(), 1));
}
