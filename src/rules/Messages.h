#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"

namespace Net::AuthResponse {
struct GiftMail;
}

// The friends' chat: who may talk, what may be asked for, and what that costs.
namespace MessageUtils {

bool MayChat(const Farm& farm);  // the player's level

// Goods that friends can be asked for.
bool MayBeRequested(const Farm& farm, const Net::Static::ProductData& product);
std::int64_t GetRequestAmount(const Farm& farm, const Net::Static::ProductData& product);
// One request an hour costs nothing.
bool IsRequestFree(const Farm& farm);
// Of the others, each costs a ticket or some rubies.
Net::AuthResponse::Consum GetRequestPrice(const Farm& farm, bool useTicket);
// The free one was sent.
void StartRequestInterval(OwnFarm& farm);

bool MaySendSticker(const Farm& farm);
void StartStickerInterval(OwnFarm& farm);
// Nobody sends this one himself: it tells his friends that he has given somebody the season pass.
inline constexpr std::string_view kSeasonGift = "sticker_8";

// What the player gains by giving a friend one unit.
Net::AuthResponse::Consum GetSharePoints(const Net::Static::ProductData& product);

// What a letter with gifts is about.
enum class EGiftMailState { DEFAULT, DECOR_GIFT, SEASON_PASS_GIFT, SEASON_PASS_TICKET, VEG_LOCAL_REWARD, VEG_SEASON_REWARD };
EGiftMailState GetState(const Net::AuthResponse::GiftMail& letter);
bool IsFromMakers(const Net::AuthResponse::GiftMail& letter);
// The goods of a letter, one line a type.
std::vector<Net::AuthResponse::Consum> GetGoods(const Net::AuthResponse::GiftMail& letter);
// The pass for a season: for the one that the player is in at once, for another when it comes.
void TakeSeasonPass(OwnFarm& farm, const std::string& season);

}  // namespace MessageUtils
