#pragma once

#include <memory>
#include <string>

#include "server/Sql.h"

namespace Server {

// Connects to a PostgreSQL database, "postgresql://...", which several servers may share. The code for that is in a library
// of its own (src/app/postgres.cpp) that is loaded only here: few servers need it, and PostgreSQL's client library needs
// twenty others.
std::unique_ptr<Sql> OpenPostgres(const std::string& address);

}  // namespace Server
