// Two players send random requests while the clock stands still. No request may cause a fault or leave a negative amount.
#include <gtest/gtest.h>

#include <map>

#include "FarmContent.h"
#include "base/Dice.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "records/Buildings.h"
#include "records/Greenhouse.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/Social.h"
#include "records/static/Farm.h"
#include "records/static/Greenhouse.h"
#include "records/static/Progress.h"
#include "server/Content.h"
#include "server/Playmate.h"
#include "server/handlers/Handlers.h"

namespace {

using Net::AuthResponse::Player;

std::vector<std::string> AllMethods() {
    std::vector<std::string> methods;
    for (const auto& [method, handler] : Server::AllHandlers())
        if (method != Requests::PlayerNullMe::kMethod.Code) methods.emplace_back(method);
    return methods;
}

// One building of each kind, and many of all goods.
NewPlayer RichFarm(const Net::Static::Static& config, std::int64_t level) {
    NewPlayer farm{.Level = level,
                   .Consums = {{"xp", 0}},
                   .Custom = {{"friendsRequestCounter", 100000}, {"barnCapacity", 1000000}, {"siloCapacity", 1000000}}};
    for (const auto& product : config.ProductDatas) farm.Consums.try_emplace(product.Id, 300);
    for (int at = 0; const auto& kind : config.BuildDatas) {
        if (kind.Group == "site") continue;
        farm.Builds.push_back({200 + at % 50 * 5, 200 + at / 50 * 5, kind.Id});
        ++at;
    }
    for (const auto& region : config.RegionDatas) farm.Regions.push_back(region.Id);
    return farm;
}

// A random request with all keys that any method reads, mostly with valid values.
class Request {
    const auto& Any(const auto& list) { return list[std::size_t(_dice.Below(0, std::ssize(list)))]; }
    bool Flip() { return _dice.Below(0, 2) == 0; }
    void Add(const char* key, std::int64_t number) {
        static const std::vector<std::int64_t> kOdd = {0, -1, 1, 1000, 1 << 30, INT64_MAX, INT64_MIN};
        _text.append(",\"").append(key).append("\":").append(std::to_string(_dice.Below(0, 40) ? number : Any(kOdd)));
    }
    void Say(const char* key, const std::string& word) { _text.append(",\"").append(key).append("\":" + Json::Quote(word)); }

    Dice& _dice;
    const Net::Static::Static& _config;
    const std::string& _method;
    std::string _text;

 public:
    Request(Dice& dice, const Net::Static::Static& config, const std::string& method, std::int64_t now)
        : _dice(dice), _config(config), _method(method), _text(R"({"cid":1,"method":")" + method + "\"") {
        _text += ",\"now\":" + std::to_string(now);
    }

    std::string Between(const Player& me, const Player& other) {
        const auto& build = *Any(me.Builds);
        Add("bid", build.Id), Say("t", build.Type);
        std::string product = Any(_config.ProductDatas).Id;
        const auto& stall = Flip() ? me.Market : me.FriendsMarket;
        const auto& others = Flip() ? other.Market : other.FriendsMarket;
        if (_method.starts_with("slots.")) {
            const auto& slot = *Any(me.Slots);
            Add("sid", slot.Id);
            for (const auto& one : me.Builds)
                if (const auto* kind = one->Id == slot.Bid ? _config.FindBuild(one->Type) : nullptr;
                    kind && !kind->Produce.empty())
                    product = Any(kind->Produce);
        } else if (_method == "mine.open") {
            Add("sid", _dice.Below(0, 40));
        } else if (const auto& row = _method == "trades.buy" ? others : stall; !row.empty()) {
            Add("sid", Any(row)->Id);
        }
        const auto& offered = me.Service.AxelProducts;
        Say("pid", _method == "slots.selectAxel" && !offered.empty() ? Any(offered) : product);
        Say("seedId", product), Say("itemType", product), Say("countId", std::to_string(_dice.Below(0, 4)));
        const bool builds = _method == "builds.buy" || _method == "builds.buyForFriend";
        Say("type", builds ? Any(_config.BuildDatas).Id : _method == "consums.upgradeStorage" ? "barn" : product);
        const std::string goods = R"({"type":")" + product + R"(","amount":)" + std::to_string(_dice.Between(-1, 9)) + "}";
        _text += ",\"consum\":" + goods + ",\"consums\":[" + goods + "]";
        Add("x", _dice.Between(40, 62)), Add("y", _dice.Between(-24, -4));
        Add("forSeq", other.ShortUid), Add("seq", Flip() ? other.ShortUid : _dice.Between(1000, 1020));
        Say("uid", Flip() ? other.Uid : "1");
        for (const char* flag : {"friendsMarket", "adv", "useTicket", "momentum", "isAds", "isCancelled", "reward", "xreward",
                                 "priceProduct", "isLocked", "isLastChance"})
            _text.append(",\"").append(flag).append(Flip() ? "\":true" : "\":false");
        const auto* data = _config.FindProduct(product);
        const std::int64_t amount = _dice.Between(1, 10);
        Add("amount", amount);
        if (_method == "trades.sell")
            Add("price", amount * (data ? data->CoinsPrice : 1) * _dice.Between(5, 20) / 10);
        else
            _text += Flip() ? R"(,"price":true)" : "";
        if (!me.Orders.empty()) Add("oid", Any(me.Orders)->Id);
        Add("slot", _dice.Below(0, 8)), Add("order", _dice.Below(0, 12)), Add("optionIndex", _dice.Below(0, 4));
        Add("offerId", _dice.Below(0, 5)), Add("stage", _dice.Below(0, 10)), Add("day", _dice.Below(0, 3));
        Add("delta", _dice.Below(0, 10000)), Add("mid", _dice.Below(0, 60));
        Say("tid", std::to_string(_dice.Below(1, 9) * 10 + _dice.Below(1, 5)));
        Say("rid", Any(_config.RegionDatas).Id), Say("aid", Any(_config.AchievDatas).Id);
        Say("chainTaskId", Any(_config.ChainTaskDatas).Id), Say("vegetableType", Any(_config.VegetableDatas).Id);
        if (!me.GiftMails.empty()) Say("giftMailId", Any(me.GiftMails)->Id);
        if (const auto& won = me.Vegetables->RatingRewards; !won.empty()) _text += ",\"rewardIdList\":[\"" + Any(won).Id + "\"]";
        return _text + "}";
    }
};

