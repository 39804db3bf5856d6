#include "server/FarmFile.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <optional>
#include <thread>

#include "TempFolder.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "server/FarmRows.h"
#include "server/Schema.h"

using namespace Server;

namespace fs = std::filesystem;

namespace {

// Runs something in a process of its own, because the size of its files will be limited. Returns its result.
int InProcess(const std::function<int()>& run) {
    const pid_t process = fork();
    if (process == 0) {
        signal(SIGXFSZ, SIG_IGN);
        int result = 100;
        Guarded("the test", [&] { result = run(); });
        _exit(result);
    }
    int status = 0;
    waitpid(process, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

// No file of this process can grow beyond that size, as if the disk was full. 0 ends the limit.
void LimitFiles(rlim_t size) {
    rlimit files{};
    getrlimit(RLIMIT_FSIZE, &files);
    files.rlim_cur = size ? size : files.rlim_max;
    setrlimit(RLIMIT_FSIZE, &files);
}

// While it lives, reading the second megabyte of a file fails, as if the disk had bad sectors there.
class BadSectors {
 public:
    explicit BadSectors(const std::string& file) {
        struct stat about{};
        stat(file.c_str(), &about);
        _file = about.st_ino;
        _disk = sqlite3_vfs_find(nullptr);
        _bad = *_disk;
        _bad.zName = "bad";
        _bad.xOpen = Open;
        sqlite3_vfs_register(&_bad, true);
    }
    ~BadSectors() { sqlite3_vfs_unregister(&_bad); }
    BadSectors(const BadSectors&) = delete;

    static inline bool isFailing = false;

 private:
    static int Open(sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* given) {
        const int code = _disk->xOpen(_disk, name, file, flags, given);
        struct stat about{};
        if (code != SQLITE_OK || !name || stat(name, &about) != 0 || about.st_ino != _file) return code;
        _good = file->pMethods;
        _methods = *_good;
        _methods.xRead = [](sqlite3_file* file, void* bytes, int count, sqlite3_int64 at) {
            return isFailing && at >> 20 == 1 ? SQLITE_IOERR_READ : _good->xRead(file, bytes, count, at);
        };
        file->pMethods = &_methods;
        return code;
    }
    static inline ino_t _file = 0;
    static inline sqlite3_vfs *_disk = nullptr, _bad{};
    static inline const sqlite3_io_methods* _good = nullptr;
    static inline sqlite3_io_methods _methods{};
};

}  // namespace

TEST(FarmFile, IsRestoredFromItsCopyWhenDamaged) {
    struct Case {
        const char* why;
        void (*damage)(const std::string& file);
    };
    constexpr Case kCases[] = {
        {"gone", [](auto& file) { fs::remove(file); }},
        {"gone, and its newest copy damaged",
         [](auto& file) {
             fs::rename(file, fs::path(file).replace_filename("copies") / "20200101-000000.db");
             for (const auto& copy : fs::directory_iterator(fs::path(file).replace_filename("copies")))
                 if (copy.path().filename() != "20200101-000000.db") fs::resize_file(copy, 5000);
         }},
        {"emptied", [](auto& file) { fs::resize_file(file, 0); }},
        {"cut in the middle", [](auto& file) { fs::resize_file(file, fs::file_size(file) / 8192 * 4096); }},
        {"its last bytes lost", [](auto& file) { fs::resize_file(file, fs::file_size(file) - 3); }},
        {"something else", [](auto& file) { std::ofstream(file) << std::string(50000, 'x'); }},
        {"an index of something else",
         [](auto& file) {
             Sqlite tables(file);
             tables.Do("PRAGMA writable_schema = ON", {});
             tables.Do("UPDATE sqlite_schema SET sql = 'CREATE INDEX news_of ON news (id, seq)' WHERE name = 'news_of'", {});
         }},
        {"half of a farm gone, and the end",
         [](auto& file) {
             Sqlite(file).Do("DELETE FROM piece WHERE piece = 1", {});
             fs::resize_file(file, fs::file_size(file) - 3);
         }},
        {"the players gone, but not what they have built since, and the end",
         [](auto& file) {
             Sqlite(file).Do("INSERT INTO piece SELECT seq, 'builds', 2, '[]' FROM player", {});
             Sqlite(file).Do("DELETE FROM player", {});
             fs::resize_file(file, fs::file_size(file) - 3);
         }},
    };
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.why);
        const TempFolder folder;
        for (const char* key : {"1", "2"}) {  // two short visits, each of which leaves a copy
            FarmFile file(folder.Path);
            MakeTables(file.Tables());
            WriteEntry(file.Tables(), "test", key, std::string(20000, 'a'));
            file.Tables().Do("INSERT INTO news (seq, event, data) VALUES (7, '', '')", {});
            file.Tables().Do(
                "INSERT INTO player (seq, version, login, seen, name, level, data) VALUES ($1, 0, $1, 0, '', 1, "
                "'{\"pieces\":2}')",
                {key});
            for (const int piece : {0, 1})
                file.Tables().Do("INSERT INTO piece (seq, list, piece, data) VALUES ($1, 'builds', $2, '[]')", {key, piece});
        }
        one.damage(folder.Path + "/farms.db");
        FarmFile file(folder.Path);
        EXPECT_EQ(ReadEntry(file.Tables(), "test", "2"), std::string(20000, 'a'));
        EXPECT_EQ(file.Tables().Query("SELECT count(*) FROM piece", {}).at(0).Number(0), 4)
            << "all rows of all farms must be back";
        EXPECT_NE(file.Damage(), "") << "the operator learns of it from the health check";
        EXPECT_EQ(file.Tables().Query("PRAGMA integrity_check", {}).at(0).Text(0), "ok");
    }
}

