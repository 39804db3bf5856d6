#pragma once

#include "base/Boxed.h"
#include "base/RawJson.h"
#include "records/Consum.h"

struct FieldList;

namespace Net::AuthResponse {

// Forward declarations. Include a record's own header to access its members.
struct Achiev;
struct AdvGift;
struct Buff;
struct Build;
struct ChainTasks;
struct DailyBonus;
struct DailyRating;
struct Expedition;
struct Friends;
struct GiftMail;
struct Lighthouse;
struct Market;
struct Mine;
struct NyMarket;
struct Order;
struct PiggyBank;
struct PlayerSlot;
struct RegionPrepaid;
struct Sales;
struct Season;
struct Vegetables;

// Counters and settings of the player's account.
struct Service {
    std::int64_t DayTimer = 0;
    bool Music = false;
    bool Sound = false;
    std::int64_t NumVisits = 0;
    std::int64_t TimeVisits = 0;
    std::int64_t InstallTime = 0;
    RawJson RefPlace;
    RawJson RefId;
    std::int64_t IndexId = 0;  // the last id assigned (see NextId in rules/PlayerIds.h)
    std::int64_t Seed = 0;
    std::int64_t SeedId = 0;
    std::int64_t LastVisit = 0;  // equals InstallTime on the first visit
    std::int64_t Days = 0;
    std::int64_t LastExit = 0;
    bool SyncError = false;
    std::string Lang;
    std::int64_t VisitDay = 0;
    std::int64_t VisitDayCount = 0;
    std::int64_t LastVideo = 0;
    std::int64_t CountVideo = 0;
    std::int64_t ExpeditionTime = 0;  // hours of the longest voyage so far
    std::vector<std::string> SoldProducts;
    std::vector<std::string> PurchasedProducts;
    std::int64_t MineSlotCollected = 0;     // the most cells opened in one dig
    std::vector<double> LastBankPurchases;  // oldest first, at most five
    double MedianPayment = 0;
    std::vector<std::string> LastCompletedOrderProducts;
    std::vector<std::string> LastRemovedOrderProducts;
    std::vector<std::string> AxelProducts;  // the products that the catalyst offers
    std::string XsollaToken;
    bool ClearStaticData = false;
    bool ClearPlayerData = false;
    Dictionary<std::int32_t> BankPurchases;  // how often each pack was bought, by its id in the store

