#pragma once

#include <string>
#include <string_view>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "rules/Seasons.h"

// The season as the game handles it: its windows, and what the player does there.
namespace SeasonUtils {

// A season whose look has no pictures wears the usual one.
void ReplaceMissingLooks(const Net::Static::Static& config);

enum class DialogSeasonType { Level, Pass, Info };
// Of the season that concerns the player now. The news wait until the farm is at rest; the others open at once.
void DialogSeason_Open(DialogSeasonType type, bool isAsked = false);  // news waits for its turn, unless the player asks for it
// The player may take this pack of the pass, and there is a way to it: its ticket, or a store.
bool IsPassOnOffer(std::string_view bankId);
// The pass can be a present for the owner of that farm: he takes part in the season without one, and there is a store.
bool IsPassOnOfferFor(const Farm& theirs);
// A decoration to which the stages lead when they are shown next.
inline std::string NeedSelectRewardId;

// Each is called with whether it was done; gains fly from that place of the screen.
void UpdateSeasons(Callback<bool> ended);  // begins the running season
void GetReward(const SeasonStage& stage, bool ofPass, Vec3 from, Callback<bool> ended);
void GetRewards(Vec3 from, Callback<bool> ended);
void SkipTask(std::int64_t tid, bool useTicket, Vec3 from, Callback<bool> ended);
void SeasonPassBuyTicket(Vec3 from, Callback<bool> ended);

}  // namespace SeasonUtils

// The sign on the main screen begins to follow the season.
void CheckSeasonOnStart();

// Its windows, for DialogSeason_Open and each other.
void OpenSeasonInfo(bool isAsked);
void OpenSeasonLevel();
void OpenSeasonPass();
void OpenSeasonPassConfirm(const Net::Static::SeasonData& season, std::int64_t secondsLeft);
void OpenBuyTask(std::int64_t tid, std::int64_t rubies);  // of the present season; the price may be 0
