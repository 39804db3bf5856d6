#include "server/FarmFile.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <future>
#include <iterator>
#include <optional>
#include <set>

#include "base/Clock.h"
#include "base/Log.h"
#include "server/FarmRows.h"
#include "server/Salvage.h"
#include "server/Schema.h"

namespace Server {

namespace {

namespace fs = std::filesystem;

constexpr std::int64_t kHour = 3600;
constexpr std::size_t kGenerations = 3;  // how many copies, hours and days are kept
// In bytes. A larger file is not copied when the server stops.
constexpr std::uintmax_t kQuicklyCopied = 64 << 20;
constexpr std::string_view kEnding = ".db";

std::string NameOf(std::time_t time) {
    char name[32];
    std::tm parts{};
    std::strftime(name, sizeof name, "%Y%m%d-%H%M%S", gmtime_r(&time, &parts));
    return name + std::string(kEnding);
}

// When the copy of this name was begun; 0 if it is not the name of a copy.
std::time_t TimeOf(const std::string& name) {
    std::tm parts{};
    const char* rest = strptime(name.c_str(), "%Y%m%d-%H%M%S", &parts);
    return rest && rest == kEnding ? timegm(&parts) : 0;
}

std::uintmax_t SizeOf(const std::string& file) {
    std::error_code missing;
    const auto size = fs::file_size(file, missing);
    return missing ? 0 : size;
}

bool AreEqual(const std::string& file, const std::string& other) {
    if (SizeOf(file) != SizeOf(other)) return false;
    std::ifstream one(file, std::ios::binary), two(other, std::ios::binary);
    using Bytes = std::istreambuf_iterator<char>;
    return one && two && std::equal(Bytes(one), Bytes(), Bytes(two));
}

// Creates the file if necessary. Only its owner may read it, because it contains personal data of players. Throws if it cannot
// be written.
void MakePrivate(const std::string& file) {
    const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (handle < 0) throw SqlUnwritable("cannot write " + file + ": " + std::strerror(errno));
    fchmod(handle, 0600);
    close(handle);
}

// Waits until a file or the names in a folder are on the disk. Throws if the disk fails, because a new file must not replace
// an older one before that.
void Synchronize(const std::string& path) {
    const int handle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return;
    const int error = fsync(handle) == 0 || errno == EINVAL ? 0 : errno;  // EINVAL: the file system cannot do it for folders
    close(handle);
    if (error != 0) throw SqlUnwritable("cannot write " + path + ": " + std::strerror(error));
}

// Returns a column that is missing: "table.column". When a bit flips in a column's name, SQLite reports no damage, but
// statements no longer find the column.
std::string LostColumnOf(Sqlite& tables) {
    constexpr const char* kColumns =
        "SELECT t.name || '.' || c.name FROM sqlite_schema t, pragma_table_info(t.name) c WHERE t.type = 'table'";
    std::set<std::string> there;
    for (const SqlRow& row : tables.Query(kColumns, {})) there.insert(row.Text(0));
    Sqlite whole("");
    MakeTables(whole);
    for (const SqlRow& row : whole.Query(kColumns, {})) {
        const std::string& column = row.Text(0);
        if (there.empty() || there.contains(column)) continue;
        const auto version = [](Sqlite& of) { return ReadEntry(of, "setting", "tables"); };
        // Otherwise an older version has made the file, and MakeTables adds the column.
        return column.starts_with("entry.") || version(tables) == version(whole) ? column : "";
    }
    return "";
}

// Returns "ok" or what is wrong. Takes two seconds for a gigabyte.
std::string StateOf(Sqlite& tables) {
    try {
        const std::string state = tables.Query("PRAGMA integrity_check(1)", {}).at(0).Text(0);
        const std::string lost = state == "ok" ? LostColumnOf(tables) : "";
        return lost.empty() ? state : "there is no column " + lost;
    } catch (const SqlDamaged& damage) {
        return damage.what();
    }
}

std::string StateOf(const std::string& file) {
    try {
        Sqlite tables(file);
        return StateOf(tables);
    } catch (const SqlError& error) {
        return error.what();
    }
}

// Players whose farms are no valid JSON any more: SQLite does not notice a flipped bit in a text. Farms that were given up
// (GiveUp) are left out. Takes up to three seconds for a gigabyte.
SqlNumbers UnreadableIn(const std::string& file) {
    constexpr const char* kUnreadable =
        "SELECT seq FROM player WHERE NOT json_valid(data) UNION SELECT seq FROM piece WHERE NOT json_valid(data) "
        "EXCEPT SELECT seq FROM player WHERE login LIKE 'broken %'";
    SqlNumbers players;
    try {
        for (const SqlRow& row : Sqlite(file).Query(kUnreadable, {})) players.push_back(row.Number(0));
    } catch (const SqlError&) {  // it has no tables yet
    }
    return players;
}

// Opens a copy of the farms as `copy`, for statements that use both files. Not inside a transaction.
class Attached {
 public:
    Attached(Sqlite& tables, const std::string& file) : _tables(tables) { tables.Do("ATTACH $1 AS copy", {file}); }
    ~Attached() {
        Guarded("closing a backup of the farms", [&] { _tables.Do("DETACH copy", {}); });
    }
    Attached(const Attached&) = delete;

