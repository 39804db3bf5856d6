#pragma once

#include "base/Boxed.h"
#include "base/RawJson.h"
#include "records/Consum.h"

struct FieldList;

namespace Net::AuthResponse {

// The domains' own headers tell more of these.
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

// What the server counts about the player.
struct Service {
    std::int64_t DayTimer = 0;
    bool Music = false;
    bool Sound = false;
    std::int64_t NumVisits = 0;
    std::int64_t TimeVisits = 0;
    std::int64_t InstallTime = 0;
    RawJson RefPlace;
    RawJson RefId;
    std::int64_t IndexId = 0;  // the last id handed out; client and server count alike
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
    std::int64_t ExpeditionTime = 0;  // hours of the longest one
    std::vector<std::string> SoldProducts;
    std::vector<std::string> PurchasedProducts;
    std::int64_t MineSlotCollected = 0;     // most cells opened in one run
    std::vector<double> LastBankPurchases;  // oldest first, at most five
    double MedianPayment = 0;
    std::vector<std::string> LastCompletedOrderProducts;
    std::vector<std::string> LastRemovedOrderProducts;
    std::vector<std::string> AxelProducts;  // what the catalyst offers to accelerate
    std::string XsollaToken;
    bool ClearStaticData = false;
    bool ClearPlayerData = false;
    Dictionary<std::int32_t> BankPurchases;  // times a pack was bought, by store id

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

// Everything that is kept of a player: the own farm, or a friend's during a visit.
struct Player {
    std::string Id;
    std::string Group;  // of the configuration
    std::string Uid;    // public; never the id used to log in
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
    std::vector<std::string> Oneoff;  // completed tutorial steps, and "sale;" + id of sales bought
    Dictionary<RawJson> Custom;       // counters, timers and flags by name (records/Custom.h)
    bool Online = false;
    Boxed<Net::AuthResponse::Mine> Mine;
    std::string Name;
    Boxed<Net::AuthResponse::Sales> Sales;
    std::vector<std::string> Trades;
    Boxed<Net::AuthResponse::Expedition> Expedition;
    bool IsDeveloper = false;
    Dictionary<std::int64_t> Axels;  // by product, until when it is accelerated
    SharedList<Net::AuthResponse::NyMarket> NyMarket;
    std::vector<AdvGift> AdvGifts;
    std::int64_t ShortUid = 0;  // by which other players know this one
    Boxed<Net::AuthResponse::Friends> Friends;
    SharedList<GiftMail> GiftMails;
    Boxed<Net::AuthResponse::DailyRating> DailyRating;
    Dictionary<std::int64_t> Drops;  // amounts received as rewards so far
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
    std::int64_t Time = 0;  // of the server
    std::string About;
    std::string Cache;  // tag of the configuration to use

    friend void Describe(auto& f, AuthResponse& r) { f("player", r.Player)("time", r.Time)("about", r.About)("cache", r.Cache); }
};

}  // namespace Net::AuthResponse
