#pragma once

#include <functional>
#include <string_view>

// Sets the hooks that lead to the bank. Once a run.
void StartBank();

void OpenBank(std::string_view type, bool all);  // "ruby" or "coins"
void OpenNoAdverts(std::function<void(bool bought)> answer);
void OpenPiggyBank();  // while there is one
void OpenLuckyCoin();