 private:
    Sqlite& _tables;
};

std::int64_t PlayersIn(const std::string& file) {
    try {
        return Sqlite(file).Query("SELECT count(*) FROM player", {}).at(0).Number(0);
    } catch (const SqlError&) {
        return 0;
    }
}

}  // namespace

struct FarmFile::Copying {
    std::string name, part;
    sqlite3* to = nullptr;
    sqlite3_backup* backup = nullptr;
    std::future<std::string> state;  // result of StateOf for the finished copy, from another thread
    SqlNumbers unreadable;           // result of UnreadableIn; set before `state` is ready

    ~Copying() {
        if (state.valid()) state.wait();
        sqlite3_backup_finish(backup);
        sqlite3_close(to);
        std::error_code ignored;
        fs::remove(part, ignored);
    }
};

FarmFile::FarmFile(const std::string& folder) : _folder(folder) {
    if (folder.empty()) {
        _tables = std::make_unique<Sqlite>("");
        return;
    }
    if (fs::create_directories(folder)) fs::permissions(folder, fs::perms::owner_all);
    _file = folder + "/farms.db";
    Install();
    if (!Open()) {
        Rebuild();
        _tables = std::make_unique<Sqlite>(_file);
    }
    const auto copies = Copies();
    _nextCopy = copies.empty() ? 0 : TimeOf(copies.front()) + kHour;
}

FarmFile::~FarmFile() {
    // Makes a last copy, also if the server ran only for a short time.
    if (!_file.empty() && SizeOf(_file) + SizeOf(_file + "-wal") < kQuicklyCopied)
        Guarded("backing up the farms", [this] {
            _isEnding = true;
            _nextCopy = 0;
            do {
                Copy();
                if (_copying && _copying->state.valid()) _copying->state.wait();
            } while (_copying);
        });
}

// False when the file is damaged, or missing although there are copies. Without copies it creates a new file.
bool FarmFile::Open() {
    if (SizeOf(_file) == 0 && (SizeOf(_file + "-wal") > 0 || !Copies().empty())) return false;
    MakePrivate(_file);
    try {
        auto tables = std::make_unique<Sqlite>(_file);
        if (const std::string state = StateOf(*tables); state != "ok") throw SqlDamaged(state);
        // MakePrivate has opened the file for writing, so only a flipped bit in its format can forbid it.
        if (sqlite3_db_readonly(tables->Handle(), "main")) throw SqlDamaged("the file says that it is read-only");
        sqlite3_db_release_memory(tables->Handle());  // the check has read every page into memory
        _tables = std::move(tables);
        return true;
    } catch (const SqlDamaged& damage) {
        LogLine(LogLevel::Error, std::string("The farms are damaged: ") + damage.what());
        return false;
    }
}

// Builds a new file from everything that can be read of the old one, and adds what is missing from the copies. The newest
// copies may be damaged in the same way, so it uses all down to the newest undamaged one. The new file replaces the old one
// only when it is complete: if the server is killed before that, the next start begins again.
void FarmFile::Rebuild() try {
    const std::string part = _file + ".part";
    for (const char* end : {"", "-wal", "-shm"}) fs::remove(part + end);
    MakePrivate(part);
    std::string from;
    {
        Sqlite tables(part);
        MakeTables(tables);
        const auto isEmpty = [&] { return tables.Query("SELECT 1 FROM player LIMIT 1", {}).empty(); };
        if (SizeOf(_file) > 0) CopyReadable(tables, _file);
        const std::string folder = _folder + "/copies/";
        std::vector<std::string> copies = Copies();
        const auto sound = std::ranges::find_if(
            copies, [&](const auto& copy) { return StateOf(folder + copy) == "ok" && PlayersIn(folder + copy) > 0; });
        if (sound != copies.end()) {
            copies.erase(sound + 1, copies.end());
            // If nothing could be read of the old file, one undamaged copy is enough, and its parts fit together.
            if (isEmpty()) copies.erase(copies.begin(), sound);
        }
        for (const std::string& copy : copies)
            if (isEmpty() ? CopyReadable(tables, folder + copy) : AddMissing(tables, folder + copy))
                from += (from.empty() ? "what was lost comes from the backups of " : " and ") + copy.substr(0, 15) + " UTC";
        // Moves everything from the -wal file into the new one, which is renamed without it. Throws if there is no room.
        tables.Query("PRAGMA wal_checkpoint(TRUNCATE)", {});
    }
    if (from.empty()) from = "no backup could be used";
    Synchronize(part);
    fs::rename(part, _file + ".new");
    Install();
    ++_rebuilt;
    LogLine(LogLevel::Error,
            _damage = _file + " was missing or damaged and has been rebuilt: " + from + ". The old file is kept beside it");
} catch (const SqlUnwritable& error) {
    throw SqlUnwritable(_file + " has to be rebuilt, but the disk is full or cannot be written: " + error.what());
}

// Replaces the farms' file by the rebuilt one, if there is one. The old file is renamed.
void FarmFile::Install() {
    std::error_code missing;
    if (SizeOf(_file + ".new") == 0) return;
    const std::string broken = _file + ".broken-" + NameOf(std::time(nullptr));
    for (const char* end : {"-wal", "-shm", ""}) fs::rename(_file + end, broken + end, missing);
    fs::rename(_file + ".new", _file);
    Synchronize(_folder);
}

// Players have to wait for this, so it happens at most once an hour: on a disk that damages the file all the time it wouldn't
// help. If the file could neither be rebuilt nor opened, nobody can play, so the next call may try again after a minute.
bool FarmFile::Repair() {
    constexpr std::int64_t kMinute = 60;
    const auto now = std::int64_t(ClockSeconds());
    if (_file.empty() || now < _nextCheck) return false;
    _nextCheck = now + kHour;
    if (!_isClosed) {
        const std::string state = StateOf(*_tables);
        if (state == "ok") return false;
        _damage = state;
        LogLine(LogLevel::Error, "The farms are damaged: " + state);
        _nextCopy = 0;
        _copying.reset();
        Sqlite none("");
        _tables->Swap(none);
    }
    const bool isRebuilt = Guarded("repairing the farms", [this] { Rebuild(); });
    _isClosed = !Guarded("opening the farms", [this] {
        if (SizeOf(_file) == 0) throw SqlError("there is no " + _file);  // SQLite would create an empty one
        Sqlite tables(_file);
        _tables->Swap(tables);
    });
    if (_isClosed) _nextCheck = now + kMinute;
    return isRebuilt && !_isClosed;
}

std::vector<std::string> FarmFile::Copies() const {
    std::vector<std::string> names;
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(_folder + "/copies", missing))
        if (const std::string name = entry.path().filename(); TimeOf(name) > 0) names.push_back(name);
    // Copies from the future were made while the system clock was ahead. They count as the oldest.
    const std::string now = NameOf(std::time(nullptr));
    std::ranges::sort(names, std::greater(), [&](const std::string& name) { return std::pair(name <= now, name); });
    return names;
}

