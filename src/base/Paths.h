#pragma once

#include <string>
#include <string_view>

// The folders of the content and of the build, with `below` appended: ContentFolder("/texts"). Both are relative to the running
// program, so that all can be moved together.
std::string ContentFolder(std::string_view below = {});
std::string BuildFolder(std::string_view below = {});
