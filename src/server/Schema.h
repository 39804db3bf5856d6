#pragma once

#include "server/Sql.h"

namespace Server {

// Creates the server's tables, or updates those of an older version (Schema.cpp).
void MakeTables(Sql& sql);

// Moves the farms of an old version, which stored each as one JSON text, into the tables.
void MoveOldFarms(Sql& sql);

// Single values by kind and key, such as settings. Empty when there is none.
std::string ReadEntry(Sql& sql, std::string_view kind, std::string_view key);
void WriteEntry(Sql& sql, std::string_view kind, std::string_view key, std::string_view value);

}  // namespace Server
