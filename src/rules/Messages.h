#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

namespace Net::AuthResponse {
struct GiftMail;
}

// The friends' chat with its requests for goods and its stickers, and the mail with gifts.
namespace MessageUtils {

bool MayChat(const Farm& farm);  // the player's level is high enough

// Whether the player can ask friends for this product.
bool MayBeRequested(const Farm& farm, const Net::Static::ProductData& product);
std::int64_t GetRequestAmount(const Farm& farm, const Net::Static::ProductData& product);
// One request per interval ("chatRequestMessagesInterval") is free.
bool IsRequestFree(const Farm& farm);
// The price of a request that isn't free: a ticket or rubies.
Net::AuthResponse::Consum GetRequestPrice(const Farm& farm, bool useTicket);
// Call it when the free request has been sent.
void StartRequestInterval(OwnFarm& farm);

bool MaySendSticker(const Farm& farm);
void StartStickerInterval(OwnFarm& farm);
// Players can't send this sticker themselves. It is posted when a player has given a friend the season pass.
inline constexpr std::string_view kSeasonGift = "sticker_8";

// The points that the player gets for giving a friend one unit of the product.
Net::AuthResponse::Consum GetSharePoints(const Net::Static::ProductData& product);

// The type of a mail with gifts.
enum class EGiftMailState { DEFAULT, DECOR_GIFT, SEASON_PASS_GIFT, SEASON_PASS_TICKET, VEG_LOCAL_REWARD, VEG_SEASON_REWARD };
EGiftMailState GetState(const Net::AuthResponse::GiftMail& letter);
bool IsFromMakers(const Net::AuthResponse::GiftMail& letter);
// The goods in the mail, with one entry for each type.
std::vector<Net::AuthResponse::Consum> GetGoods(const Net::AuthResponse::GiftMail& letter);
// Gives the player the pass of that season: immediately if it is the player's current one, otherwise when it begins.
void TakeSeasonPass(OwnFarm& farm, const std::string& season);

}  // namespace MessageUtils