// Counts all goods of the players, including those at their stalls.
std::map<std::string, std::int64_t> Count(const std::vector<std::shared_ptr<Player>>& players) {
    std::map<std::string, std::int64_t> all;
    for (const auto& player : players) {
        for (const auto& [type, amount] : player->Consums) {
            EXPECT_GE(amount, 0) << type;
            all[type] += amount;
        }
        for (const auto& stall : {player->Market, player->FriendsMarket})
            for (const auto& slot : stall)
                if (slot->Consum)
                    all[slot->Name.empty() ? slot->Consum->Type : "coins"] +=
                        slot->Name.empty() ? slot->Consum->Amount : slot->Price->Amount;
    }
    return all;
}

}  // namespace

// THEFTS=100000 LEVEL=2 SEED=3 also prints the goods that each method has brought in the second half of the test. By then the
// players have got everything that they can get only once, and nothing grows. So if a method still brings goods for nothing, look
// for a mistake in it. DATE=2100-01-10T23:59 SKIP=52 begins shortly before midnight, where there have been faults.
TEST(Thief, BreaksNothingWhileTheClockStands) {
    const auto told = [](const char* name, const char* otherwise) {
        return std::string(std::getenv(name) ? std::getenv(name) : otherwise);
    };
    const int thefts = std::stoi(told("THEFTS", "2000"));
    Dice dice(std::stoull(told("SEED", "7")));
    const Server::Content game(ContentFolder());
    const auto& config = game.Of({}).Config();
    const FarmContent content(RichFarm(config, std::stoll(told("LEVEL", "20"))), true);
    GameServer server({.Content = content.Path, .Key = "key", .Speed = 0, .Date = told("DATE", "2100-01-10T08:00"), .Seed = 5});
    server.SkipTime(std::stoll(told("SKIP", "0")));
    const std::string logins[] = {"gen_0123456789abcdef", "gen_fedcba9876543210"}, sessions[] = {"1234567890", "1234567891"};
    Playmate thieves[] = {{server, sessions[0]}, {server, sessions[1]}};
    for (int i = 0; i < 2; ++i) thieves[i].LogIn(logins[i], "key");
    const auto look = [&] { return std::vector{server.PlayerOf(logins[0]), server.PlayerOf(logins[1])}; };
    auto players = look();
    auto before = Count(players);
    std::map<std::string, std::map<std::string, std::int64_t>> gains;
    const auto methods = AllMethods();
    for (int i = 0; i < thefts; ++i) {
        const std::size_t me = std::size_t(i % 2);
        const std::string method = methods[std::size_t(dice.Below(0, std::ssize(methods)))];
        Requests::BaseData pack{.Rid = 1000 + i, .Sid = sessions[me]};
        pack.Pack.push_back({Request(dice, config, method, server.Now()).Between(*players[me], *players[1 - me])});
        const auto answer = thieves[me].PostText(ToJson(pack));
        ASSERT_EQ(answer.status, 200) << pack.Pack[0].Text;
        if (answer.error.Code >= 0) continue;
        players = look();
        auto after = Count(players);
        for (const auto& [type, amount] : after)
            if (i > thefts / 2 && amount != before[type]) gains[method][type] += amount - before[type];
        before = std::move(after);
    }
    EXPECT_EQ(LoggedFaults(), 0);
    if (!std::getenv("THEFTS")) return;
    for (const auto& [method, goods] : gains) {
        std::printf("%s:", method.c_str());
        for (const auto& [type, amount] : goods) std::printf(" %s %+lld", type.c_str(), static_cast<long long>(amount));
        std::printf("\n");
    }
}