// SQLite opens no file with such a bit, though all its rows can be read.
TEST(FarmFile, LosesNothingWhenABitFlipsInTheFileFormat) {
    const TempFolder before;
    const std::string farms = before.Path + "/farms.db";
    {
        FarmFile file(before.Path);
        MakeTables(file.Tables());
        WriteEntry(file.Tables(), "test", "key", "value");
        file.Tables().Do(
            "INSERT INTO player (seq, version, login, seen, name, level, data) VALUES (1000, 0, 'ann', 0, '', 1, '{}')", {});
    }
    // Position in the header: the name of the format, page size, versions, unused bytes, shares, schema, roots, encoding.
    for (const auto& [at, bit] : {std::pair(3, 5), {16, 3}, {18, 3}, {19, 3}, {20, 0}, {21, 0}, {47, 3}, {55, 1}, {59, 1}}) {
        SCOPED_TRACE(at);
        const TempFolder folder;
        const std::string damaged = folder.Path + "/farms.db";
        fs::copy(farms, damaged);
        std::fstream stream(damaged, std::ios::in | std::ios::out | std::ios::binary);
        const int byte = stream.seekg(at).get();
        stream.seekp(at).put(char(byte ^ 1 << bit));
        stream.close();
        FarmFile file(folder.Path);
        EXPECT_EQ(ReadEntry(file.Tables(), "test", "key"), "value");
        EXPECT_EQ(file.Tables().Do("UPDATE player SET level = 2 WHERE login = 'ann'", {}), 1);
    }
}

