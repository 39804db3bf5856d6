#pragma once

#include <string>
#include <vector>

#include "records/requests/Player.h"

// Creates the login request for the chosen account. A guest's id is signed.
Requests::SessionAuth MakeSessionAuth(std::vector<std::string> friends);
