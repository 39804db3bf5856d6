#include "base/Fault.h"

void ThrowFault(const std::string& what, const std::source_location& where) {
    std::string file = where.file_name();
    if (auto slash = file.rfind('/'); slash != std::string::npos) file.erase(0, slash + 1);
    throw Fault(what + " [" + file + ":" + std::to_string(where.line()) + "]");
}
