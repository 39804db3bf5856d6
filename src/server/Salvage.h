#pragma once

#include <string>

#include "server/Sqlite.h"

namespace Server {

// Copies everything that can be read of a database file into new tables, row by row around damaged pages. False when no
// player can be read.
bool CopyReadable(Sqlite& tables, const std::string& file);

// Adds from a copy what the tables have lost: players with their farms, settings, friendships, payments. Leaves out what may
// have been used up since the copy was made, such as letters. False when the copy cannot be read.
bool AddMissing(Sqlite& tables, const std::string& copy);

}  // namespace Server
