#pragma once

#include <string_view>

#include "engine/Names.h"

// Opens a web page; `address` is the text key of its URL. The URL is also shown at the button, in case the device has no
// program to open it.
void OpenPage(Object& button, std::string_view address);
