#include "records/AppStore.h"
#include "records/Progress.h"
#include "records/Shop.h"
#include "records/requests/Shop.h"
#include "records/static/Progress.h"
#include "rules/Days.h"
#include "rules/LuckyCoin.h"
#include "rules/Messages.h"
#include "rules/Purchases.h"
#include "rules/Seasons.h"
#include "server/Chat.h"
#include "server/Letters.h"
#include "server/handlers/Handlers.h"

namespace Server {

namespace {

// Sends the season's pass to a friend by mail. It is valid as soon as the friend's game has been told of the letter.
Refusal SendPass(Call& call, std::int64_t seq) {
    const auto& player = call.farm.player;
    const auto* season = SeasonUtils::GetActiveSeasonData(call.farm);
    const Account* other = season && seq != player.ShortUid ? call.world.Find(seq) : nullptr;
    if (!other || Letters::HasSeasonPass(call.world, other->Player, season->Id)) return AppStore::kNotAccepted;
    Net::AuthResponse::GiftMail letter;
    letter.Type = "seasonGift";
    letter.Time = call.world.clock.Now();
    letter.MessageKey = "giftMail.messages.gotSeason";
    letter.ExpirationTimer = Letters::Lasting(call.world);
    letter.GiftMailRewards = {Letters::From(player, {}, season->Id)};
    Letters::Send(call.world, seq, std::move(letter));
    Chat::Send(call.world, player.ShortUid, {.Consum = {}, .Sticker = std::string(MessageUtils::kSeasonGift)});
    return {};
}

// Whether this is a season's pass that the player has already, perhaps in a letter that the game hasn't been told of.
bool HasPass(Call& call, std::string_view storeId) {
    const auto& season = call.farm.player.Season;
    const bool isPass =
        storeId == SeasonUtils::BANK_DATA_SEASON_PASS || storeId == SeasonUtils::BANK_DATA_SEASON_PASS_PLUS_LEVELS;
    return isPass && season && Letters::HasSeasonPass(call.world, call.farm.player, season->Id);
}

// Delivers the goods of a purchase, if the store knows its token. Each token works once, for the first player who sends it.
Refusal Buy(Call& call, const Requests::PlayerPurchaseIAP& request) {
    OwnFarm& farm = call.farm;
    const auto& receipt = request.Receipt;
    const auto paid = call.world.store.Find(receipt.PurchaseToken);
    if (!paid || paid->ProductId != receipt.ProductId || paid->PackageName != receipt.PackageName) return AppStore::kNotAccepted;
    if (!call.world.sql.Query("SELECT token FROM delivered WHERE token = $1", {receipt.PurchaseToken}).empty())
        return AppStore::kDeliveredBefore;
    if (!Purchases::MayDeliver(farm, paid->ProductId) || HasPass(call, paid->ProductId)) return AppStore::kNotAccepted;
    if (paid->ProductId == SeasonUtils::BANK_DATA_SEASON_GIFT)
        if (Refusal refusal = SendPass(call, request.ForSeq)) return refusal;
    if (!call.world.sql.Do("INSERT INTO delivered (token, day) VALUES ($1, $2) ON CONFLICT (token) DO NOTHING",
                           {receipt.PurchaseToken, ProjectUtils::GetDayBegin(farm.now)}))
        return AppStore::kDeliveredBefore;
    // DeleteVisitors must not delete a player who has paid.
    call.world.sql.Later("UPDATE player SET since = 0 WHERE seq = $1", {farm.player.ShortUid});
    const bool withCoin = LuckyCoinUtils::Multiplies(farm, request.CoinOfLuckId, paid->ProductId, paid->PaidAt());
    Actions::PayOut(farm, {}, Purchases::Deliver(farm, paid->ProductId, withCoin));
    return {};
}

// Purchases on web pages instead of in the app store. This server knows no such pages, so it accepts none.
template <class Request>
Refusal BuyOnPage(Call&, const Request&) {
    return AppStore::kNotAccepted;
}

constexpr Handler kHandlers[] = {
    On<Buy>,
    On<BuyOnPage<Requests::PlayerPurchaseConnector>>,
    On<BuyOnPage<Requests::PlayerPurchaseFBIAP>>,
    On<BuyOnPage<Requests::PlayerPurchaseYAIAP>>,
};

}  // namespace

std::span<const Handler> PaymentHandlers() { return kHandlers; }

}  // namespace Server
