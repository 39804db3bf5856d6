#pragma once

#include <string>

// Opens the list of achievements and scrolls to one of them; without an id to the first one with a reward to take.
void OpenAchieves(const std::string& id = {});
// Shows a short notice that a level of an achievement was reached. A tap on it opens the list.
bool TellNewAchieve(const std::string& id);  // false when this is no good moment, or the notice would cover a button
// Whether the list or the notice is open.
bool AreAchievesOpen();
