#include "server/Neighbours.h"

#include <algorithm>
#include <map>
#include <optional>
#include <vector>

#include "base/EnumerableEx.h"
#include "records/Buildings.h"
#include "records/Slots.h"
#include "records/Social.h"
#include "records/static/Farm.h"
#include "rules/Constants.h"
#include "rules/Kinds.h"
#include "rules/Messages.h"
#include "rules/Placing.h"
#include "rules/Replacement.h"
#include "server/Chat.h"
#include "server/Letters.h"
#include "server/Stalls.h"

namespace Server {

namespace Neighbours {

using Net::Static::BuildData;

namespace {

// A free cell near another decoration.
std::optional<Placing::Tile> FindPlace(World& world, const Farm& farm, const BuildData& kind) {
    constexpr int kTries = 80, kNear = 3;
    const auto& builds = farm.player.Builds;
    for (int i = 0; i < kTries && !builds.empty(); ++i) {
        const auto& beside = *EnumerableEx::PickRandom(builds, world.dice);
        const BuildData* other = farm.config.FindBuild(beside.Type);
        if (!other || !Kinds::Of(*other).CanBeStored) continue;
        const Placing::Tile place{beside.X + world.dice.Between(-kNear, kNear), beside.Y + world.dice.Between(-kNear, kNear)};
        if (!Placing::MayStand(farm, kind, place.x, place.y)) return place;
    }
    return {};
}

// Places a decoration. If there are many already, the oldest one goes, so that players cannot fill up the farm with gifts.
void PutUp(World& world, OwnFarm& farm, const BuildData* kind) {
    constexpr std::int64_t kNewest = 40;
    const auto place = kind && Kinds::Of(*kind).CanBeStored ? FindPlace(world, farm, *kind) : std::nullopt;
    if (!place) return;
    const auto& builds = farm.player.Builds;
    std::int64_t own = ProjectUtils::GetPlayerCustomLong(farm.player, Custom::BuildsAtFirst);
    if (own == 0) ProjectUtils::SetPlayerCustomLong(farm, Custom::BuildsAtFirst, own = std::ssize(builds));
    if (std::ssize(builds) >= own + kNewest) Replacement::Remove(farm, builds[std::size_t(own)]);
    Replacement::Create(farm, kind->Id, place->x, place->y);
}

void Unpack(World& world, OwnFarm& farm) {
    for (const auto& letter : Letters::Of(world, farm.player)) {
        for (const auto& gift : MessageUtils::GetGoods(*letter))
            for (std::int64_t i = 0; i < gift.Amount; ++i) PutUp(world, farm, farm.config.FindBuild(gift.Type));
        Letters::Take(world, farm.player, letter->Id);
    }
}

void Decorate(World& world, OwnFarm& farm) {
    constexpr std::int64_t kOnceIn = 16;  // hours
    if (world.dice.Below(0, kOnceIn) != 0) return;
    std::vector<const BuildData*> kinds;
    for (const BuildData& kind : farm.config.BuildDatas)
        if (kind.Giftable && kind.Salable && kind.SeasonId.empty() && !kind.Prices.empty() &&
            kind.Prices.front().Level <= farm.player.Level)
            kinds.push_back(&kind);
    if (!kinds.empty()) PutUp(world, farm, EnumerableEx::PickRandom(kinds, world.dice));
}

// How many messages the neighbours should have written since their last one, but at most kMost.
std::int64_t MissingMessages(World& world, const SqlNumbers& all, std::int64_t each) {
    constexpr std::int64_t kMost = 12;
    const auto last =
        world.sql.Query("SELECT until FROM message WHERE id = (SELECT max(id) FROM message WHERE seq IN LIST $1)", {all});
    return last.empty() ? 1 : std::clamp<std::int64_t>((world.clock.Now() - last[0].Number(0) + Chat::kLasts) / each, 1, kMost);
}

void SaySomething(World& world, const SqlNumbers& all) {
    const Account* speaker = all.empty() ? nullptr : world.Find(EnumerableEx::PickRandom(all, world.dice));
    if (!speaker) return;
    Net::ChatMessage::Message message;
    Effects effects;
    const Farm farm{speaker->Player, world.ConfigOf(*speaker), world.clock.Now(), effects};
    std::vector<const Net::Static::ProductData*> wanted;
    for (const auto& product : farm.config.ProductDatas)
        if (MessageUtils::MayBeRequested(farm, product)) wanted.push_back(&product);
    constexpr int kStickers = 7;
    if (wanted.empty() || world.dice.Below(0, 3) == 0)
        message.Sticker = "sticker_" + std::to_string(world.dice.Between(1, kStickers));
    else
        message.Consum = {EnumerableEx::PickRandom(wanted, world.dice)->Id, world.dice.Between(1, 5), 0};
    Chat::Send(world, speaker->Player.ShortUid, message);
}

}  // namespace

bool Is(World& world, std::int64_t seq) {
    return !world.sql.Query("SELECT 1 FROM player WHERE seq = $1 AND neighbour = 1", {seq}).empty();
}

SqlNumbers All(World& world) {
    SqlNumbers all;
    for (const SqlRow& row : world.sql.Query("SELECT seq FROM player WHERE neighbour = 1 ORDER BY seq"))
        all.push_back(row.Number(0));
    return all;
}

void Sow(Net::AuthResponse::Player& shown, std::int64_t now) {
    constexpr std::int64_t kHarvest = 240;  // seconds until a ripe crop is harvested
    for (auto& slot : shown.Slots) {
        if (slot->Pid.empty() || slot->Duration <= 0 || slot->StartTime + slot->Duration > now) continue;
        slot = std::make_shared<Net::AuthResponse::PlayerSlot>(*slot);
        slot->StartTime = now - (now + slot->Bid * 7) % (slot->Duration + kHarvest);
    }
}

void Talk(World& world) {
    // Neighbours help friends who have asked: one unit every kEach seconds, also for the time in which no server was running.
    constexpr std::int64_t kEach = 600;  // seconds
    std::map<std::int64_t, std::vector<std::int64_t>> helpers;
    for (const SqlRow& row :
         world.sql.Query("SELECT m.id, f.other FROM message m JOIN friend f ON f.seq = m.seq JOIN player p ON p.seq = f.other "
                         "WHERE m.remaining > 0 AND p.neighbour = 1 ORDER BY m.id LIMIT 2000"))
        helpers[row.Number(0)].push_back(row.Number(1));
    for (const auto& [id, neighbours] : helpers) {
        const auto request = Chat::Find(world, id, true);
        if (!request) continue;
        const std::int64_t due = (world.clock.Now() - request->Expire + Chat::kLasts) / kEach;
        for (std::int64_t given = request->Message.Consum->SharedAmount; given == 0 || given < due; ++given) {
            const Account* helper = world.Find(EnumerableEx::PickRandom(neighbours, world.dice));
            if (!helper || !Chat::GiveOne(world, *request, helper->Player).value_or(0)) break;
        }
    }

    const SqlNumbers all = All(world);
    for (std::int64_t due = MissingMessages(world, all, kEach); due > 0; --due) SaySomething(world, all);
}

void Sell(World& world) {
    constexpr std::int64_t kHour = 3600;
    const std::int64_t now = world.clock.Now();
    for (const std::int64_t seq : All(world)) {
        const Account* neighbour = world.Find(seq);
        if (!neighbour) continue;
        world.sql.Do("DELETE FROM offer WHERE seller = $1 AND (buyer <> 0 OR until <= $2)", {seq, now});
        bool onRadio = false;
        for (const auto& stock : neighbour->Player.Market) {
            if (!stock->Consum || !stock->Price) continue;
            const std::int64_t all = stock->Consum->Amount, amount = world.dice.Between(1, all);
            world.sql.Do(
                "INSERT INTO offer (seller, slot, type, amount, price, since, until, radio, buyer) "
                "VALUES ($1, $2, $3, $4, $5, $6, $7, $8, 0) ON CONFLICT (seller, slot) DO NOTHING",
                {seq, stock->Id, stock->Consum->Type, amount, std::max<std::int64_t>(1, stock->Price->Amount * amount / all), now,
                 now + world.dice.Between(6, 24) * kHour, onRadio ? 1 : 0});
            onRadio = !onRadio;
        }
    }
}

void Buy(World& world) {
    constexpr std::int64_t kLooksAfter = 60;  // seconds in which only players can buy
    const SqlNumbers all = All(world);
    const auto& config = world.content.Of(Content::kEverybody).Config();
    const std::int64_t now = world.clock.Now();
    for (const SqlRow& row : world.sql.Query(
             "SELECT o.seller, o.slot, o.type, o.amount, o.price, o.radio, (SELECT max(f.other) FROM friend f JOIN player n "
             "ON n.seq = f.other WHERE f.seq = o.seller AND n.neighbour = 1) "
             "FROM offer o JOIN player p ON p.seq = o.seller WHERE o.buyer = 0 AND o.until > $1 AND o.since <= $2 "
             "AND p.neighbour = 0 ORDER BY o.until LIMIT 1000",
             {now, now - kLooksAfter})) {
        const auto* product = config.FindProduct(row.Text(2));
        const std::int64_t worth = product ? product->CoinsPrice * row.Number(3) : 0;
        if (row.Number(4) > worth || all.empty() || world.dice.Below(0, 3) != 0) continue;
        const bool onRadio = row.Number(5) != 0;
        const Account* buyer = world.Find(onRadio ? EnumerableEx::PickRandom(all, world.dice) : row.Number(6));
        const Stalls::Sale sale{row.Number(0), row.Number(1), {row.Text(2), row.Number(3)}, {"coins", row.Number(4)}};
        if (buyer) Stalls::Buy(world, sale, buyer->Player.ShortUid, buyer->Player.Name);
    }
}

void Build(World& world) {
    for (const std::int64_t seq : All(world)) {
        Account* neighbour = world.Change(seq);
        if (!neighbour) continue;
        Effects effects;
        OwnFarm farm{neighbour->Player, world.ConfigOf(*neighbour), world.clock.Now(), effects};
        Unpack(world, farm);
        Decorate(world, farm);
    }
}

}  // namespace Neighbours

}  // namespace Server
