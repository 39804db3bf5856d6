#pragma once

#include <string>

#include "server/Sqlite.h"

namespace Server {

// Takes over into new tables whatever can be read of a file, row by row around damaged pages. False when it is no database.
bool TakeOver(Sqlite& tables, const std::string& file);

// Of a copy of the farms what the tables have lost: players with their farms, settings, friendships, payments. Nothing that was
// perhaps used up since. False when the copy cannot be read.
bool FillUp(Sqlite& tables, const std::string& copy);

}  // namespace Server
