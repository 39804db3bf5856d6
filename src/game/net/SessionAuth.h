#pragma once

#include <string>
#include <vector>

#include "records/requests/Player.h"

// The login's request for the identity that is chosen; a guest proves his id.
Requests::SessionAuth MakeSessionAuth(std::vector<std::string> friends);
