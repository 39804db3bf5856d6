#pragma once

#include "server/Sql.h"

namespace Server {

// The server's tables (Schema.cpp). Makes those that a database lacks.
void MakeTables(Sql& sql);

// Farms from before there were tables move into them.
void MoveOldFarms(Sql& sql);

// Single values by kind and key, such as settings. Empty when there is none.
std::string ReadEntry(Sql& sql, std::string_view kind, std::string_view key);
void WriteEntry(Sql& sql, std::string_view kind, std::string_view key, std::string_view value);

}  // namespace Server
