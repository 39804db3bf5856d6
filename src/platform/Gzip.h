#pragma once

#include <string>
#include <string_view>

// The bytes of a .gz file with this content.
std::string Gzip(std::string_view content);
