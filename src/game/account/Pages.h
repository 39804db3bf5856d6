#pragma once

#include <string_view>

#include "engine/Names.h"

// Opens the page whose address is that text. The address shows at the button, for whose device has no program for it.
void OpenPage(Object& button, std::string_view address);