std::string FarmFile::NewestCopy() const {
    const auto copies = Copies();
    return copies.empty() ? "" : copies.front().substr(0, 15);
}

void FarmFile::Copy(const Rewrite& rewrite) {
    constexpr int kPages = 256;
    if (_file.empty()) return;
    if (_isClosed && !Repair()) return;
    if (_copying && _copying->state.valid()) {
        if (_copying->state.wait_for(std::chrono::seconds(0)) == std::future_status::ready) Finish(rewrite);
        return;
    }
    const std::time_t now = std::time(nullptr);
    if (!_copying) {
        // If it is more than an hour too early, the system clock has been set back: then a copy is due.
        if (now < _nextCopy && now >= _nextCopy - kHour) return;
        _nextCopy = now + kHour;
        auto copying = std::make_unique<Copying>();
        const std::string folder = _folder + "/copies/";
        if (fs::create_directories(folder)) fs::permissions(folder, fs::perms::owner_all);
        for (const auto& entry : fs::directory_iterator(folder))  // left by a server that was killed
            if (entry.path().string().find(".part") != std::string::npos) fs::remove(entry);
        copying->name = folder + NameOf(now);
        copying->part = copying->name + ".part";
        MakePrivate(copying->part);
        if (sqlite3_open(copying->part.c_str(), &copying->to) == SQLITE_OK) {
            sqlite3_exec(copying->to, "PRAGMA synchronous = OFF; PRAGMA journal_mode = OFF", nullptr, nullptr, nullptr);
            copying->backup = sqlite3_backup_init(copying->to, "main", _tables->Handle(), "main");
        }
        if (!copying->backup) throw SqlError("cannot begin the backup: " + std::string(sqlite3_errmsg(copying->to)));
        _copying = std::move(copying);
    }
    const int code = sqlite3_backup_step(_copying->backup, kPages);
    if (code == SQLITE_DONE) {
        sqlite3_backup_finish(std::exchange(_copying->backup, nullptr));
        sqlite3_close(std::exchange(_copying->to, nullptr));
        // Checks the copy on another thread, so that nobody has to wait. It has the same damage as the farms' file.
        _copying->state = std::async(std::launch::async, [copying = _copying.get(), isEnding = _isEnding] {
            const std::string state = StateOf(copying->part);
            if (state == "ok") copying->unreadable = UnreadableIn(copying->part);
            if (!isEnding) Synchronize(copying->part);  // so that Finish needn't wait: it may take a minute for a gigabyte
            return state;
        });
        return;
    }
    const bool isLocked = code == SQLITE_BUSY || code == SQLITE_LOCKED;
    if (code == SQLITE_OK || (isLocked && !_isEnding)) return;  // when the server stops, nobody would ever release the lock
    _copying.reset();
    if (Sqlite::IsDamage(code) && Repair()) return;
    throw SqlError(std::string("cannot write the backup: ") + sqlite3_errstr(code));
}