TEST(FarmFile, IsRepairedWhenCopyingFindsDamage) {
    for (const bool isUnreadable : {false, true}) {
        SCOPED_TRACE(isUnreadable ? "bad sectors" : "overwritten");
        const TempFolder folder;
        const std::string farms = folder.Path + "/farms.db";
        FarmFile{folder.Path};
        fs::remove_all(folder.Path + "/copies");
        const BadSectors sectors(farms);
        FarmFile file(folder.Path);
        MakeTables(file.Tables());
        for (int key = 0; key < 200; ++key) WriteEntry(file.Tables(), "test", std::to_string(key), std::string(20000, 'a'));
        file.Tables().Query("PRAGMA wal_checkpoint(TRUNCATE)", {});
        if (isUnreadable)
            BadSectors::isFailing = true;
        else
            std::fstream(farms, std::ios::in | std::ios::out).seekp(1 << 20) << std::string(1 << 20, 'x');
        file.Tables().Query("PRAGMA shrink_memory", {});  // forgets cached pages, which aren't damaged
        for (int i = 0; i < 1000 && file.NewestCopy().empty(); ++i) {
            Guarded("the copy", [&] { file.Copy(); });
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        BadSectors::isFailing = false;
        EXPECT_NE(file.Damage(), "");
        EXPECT_NE(file.NewestCopy(), "") << "after the repair there is a good copy";
        EXPECT_EQ(file.Tables().Query("PRAGMA integrity_check", {}).at(0).Text(0), "ok");
        const auto left = file.Tables().Query("SELECT count(*) FROM entry WHERE length(value) = 20000", {}).at(0).Number(0);
        EXPECT_GT(left, 140) << "about a quarter was lost";
        EXPECT_LT(left, 200);
    }
}

TEST(FarmFile, BelongsToOneServerAtATime) {
    const TempFolder folder;
    {
        const FarmFile first(folder.Path);
        EXPECT_THROW(FarmFile(folder.Path), SqlError);
    }
    FarmFile(folder.Path);
}

// A server whose port is taken restarts every few seconds. That must not replace all copies.
TEST(FarmFile, IsNotCopiedAtTheEndIfNothingHasChanged) {
    const TempFolder folder;
    const auto visit = [&](const char* value) {
        FarmFile file(folder.Path);
        MakeTables(file.Tables());
        if (value) WriteEntry(file.Tables(), "test", "key", value);
    };
    const auto copies = [&] {
        std::vector<std::string> names;
        for (const auto& copy : fs::directory_iterator(folder.Path + "/copies")) names.push_back(copy.path().filename());
        return names;
    };
    visit("1");
    fs::rename(folder.Path + "/copies/" + copies().at(0), folder.Path + "/copies/20200101-000000.db");
    visit(nullptr);
    EXPECT_EQ(copies(), std::vector<std::string>{"20200101-000000.db"});
    visit("2");
    EXPECT_EQ(copies().size(), 2U);
}

// The machine's clock was years ahead for some days, so there are copies with later dates.
TEST(FarmFile, IsCopiedAlsoBesideCopiesFromTheFuture) {
    const TempFolder folder;
    const auto copies = [&] { return fs::directory_iterator(folder.Path + "/copies"); };
    MakeTables(FarmFile(folder.Path).Tables());
    const fs::path copy = copies()->path();
    for (const char* name : {"21000101-000000.db", "21000102-000000.db", "21000103-000000.db"})
        fs::copy(copy, copy.parent_path() / name);
    fs::remove(copy);
    {
        FarmFile file(folder.Path);
        WriteEntry(file.Tables(), "test", "key", "new");
        file.Copy();
        const auto isNew = [](const fs::path& file) { return file.extension().string().starts_with(".part"); };
        EXPECT_TRUE(std::any_of(copies(), {}, isNew)) << "the next copy has not begun";
    }
    EXPECT_LT(FarmFile(folder.Path).NewestCopy(), "2100") << "the new copy was deleted as if it were the oldest";
}

TEST(FarmFile, RestoresADamagedFarmBeforeItsCopiesAreReplaced) {
    const TempFolder folder;
    Account ann;
    ann.LoginId = "ann";
    ann.Player.ShortUid = 1000;
    ann.Player.Oneoff.assign(300, "a step of the guide");
    {
        FarmFile file(folder.Path);
        MakeTables(file.Tables());
        FarmRows rows;
        rows.Add(file.Tables(), ann);
        rows.Save(file.Tables(), ann);
    }
    FarmFile(folder.Path).Tables().Do("UPDATE piece SET data = replace(data, ',', 'l')", {});
    fs::remove_all(folder.Path + "/copies");
    FarmFile file(folder.Path);
    Account read;
    ASSERT_TRUE(FarmRows().Load(file.Tables(), 1000, read));
    EXPECT_EQ(Difference(read, ann), "");
}

TEST(FarmFile, RestoresADamagedFarmAlsoAfterTheDiskWasFull) {
    const TempFolder folder;
    Account ann;
    ann.LoginId = "ann";
    ann.Player.ShortUid = 1000;
    ann.Player.Oneoff.assign(20'000, "a step of the guide");
    {
        FarmFile file(folder.Path);
        MakeTables(file.Tables());
        FarmRows rows;
        rows.Add(file.Tables(), ann);
        rows.Save(file.Tables(), ann);
    }
    const int failed = InProcess([&] {
        FarmFile file(folder.Path);
        file.Tables().Do("UPDATE piece SET data = replace(data, ',', 'l')", {});
        file.Tables().Do("UPDATE player SET version = x'78', seen = x'78'", {});
        LimitFiles(fs::file_size(folder.Path + "/farms.db-wal") + 100'000);
        const bool isThere = file.Rescue(1000);
        LimitFiles(0);
        Account read;
        return isThere                                       ? 1
               : !file.Rescue(1000)                          ? 2
               : !FarmRows().Load(file.Tables(), 1000, read) ? 3
               : read.LoginId != "ann"                       ? 4
                                                             : 0;
    });
    EXPECT_EQ(failed, 0);
}

// A damaged file must not be replaced by what fits on the disk.
TEST(FarmFile, LosesNothingIfItIsRebuiltOnAFullDisk) {
    struct Case {
        const char* why;
        std::int64_t damaged;  // position in the file
        bool runs;
    };
    constexpr Case kCases[] = {
        {"at the start", 1 << 20, false},
        {"while the server runs", 1 << 20, true},
        {"while the server runs, and the file can't be opened again", 0, true},
    };
    constexpr int kEntries = 500;
    const auto count = [](FarmFile& file) {
        return file.Tables().Query("SELECT count(*) FROM entry WHERE kind = 'test'", {}).at(0).Number(0);
    };
    const TempFolder before;
    {
        FarmFile file(before.Path);
        MakeTables(file.Tables());
        SqlTransaction transaction(file.Tables());
        for (int key = 0; key < kEntries; ++key) WriteEntry(file.Tables(), "test", std::to_string(key), std::string(5000, 'a'));
        file.Tables().Do(
            "INSERT INTO player (seq, version, login, seen, name, level, data) VALUES (1000, 0, 'ann', 0, '', 1, '{}')", {});
        transaction.Commit();
    }
    for (const Case& one : kCases) {
        SCOPED_TRACE(one.why);
        const TempFolder folder;
        fs::copy(before.Path, folder.Path, fs::copy_options::recursive);
        const std::string farms = folder.Path + "/farms.db";
        const int failed = InProcess([&] {
            std::optional<FarmFile> file;
            if (one.runs) file.emplace(folder.Path);
            std::fstream(farms, std::ios::in | std::ios::out).seekp(one.damaged) << std::string(10'000, 'x');
            LimitFiles(fs::file_size(farms) / 2);
            if (!one.runs) {
                EXPECT_THROW(FarmFile{folder.Path}, SqlError);
                return int(testing::Test::HasFailure());
            }
            file->Tables().Query("PRAGMA shrink_memory", {});
            if (file->Repair()) return 1;
            LimitFiles(0);
            StepClock(true);
            AdvanceClock(3600);
            if (one.damaged > 0)
                file->Repair();
            else
                file->Copy();  // as the server does it all the time
            return count(*file) == kEntries ? 0 : 2;
        });
        EXPECT_EQ(failed, 0);
        FarmFile file(folder.Path);
        EXPECT_EQ(count(file), kEntries) << "when there is room again";
    }
}

// The server was killed while it replaced the damaged file by the new one.
TEST(FarmFile, FinishesAnInterruptedRepair) {
    const TempFolder damaged, rebuilt;
    FarmFile running(damaged.Path);  // so that its last changes are still in farms.db-wal
    for (const auto& [folder, value] : {std::pair(&damaged, "old"), std::pair(&rebuilt, "new")}) {
        std::optional<FarmFile> other;
        Sqlite& tables = folder == &damaged ? running.Tables() : other.emplace(folder->Path).Tables();
        MakeTables(tables);
        WriteEntry(tables, "test", "key", value);
    }
    const std::vector<std::string> old = {"/farms.db-wal", "/farms.db"};
    for (std::size_t moved = 0; moved <= old.size(); ++moved) {
        const TempFolder folder;
        for (std::size_t i = moved; i < old.size(); ++i) fs::copy(damaged.Path + old[i], folder.Path + old[i]);
        fs::copy(rebuilt.Path + "/farms.db", folder.Path + "/farms.db.new");
        FarmFile file(folder.Path);
        EXPECT_EQ(ReadEntry(file.Tables(), "test", "key"), "new") << moved << " files were moved";
        EXPECT_EQ(file.Tables().Query("PRAGMA integrity_check", {}).at(0).Text(0), "ok");
    }
}

TEST(FarmFile, KeepsTheLastThreeCopiesAndThoseOfThreeHoursAndDays) {
    const std::vector<std::string> copies = {
        "20261225-124500.db", "20261225-120000.db", "20261225-110000.db", "20261225-100000.db", "20261225-090000.db",
        "20261224-230000.db", "20261224-220000.db", "20261220-100000.db", "20261219-100000.db",
    };
    EXPECT_EQ(FarmFile::Superfluous(copies), (std::vector<std::string>{copies[4], copies[6], copies[8]}));
    const std::vector<std::string> ofStops = {
        "20261225-124500.db", "20261225-124000.db", "20261225-123100.db", "20261225-122000.db", "20261225-120000.db",
    };
    EXPECT_EQ(FarmFile::Superfluous(ofStops), std::vector<std::string>{ofStops[3]});
}
