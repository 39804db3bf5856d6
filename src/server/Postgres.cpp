#include "server/Postgres.h"

#include <dlfcn.h>

#include "base/Paths.h"

namespace Server {

std::unique_ptr<Sql> OpenPostgres(const std::string& address) {
    void* library = dlopen(BuildFolder("/libpostgres.so").c_str(), RTLD_NOW);
    void* open = library ? dlsym(library, "OpenPostgres") : nullptr;
    if (!open) throw std::runtime_error(std::string("PostgreSQL cannot be used: ") + dlerror());
    return std::unique_ptr<Sql>(reinterpret_cast<Sql* (*)(const char*)>(open)(address.c_str()));
}

}  // namespace Server