// Keeps the copy if it is undamaged. An older one is deleted only if it has no more than twice as many players.
void FarmFile::Finish(const Rewrite& rewrite) {
    const std::unique_ptr<Copying> copying = std::move(_copying);
    const std::string state = copying->state.get();
    if (state != "ok") {
        if (!Repair()) LogLine(LogLevel::Error, "The farms have no backup of this hour, because it was damaged: " + state);
        return;
    }
    // Repairs damaged farms now: their players may come back only in weeks, when no copy has the farms any more.
    for (const std::int64_t seq : copying->unreadable) {
        const std::string farm = "The farm of " + PlayerForLog(seq);
        if (IsReadable(seq)) continue;
        if (rewrite(seq))
            LogLine(LogLevel::Error, _damage = farm + " was damaged on the disk, and has been saved again from memory");
        else if (!RestoreFromCopies(seq))
            LogLine(LogLevel::Error, _damage = farm + " cannot be read, and no backup has it");
    }
    const std::string& name = copying->name;
    // A server that is restarted again and again must not replace all older copies by equal ones.
    if (_isEnding && AreEqual(copying->part, _folder + "/copies/" + NewestCopy() + std::string(kEnding))) return;
    Synchronize(copying->part);
    fs::rename(copying->part, name);
    Synchronize(_folder + "/copies");
    const auto superfluous = Superfluous(Copies());
    if (superfluous.empty()) return;
    const std::int64_t players = PlayersIn(name);
    for (const std::string& old : superfluous)
        if (const std::string file = _folder + "/copies/" + old; PlayersIn(file) <= 2 * players) fs::remove(file);
}

bool FarmFile::Rescue(std::int64_t seq) {
    bool isDamaged = false;
    try {
        for (const char* rows : {"SELECT data FROM player WHERE seq = $1", "SELECT data FROM piece WHERE seq = $1"})
            _tables->Query(rows, {seq});
    } catch (const SqlDamaged&) {
        if (Repair()) return true;
        isDamaged = true;
    }
    constexpr const char* kGivenUp = "SELECT 1 FROM player WHERE seq = $1 AND login LIKE 'broken %'";
    bool isThere = false;
    Guarded("a farm that cannot be read", [&] {
        // The player has begun a new farm already, but others still open the old one.
        const bool isGivenUp = !_tables->Query(kGivenUp, {seq}).empty();
        // While the file itself is damaged, nothing is given up: its next repair may bring the farm back.
        isThere = !isGivenUp && (RestoreFromCopies(seq) || (!isDamaged && GiveUp(seq)));
    });
    return isThere;
}

