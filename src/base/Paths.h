#pragma once

#include <string>
#include <string_view>

// The folders of the content and of the build, with `below` appended: ContentFolder("/texts"). Both are found by the place
// of the running program, so an installed game can be moved to another folder.
std::string ContentFolder(std::string_view below = {});
std::string BuildFolder(std::string_view below = {});
