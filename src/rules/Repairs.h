#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "rules/Farm.h"
#include "rules/Refusal.h"
#include "rules/Replacement.h"

// Building sites become buildings, and what is broken becomes whole.
namespace ProjectUtils {

// The site's building is ready to be finished.
Refusal MayFinishSite(const Farm& farm, const Net::AuthResponse::Build& site);
// The kind that a site becomes, or that something broken is when it is repaired.
std::string ReplacerOf(const Farm& farm, const Net::AuthResponse::Build& build);

// The land that must be the player's before it can be repaired, although it stands outside; "" for none.
std::string_view RepairRegion(std::string_view kind);
Refusal MayRepair(const Farm& farm, const Net::AuthResponse::Build& build);

}  // namespace ProjectUtils
