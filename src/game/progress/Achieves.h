#pragma once

#include <string>

// The list of all achievements, scrolled to one of them; without an id to the first whose reward waits.
void OpenAchieves(const std::string& id = {});
// A level was reached: a short notice that leads to the list.
bool TellNewAchieve(const std::string& id);  // false while it would lie over something to press
// One of the two is open.
bool AreAchievesOpen();
