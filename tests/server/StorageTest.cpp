#include "server/Storage.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "TempFolder.h"

namespace {

const std::string kRecord = "{\"name\":\"" + std::string(20000, 'a') + "\"}";

void Keep(const std::string& folder, const std::string& key) { Server::Storage(folder).Write({{"player", key, kRecord}}); }

}  // namespace

TEST(Storage, ADamagedFileGivesWayToItsCopy) {
    namespace fs = std::filesystem;
    struct Case {
        const char* why;
        void (*damage)(const std::string& file);
    };
    constexpr Case kCases[] = {
        {"gone", [](auto& file) { fs::remove(file); }},
        {"emptied", [](auto& file) { fs::resize_file(file, 0); }},
        {"cut in the middle", [](auto& file) { fs::resize_file(file, fs::file_size(file) / 8192 * 4096); }},
        {"its last bytes lost", [](auto& file) { fs::resize_file(file, fs::file_size(file) - 3); }},
        {"something else", [](auto& file) { std::ofstream(file) << std::string(50000, 'x'); }},
        {"a record torn",
         [](auto& file) {
             std::fstream bytes(file);
             bytes.seekp(std::streamoff(fs::file_size(file) / 2));
             bytes << "\"\"\"";
         }},
    };
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.why);
        const TempFolder folder;
        Keep(folder.Path, "1");
        Keep(folder.Path, "2");
        one.damage(folder.Path + "/farms.db");
        const Server::Storage storage(folder.Path);
        EXPECT_EQ(storage.Keys("player"), (std::vector<std::string>{"1", "2"}));
        EXPECT_EQ(storage.Read("player", "2"), kRecord);
    }
}

TEST(Storage, BelongsToOneServerAtATime) {
    const TempFolder folder;
    {
        const Server::Storage first(folder.Path);
        EXPECT_THROW(Server::Storage(folder.Path), std::runtime_error);
    }
    Server::Storage(folder.Path);
}
