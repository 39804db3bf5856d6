#pragma once

#include <string>
#include <string_view>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "rules/Seasons.h"

// The season's windows, and the requests for what the player does in them.
namespace SeasonUtils {

// Gives the default design to seasons for whose design there are no pictures.
void ReplaceMissingLooks(const Net::Static::Static& config);

enum class DialogSeasonType { Level, Pass, Info };
// Opens a window of the season that concerns the player now. `Info` waits in the queue of windows unless the player has asked
// for it; the others open at once.
void DialogSeason_Open(DialogSeasonType type, bool isAsked = false);
// Whether the player may take this pack of the season pass and can get it, with a ticket or from the store.
bool IsPassOnOffer(std::string_view bankId);
// Whether the season pass can be given to the owner of that farm: they take part in the season without a pass, and there is a
// store.
bool IsPassOnOfferFor(const Farm& theirs);
// The decoration to which the window of the stages scrolls when it opens next.
inline std::string NeedSelectRewardId;

// `ended` gets true on success. Gained goods fly from `from` on the screen.
void UpdateSeasons(Callback<bool> ended);  // joins the running season
void GetReward(const SeasonStage& stage, bool ofPass, Vec3 from, Callback<bool> ended);
void GetRewards(Vec3 from, Callback<bool> ended);
void SkipTask(std::int64_t tid, bool useTicket, Vec3 from, Callback<bool> ended);
void SeasonPassBuyTicket(Vec3 from, Callback<bool> ended);

}  // namespace SeasonUtils

// Starts the season's icon on the main screen.
void CheckSeasonOnStart();

// The season's windows, which are opened by DialogSeason_Open and by each other.
void OpenSeasonInfo(bool isAsked);
void OpenSeasonLevel();
void OpenSeasonPass();
void OpenSeasonPassConfirm(const Net::Static::SeasonData& season, std::int64_t secondsLeft);
void OpenBuyTask(std::int64_t tid, std::int64_t rubies);  // a task of the current season; 0 rubies: only a ticket can skip it
