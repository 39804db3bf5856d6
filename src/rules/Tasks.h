#pragma once

#include <vector>

#include "rules/Farm.h"

// What the player's tasks hear of goods that came or went. Both sides tell them alike, because the game never sends their
// progress.
namespace TaskUtils {

void AddConsum(Farm& farm, const std::vector<Net::AuthResponse::Consum>& gained);
void RemoveConsum(Farm& farm, const std::vector<Net::AuthResponse::Consum>& spent);

}  // namespace TaskUtils
