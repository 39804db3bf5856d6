#pragma once

#include <functional>
#include <string_view>

// Sets the callbacks by which other code opens the bank. Call it once.
void StartBank();

void OpenBank(std::string_view type, bool all);  // "ruby" or "coins"
void OpenNoAdverts(std::function<void(bool bought)> answer);
void OpenPiggyBank();  // does nothing without an active piggy bank
void OpenLuckyCoin();
