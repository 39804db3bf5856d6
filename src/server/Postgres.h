#pragma once

#include <memory>
#include <string>

#include "server/Sql.h"

namespace Server {

// A database that servers may share, by its address: "postgresql://...". What speaks with it is a module (src/app/postgres.cpp),
// loaded only here: few need it, and its client library brings twenty others.
std::unique_ptr<Sql> OpenPostgres(const std::string& address);

}  // namespace Server
