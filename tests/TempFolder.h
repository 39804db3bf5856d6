#pragma once

#include <cstdlib>
#include <string>

// A folder for one test, deleted together with this object.
struct TempFolder {
    std::string Path = "/tmp/plowmere-test-XXXXXX";

    TempFolder() {
        if (!mkdtemp(Path.data())) abort();
    }
    ~TempFolder() { (void)!std::system(("rm -rf " + Path).c_str()); }
    TempFolder(const TempFolder&) = delete;
};
