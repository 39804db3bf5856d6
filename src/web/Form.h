#pragma once

#include <string>
#include <string_view>

// A field of a posted form. `type` is the Content-Type header: the form may be multipart or URL-encoded. Empty when there is
// no such field.
std::string FieldOf(std::string_view type, std::string_view body, std::string_view name);
