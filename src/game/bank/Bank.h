#pragma once

#include <functional>
#include <string_view>

// Hangs the bank in where the ground floor asks for it. Once a run.
void StartBank();

void OpenBank(std::string_view type, bool all);  // "ruby" or "coins"
void OpenNoAdverts(std::function<void(bool bought)> answer);
void OpenPiggyBank();  // while there is one
void OpenLuckyCoin();