bool FarmFile::IsReadable(std::int64_t seq) {
    try {
        Account account;
        FarmRows().Load(*_tables, seq, account);
        return true;
    } catch (const BadFarm&) {
        return false;
    }
}

bool FarmFile::RestoreFromCopies(std::int64_t seq) {
    const auto copies = _file.empty() ? std::vector<std::string>() : Copies();
    return std::ranges::any_of(copies, [&](const std::string& copy) { return RestoreFromCopy(seq, copy); });
}

bool FarmFile::RestoreFromCopy(std::int64_t seq, const std::string& copy) {
    std::optional<Attached> attached;
    std::optional<SqlTransaction> transaction;
    try {
        attached.emplace(*_tables, _folder + "/copies/" + copy);
        transaction.emplace(*_tables);
        constexpr const char* kSteps[] = {
            "INSERT INTO broken SELECT seq, $2, '', 0, data FROM main.player WHERE seq = $1",
            "INSERT INTO broken SELECT seq, $2, list, piece, data FROM main.piece WHERE seq = $1",
            "DELETE FROM main.piece WHERE seq = $1",
            "INSERT INTO main.piece (seq, list, piece, data) SELECT seq, list, piece, data FROM copy.piece WHERE seq = $1",
            // Without the columns for ids, which may have changed since the copy.
            "UPDATE main.player SET version = version + 1, data = (SELECT data FROM copy.player WHERE seq = $1) WHERE seq = $1",
        };
        if (_tables->Query("SELECT 1 FROM copy.player WHERE seq = $1", {seq}).empty()) return false;
        for (const char* step : kSteps) _tables->Do(step, {seq, std::time(nullptr)});
        if (!IsReadable(seq)) return false;
    } catch (const SqlUnwritable&) {
        throw;  // the farm is still in the copy
    } catch (const SqlError& error) {
        LogLine(LogLevel::Error, "The backup " + copy + " cannot be used: " + error.what());
        return false;
    }
    transaction->Commit();
    LogLine(LogLevel::Error, _damage = "The farm of " + PlayerForLog(seq) + " could not be read. It is again as it was at " +
                                       copy.substr(0, 15) + " UTC; its rows are in the table `broken`");
    return true;
}

// Gives the unreadable farm another login id, so that the player gets a new farm at the next login. Does so for a few farms
// only: if many farms in an undamaged file cannot be read, the fault is in this program.
bool FarmFile::GiveUp(std::int64_t seq) {
    constexpr int kMost = 20;
    if (_lost >= kMost && _rebuilt == 0) return false;
    _tables->Do(
        "UPDATE player SET login = substr('broken ' || login, 1, 64), former = NULL, session = NULL, ended = NULL, neighbour = 0 "
        "WHERE seq = $1",
        {seq});
    ++_lost;
    LogLine(LogLevel::Error,
            _damage = "The farm of " + PlayerForLog(seq) +
                      " cannot be read, and no backup has it. The player gets a new farm. The old one is kept: its "
                      "column `login` now begins with \"broken\"");
    return true;
}

// Keeps the newest copies, the newest of each day and the oldest of each hour. Each stop of the server makes a copy, so after
// an upgrade with several restarts the one from before the upgrade still exists.
std::vector<std::string> FarmFile::Superfluous(const std::vector<std::string>& copies) {
    std::vector<std::string> list;
    std::set<std::string> days, hours;
    for (std::size_t i = 0; i < copies.size(); ++i) {
        const std::string day = copies[i].substr(0, 8), hour = copies[i].substr(0, 11);
        const bool ofItsDay = days.insert(day).second && days.size() <= kGenerations;
        hours.insert(hour);
        const bool isOldest = i + 1 == copies.size() || !copies[i + 1].starts_with(hour);
        if (i >= kGenerations && !ofItsDay && !(isOldest && hours.size() <= kGenerations)) list.push_back(copies[i]);
    }
    return list;
}

}  // namespace Server
