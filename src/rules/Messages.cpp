#include "rules/Messages.h"

#include <algorithm>
#include <cmath>

#include "records/Player.h"
#include "records/Progress.h"
#include "records/Social.h"
#include "records/static/Farm.h"
#include "rules/Constants.h"
#include "rules/Inventory.h"
#include "rules/Tickets.h"

namespace MessageUtils {

using namespace ProjectUtils;

bool MayChat(const Farm& farm) { return farm.player.Level >= GetConstInt(farm, "friendsChatMinLevel"); }

bool MayBeRequested(const Farm& farm, const Net::Static::ProductData& product) {
    return product.Delivery && product.NeedLevel <= farm.player.Level && Inventory::StorageOf(farm.config, product.Id);
}

std::int64_t GetRequestAmount(const Farm& farm, const Net::Static::ProductData& product) {
    constexpr float kMost = 1000;  // an upper limit against mistakes in the configuration
    const auto price = float(GetConstInt(farm, "maxDeliveryPrice"));
    const auto part = float(GetConstDouble(farm, "friendsChatAskFactor") * double(product.XpPrice));
    return part > 0 ? std::int64_t(std::clamp(std::ceil(price / part), 1.f, kMost)) : 1;
}

bool IsRequestFree(const Farm& farm) { return farm.now >= GetPlayerCustomLong(farm.player, Custom::ChatRequestMessagesTimer); }

Net::AuthResponse::Consum GetRequestPrice(const Farm& farm, bool useTicket) {
    if (useTicket) return {std::string(TicketUtils::TicketChat), 1};
    return {"ruby", GetConstLong(farm, "chatRequestPrice")};
}

void StartRequestInterval(OwnFarm& farm) {
    SetPlayerCustomLong(farm, Custom::ChatRequestMessagesTimer, farm.now + GetConstLong(farm, "chatRequestMessagesInterval"));
}

bool MaySendSticker(const Farm& farm) { return farm.now >= GetPlayerCustomLong(farm.player, Custom::ChatStickerMessagesTimer); }

void StartStickerInterval(OwnFarm& farm) {
    SetPlayerCustomLong(farm, Custom::ChatStickerMessagesTimer, farm.now + GetConstLong(farm, "chatStickerMessagesInterval"));
}

Net::AuthResponse::Consum GetSharePoints(const Net::Static::ProductData& product) { return {"sharePoints", product.CoinsPrice}; }

EGiftMailState GetState(const Net::AuthResponse::GiftMail& letter) {
    using enum EGiftMailState;
    if (letter.Type == "decorGift") return DECOR_GIFT;
    if (letter.Type == "vegLocalReward") return VEG_LOCAL_REWARD;
    if (letter.Type == "vegSeasonReward") return VEG_SEASON_REWARD;
    if (letter.Type != "seasonGift" || letter.GiftMailRewards.empty()) return DEFAULT;
    const auto& first = letter.GiftMailRewards.front();
    if (first.Gift) return first.Gift->Type == "season_pass_gift_ticket" ? SEASON_PASS_TICKET : DEFAULT;
    return first.SeasonId.empty() ? DEFAULT : SEASON_PASS_GIFT;
}

bool IsFromMakers(const Net::AuthResponse::GiftMail& letter) {
    return std::ranges::any_of(letter.GiftMailRewards, [](const auto& reward) { return reward.ShortUid == -1; });
}

std::vector<Net::AuthResponse::Consum> GetGoods(const Net::AuthResponse::GiftMail& letter) {
    std::vector<Net::AuthResponse::Consum> goods;
    for (const auto& reward : letter.GiftMailRewards)
        if (reward.Gift && !reward.Gift->Type.empty() && reward.Gift->Amount > 0) Inventory::AddTo(goods, *reward.Gift);
    return goods;
}

void TakeSeasonPass(OwnFarm& farm, const std::string& season) {
    if (auto& mine = farm.player.Season; mine && mine->Id == season)
        mine->SeasonPass = true;
    else
        SetPlayerCustomObject(farm, Custom::SeasonGift, RawJson::Of(std::string_view(season)));
}

}  // namespace MessageUtils
