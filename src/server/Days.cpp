#include "server/Days.h"

#include "records/Errors.h"
#include "records/Progress.h"
#include "records/Social.h"
#include "rules/Buffs.h"
#include "rules/ChainTasks.h"
#include "rules/Constants.h"
#include "rules/Daily.h"
#include "rules/Days.h"
#include "rules/Expeditions.h"
#include "rules/Inventory.h"
#include "rules/Lighthouse.h"
#include "rules/LuckyCoin.h"
#include "rules/Mine.h"
#include "rules/Orders.h"
#include "rules/PiggyBank.h"
#include "rules/Rewards.h"
#include "rules/Sales.h"
#include "rules/Seasons.h"
#include "server/Friendships.h"
#include "server/Greenhouses.h"
#include "server/Letters.h"

namespace Server {

namespace Days {

using namespace ProjectUtils;

namespace {

// 0 is Sunday.
std::int64_t WeekDay(std::int64_t seconds) { return (seconds / kDay + 4) % 7; }

void StartDay(World& world, Account& account, OwnFarm& farm) {
    account.Day = GetDayBegin(world.clock.Now());
    ::Days::Start(farm);
    DailyBonusUtils::StartDay(farm);
    if (Rewards::HasTheater(farm)) SetPlayerCustomLong(farm, Custom::TheaterGiftSlot, WeekDay(account.Day));
}

// Ends a season that the tables no longer have, because no other can begin before. The game cannot show its end, so the
// player gets the open rewards by mail.
void LeaveLostSeason(World& world, OwnFarm& farm) {
    if (!farm.player.Season || SeasonUtils::GetSeasonDataById(farm, farm.player.Season->Id)) return;
    Net::AuthResponse::GiftMail letter;
    letter.ExpirationTimer = Letters::Lasting(world);
    for (const auto& owed : SeasonUtils::CalcRewards(farm))
        if (Letters::CanBring(farm.config, owed.Reward.Type))
            letter.GiftMailRewards.push_back({.ShortUid = -1, .Gift = owed.Reward});
    if (!letter.GiftMailRewards.empty()) Letters::Send(world, farm.player.ShortUid, std::move(letter));
    BuffUtils::ClearSeasonBuffs(farm);
    farm.player.Season = nullptr;
}

// Removes offers of goods that the tables no longer have.
void WithdrawOffers(OwnFarm& farm) {
    const auto isLost = [&](std::string_view goods) { return !Letters::CanBring(farm.config, goods); };
    std::erase_if(farm.player.Service.AxelProducts, isLost);  // of the catalyst
    std::erase_if(farm.player.NyMarket, [&](const auto& offer) { return isLost(offer->Consum.Type); });
}

}  // namespace

void LogIn(World& world, Account& account, std::int64_t now) {
    // Times in the future are damaged, for example by a flipped bit. Until then nothing would grow and no new day would
    // start.
    for (std::int64_t* time : {&account.LastNow, &account.Day})
        if (*time > now + kDay) *time = now;
    auto& service = account.Player.Service;
    const bool first = service.NumVisits++ == 0;
    service.LastVisit = first ? service.InstallTime : service.TimeVisits;
    service.TimeVisits = first ? now + 1 : now;  // +1, so that LastVisit is InstallTime only at the first visit
    Effects effects;
    OwnFarm farm{account.Player, world.ConfigOf(account), now, effects};
    if (!first) Greenhouses::ComeBack(world, farm, account.LastNow);
    account.LastNow = std::max(account.LastNow, now);
    if (account.Day < GetDayBegin(now)) {
        StartDay(world, account, farm);
        Friendships::AddRequestFromNeighbour(world, account);
    }
    Inventory::Recount(farm);
    DailyBonusUtils::StartFirstCalendar(farm);
    auto& chainLevel = farm.player.ChainTasks->MinLevel;
    chainLevel = std::max<std::int64_t>(0, chainLevel);
    ChainTaskUtils::Update(farm);
    LeaveLostSeason(world, farm);
    SeasonUtils::UpdateToLevel(farm);
    WithdrawOffers(farm);
    Letters::MarkTold(world, farm);
    OrderUtils::UpdateAtLogin(farm, world.dice);
    SaleUtils::Renew(farm, world.dice);
    MineUtils::UpdateAtLogin(farm, world.dice);
    ExpeditionUtils::UpdateAtLogin(farm, world.dice);
    LighthouseUtils::UpdateAtLogin(farm, world.dice);
    PiggyBankUtils::UpdateAtLogin(farm, world.dice);
    LuckyCoinUtils::End(farm, false);
    LuckyCoinUtils::Renew(farm, world.dice);
}

Refusal Start(World& world, Account& account, OwnFarm& farm, Requests::PlayerUpdateCountersAndTimersResponse& news) {
    const std::int64_t now = world.clock.Now();
    news.Correction = GetDayBegin(now) + kDay - now;
    if (account.Day >= GetDayBegin(now)) return {ErrorConsts::Player::DAY_NOT_CHANGED, ToJson(news)};
    StartDay(world, account, farm);
    if (Friendships::AddRequestFromNeighbour(world, account)) world.Push(farm.player.ShortUid, "incomingFriendRequest");
    news.DailyBonus = *farm.player.DailyBonus;
    news.TheaterGiftSlot = static_cast<std::uint8_t>(GetPlayerCustomLong(farm.player, Custom::TheaterGiftSlot));
    return {};
}

}  // namespace Days

}  // namespace Server
