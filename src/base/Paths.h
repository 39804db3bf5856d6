#pragma once

#include <string>
#include <string_view>

// Where the content and the built files lie, with what follows: ContentFolder("/texts"). Both are found from the running program,
// so that it can be moved together with them.
std::string ContentFolder(std::string_view below = {});
std::string BuildFolder(std::string_view below = {});
