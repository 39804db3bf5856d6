#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Server {

// The server's files: texts by kind and key. What Write was given is on the disk when it returns, all of it or nothing. A copy as
// of the last end stands by, should the file be damaged.
class Storage {
 public:
    struct Entry {
        std::string_view Kind;
        std::string Key;
        std::string Value;  // empty: forget the entry
    };

    // Without a folder everything is kept in memory. Nobody else can open a folder meanwhile.
    explicit Storage(const std::string& folder);
    ~Storage();

    std::string Read(std::string_view kind, std::string_view key) const;
    std::vector<std::string> Keys(std::string_view kind) const;
    void Write(const std::vector<Entry>& entries);

 private:
    struct Database;
    std::unique_ptr<Database> _database;
    std::string _file;
};

}  // namespace Server
