#pragma once

#include <string>
#include <string_view>

// A field of a posted form, whichever of the two ways it was sent. Empty when there is none.
std::string FieldOf(std::string_view type, std::string_view body, std::string_view name);