    friend void Describe(auto& f, Service& r) {
        f("dayTimer", r.DayTimer)("music", r.Music)("sound", r.Sound)("numVisits", r.NumVisits)("timeVisits", r.TimeVisits);
        f("installTime", r.InstallTime)("refPlace", r.RefPlace)("refId", r.RefId)("indexId", r.IndexId)("seed", r.Seed);
        f("seedId", r.SeedId)("lastVisit", r.LastVisit)("days", r.Days)("lastExit", r.LastExit)("sync_error", r.SyncError);
        f("lang", r.Lang)("visitDay", r.VisitDay)("visitDayCount", r.VisitDayCount)("lastVideo", r.LastVideo);
        f("countVideo", r.CountVideo)("expeditionTime", r.ExpeditionTime)("soldProducts", r.SoldProducts);
        f("purchasedProducts", r.PurchasedProducts)("mineSlotCollected", r.MineSlotCollected);
        f("lastBankPurchases", r.LastBankPurchases)("medianPayment", r.MedianPayment);
        f("lastCompletedOrderProducts", r.LastCompletedOrderProducts)("lastRemovedOrderProducts", r.LastRemovedOrderProducts);
        f("axelProducts", r.AxelProducts)("xsollaToken", r.XsollaToken)("clearStaticData", r.ClearStaticData);
        f("clearPlayerData", r.ClearPlayerData)("bankPurchases", r.BankPurchases);
    }
};

// A player's complete record: the player's own, or a friend's during a visit.
struct Player {
    std::string Id;
    std::string Group;  // the group of players; each can have its own configuration
    std::string Uid;    // public, like "p27"; never the id that is used to log in
    std::string FBId;
    std::int64_t Level = 0;
    std::string Country;
    Dictionary<std::int64_t> Consums;
    Net::AuthResponse::Service Service;
    std::vector<Achiev> Achievs;
    SharedList<PlayerSlot> Slots;
    std::vector<std::string> Regions;
    Dictionary<RegionPrepaid> RegionsPrepaid;
    SharedList<Order> Orders;
    std::vector<RawJson> Produce;
    SharedList<Build> Builds;
    SharedList<Net::AuthResponse::Market> Market;
    SharedList<Net::AuthResponse::Market> FriendsMarket;
    std::vector<std::string> Oneoff;  // completed steps of the guide, and "sale;" + id for offers that were bought
    Dictionary<RawJson> Custom;       // counters, timers and flags (records/Custom.h)
    bool Online = false;
    Boxed<Net::AuthResponse::Mine> Mine;
    std::string Name;
    Boxed<Net::AuthResponse::Sales> Sales;
    std::vector<std::string> Trades;
    Boxed<Net::AuthResponse::Expedition> Expedition;
    bool IsDeveloper = false;
    Dictionary<std::int64_t> Axels;  // until when the catalyst accelerates each product
    SharedList<Net::AuthResponse::NyMarket> NyMarket;
    std::vector<AdvGift> AdvGifts;
    std::int64_t ShortUid = 0;  // the id that other players see
    Boxed<Net::AuthResponse::Friends> Friends;
    SharedList<GiftMail> GiftMails;
    Boxed<Net::AuthResponse::DailyRating> DailyRating;
    Dictionary<std::int64_t> Drops;  // how much of each type the player has received as rewards
    bool Paying = false;
    Boxed<Net::AuthResponse::Lighthouse> Lighthouse;
    std::shared_ptr<Net::AuthResponse::Season> Season;
    SharedList<Buff> Buffs;
    Boxed<Net::AuthResponse::ChainTasks> ChainTasks;
    Boxed<Net::AuthResponse::PiggyBank> PiggyBank;
    Boxed<Net::AuthResponse::Vegetables> Vegetables;
    Boxed<Net::AuthResponse::DailyBonus> DailyBonus;

    Player();
    Player(const Player&);
    Player(Player&&);
    Player& operator=(const Player&);
    Player& operator=(Player&&);
    ~Player();

    friend void Describe(auto& f, Player& r) {
        f("_id", r.Id)("group", r.Group)("uid", r.Uid)("fb_id", r.FBId)("level", r.Level)("country", r.Country);
        f("consums", r.Consums)("service", r.Service)("achievs", r.Achievs)("slots", r.Slots)("regions", r.Regions);
        f("regionsPrepaid", r.RegionsPrepaid)("orders", r.Orders)("produce", r.Produce)("builds", r.Builds)("market", r.Market);
        f("friendsMarket", r.FriendsMarket)("oneoff", r.Oneoff)("custom", r.Custom)("online", r.Online)("mine", r.Mine);
        f("name", r.Name)("sales", r.Sales)("trades", r.Trades)("expedition", r.Expedition)("isDeveloper", r.IsDeveloper);
        f("axels", r.Axels)("nyMarket", r.NyMarket)("advGift", r.AdvGifts)("seq", r.ShortUid)("friends", r.Friends);
        f("giftMails", r.GiftMails)("dailyRatings", r.DailyRating)("drops", r.Drops)("paying", r.Paying);
        f("lighthouse", r.Lighthouse)("season", r.Season)("buffs", r.Buffs)("chainTasks", r.ChainTasks);
        f("piggybank", r.PiggyBank)("vegetables", r.Vegetables)("dailyBonus", r.DailyBonus);
    }
};

const FieldList& FieldsOf(const Player*);

// The reply to a login.
struct AuthResponse {
    std::shared_ptr<Net::AuthResponse::Player> Player;
    std::int64_t Time = 0;  // the server's time
    std::string About;
    std::string Cache;  // the version tag of the configuration to use

    friend void Describe(auto& f, AuthResponse& r) { f("player", r.Player)("time", r.Time)("about", r.About)("cache", r.Cache); }
};

}  // namespace Net::AuthResponse
