#include "server/FarmFile.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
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
constexpr std::size_t kGenerations = 3;  // copies, hours, and days
constexpr std::uintmax_t kQuicklyCopied = 64 << 20;
constexpr std::string_view kEnding = ".db";

std::string NameOf(std::time_t time) {
    char name[32];
    std::tm parts{};
    std::strftime(name, sizeof name, "%Y%m%d-%H%M%S", gmtime_r(&time, &parts));
    return name + std::string(kEnding);
}

// When a copy was begun; 0 for any other file.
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

// Nobody but the owner may read what players know about themselves.
void MakePrivate(const std::string& file) {
    const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (handle < 0) return;  // opening it as a database tells why
    fchmod(handle, 0600);
    close(handle);
}

void Synchronize(const std::string& path) {
    const int handle = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (handle < 0) return;
    fsync(handle);
    close(handle);
}

// A letter that has fallen over in a column's name is no damage to SQLite, yet nothing finds that column any more.
std::string LostColumnOf(Sqlite& tables) {
    constexpr const char* kColumns =
        "SELECT t.name || '.' || c.name FROM sqlite_schema t, pragma_table_info(t.name) c WHERE t.type = 'table'";
    std::set<std::string> there;
    for (const SqlRow& row : tables.Ask(kColumns, {})) there.insert(row.Text(0));
    Sqlite whole("");
    MakeTables(whole);
    for (const SqlRow& row : whole.Ask(kColumns, {})) {
        const std::string& column = row.Text(0);
        if (there.empty() || there.contains(column)) continue;
        const auto version = [](Sqlite& of) { return ReadEntry(of, "setting", "tables"); };
        return column.starts_with("entry.") || version(tables) == version(whole) ? column : "";  // else it is an older file
    }
    return "";
}

// "ok", or what is wrong. Takes two seconds for a gigabyte.
std::string StateOf(Sqlite& tables) {
    try {
        const std::string state = tables.Ask("PRAGMA integrity_check(1)", {}).at(0).Text(0);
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

// Players whose farms are no JSON any more: SQLite does not notice a flipped bit in a text. Without those that were given up
// (LetBeginAnew). Takes a second for two gigabytes.
SqlNumbers SpoiltIn(const std::string& file) {
    constexpr const char* kSpoilt =
        "SELECT seq FROM player WHERE NOT json_valid(data) UNION SELECT seq FROM piece WHERE NOT json_valid(data) "
        "EXCEPT SELECT seq FROM player WHERE login LIKE 'broken %'";
    SqlNumbers players;
    try {
        for (const SqlRow& row : Sqlite(file).Ask(kSpoilt, {})) players.push_back(row.Number(0));
    } catch (const SqlError&) {  // it has no tables yet
    }
    return players;
}

// A copy of the farms, as `copy` beside their tables. Not inside a transaction.
class Attached {
 public:
    Attached(Sqlite& tables, const std::string& file) : _tables(tables) { tables.Do("ATTACH $1 AS copy", {file}); }
    ~Attached() {
        Guarded("Letting go of a copy", [&] { _tables.Do("DETACH copy", {}); });
    }
    Attached(const Attached&) = delete;

 private:
    Sqlite& _tables;
};

std::int64_t PlayersIn(const std::string& file) {
    try {
        return Sqlite(file).Ask("SELECT count(*) FROM player", {}).at(0).Number(0);
    } catch (const SqlError&) {
        return 0;
    }
}

}  // namespace

struct FarmFile::Copying {
    std::string name, part;
    sqlite3* to = nullptr;
    sqlite3_backup* backup = nullptr;
    std::future<std::string> state;  // once all of it is there
    SqlNumbers spoilt;               // farms in it, once that is known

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
        Restore();
        _tables = std::make_unique<Sqlite>(_file);
    }
    const auto copies = Copies();
    _nextCopy = copies.empty() ? 0 : TimeOf(copies.front()) + kHour;
}

FarmFile::~FarmFile() {
    // A short visit leaves a copy behind, too.
    if (!_file.empty() && SizeOf(_file) + SizeOf(_file + "-wal") < kQuicklyCopied)
        Guarded("the last copy", [this] {
            _isEnding = true;
            _nextCopy = 0;
            do {
                Copy();
                if (_copying && _copying->state.valid()) _copying->state.wait();
            } while (_copying);
        });
}

// False when the file is damaged, or gone though there was one. Otherwise it may be new.
bool FarmFile::Open() {
    if (SizeOf(_file) == 0 && (SizeOf(_file + "-wal") > 0 || !Copies().empty())) return false;
    MakePrivate(_file);
    try {
        auto tables = std::make_unique<Sqlite>(_file);
        if (const std::string state = StateOf(*tables); state != "ok") throw SqlDamaged(state);
        sqlite3_db_release_memory(tables->Handle());  // looking through it took every page
        _tables = std::move(tables);
        return true;
    } catch (const SqlDamaged& damage) {
        LogLine(LogLevel::Error, std::string("The farms are damaged: ") + damage.what());
        return false;
    }
}

// A new file with all that can be read of the old one, and what that has lost from the copies: what has damaged the one may have
// damaged the newest of the others, too. It takes the old one's place only when it is whole: whoever is killed meanwhile begins
// again.
void FarmFile::Restore() {
    const std::string part = _file + ".part";
    for (const char* end : {"", "-wal", "-shm"}) fs::remove(part + end);
    MakePrivate(part);
    std::string from;
    {
        Sqlite tables(part);
        MakeTables(tables);
        const auto isEmpty = [&] { return tables.Ask("SELECT 1 FROM player LIMIT 1", {}).empty(); };
        if (SizeOf(_file) > 0) TakeOver(tables, _file);
        const std::string folder = _folder + "/copies/";
        std::vector<std::string> copies = Copies();
        const auto sound = std::ranges::find_if(copies, [&](const auto& copy) { return StateOf(folder + copy) == "ok"; });
        if (sound != copies.end()) {
            copies.erase(sound + 1, copies.end());
            if (isEmpty()) copies.erase(copies.begin(), sound);  // then everything is of one moment
        }
        for (const std::string& copy : copies)
            if (isEmpty() ? TakeOver(tables, folder + copy) : FillUp(tables, folder + copy))
                from += (from.empty() ? "what was lost is as it was at " : " or ") + copy.substr(0, 15) + " UTC";
    }
    if (from.empty()) from = "there is no copy";
    Synchronize(part);
    fs::rename(part, _file + ".new");
    Install();
    _isMadeAnew = true;
    LogLine(LogLevel::Error, _file + " was missing or damaged and has been made anew: " + from + ". The old one stays beside it");
}

// Puts a file that was made anew into its place.
void FarmFile::Install() {
    std::error_code missing;
    if (SizeOf(_file + ".new") == 0) return;
    const std::string broken = _file + ".broken-" + NameOf(std::time(nullptr));
    for (const char* end : {"-wal", "-shm", ""}) fs::rename(_file + end, broken + end, missing);
    fs::rename(_file + ".new", _file);
    Synchronize(_folder);
}

// While players wait. A disk that damages it again and again is not helped by it.
bool FarmFile::Mend() {
    const auto now = std::int64_t(ClockSeconds());
    if (_file.empty() || now < _nextLook) return false;
    _nextLook = now + kHour;
    const std::string state = StateOf(*_tables);
    if (state == "ok") return false;
    _damage = state;
    LogLine(LogLevel::Error, "The farms are damaged: " + state);
    _nextCopy = 0;
    _copying.reset();
    {
        Sqlite none("");
        _tables->Swap(none);
    }
    const bool mended = Guarded("mending the farms", [this] { Restore(); });
    Sqlite tables(_file);
    _tables->Swap(tables);
    return mended;
}

std::vector<std::string> FarmFile::Copies() const {
    std::vector<std::string> names;
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(_folder + "/copies", missing))
        if (const std::string name = entry.path().filename(); TimeOf(name) > 0) names.push_back(name);
    // One from a time to come was made while the machine's clock was ahead: any other is newer.
    const std::string now = NameOf(std::time(nullptr));
    std::ranges::sort(names, std::greater(), [&](const std::string& name) { return std::pair(name <= now, name); });
    return names;
}

std::string FarmFile::NewestCopy() const {
    const auto copies = Copies();
    return copies.empty() ? "" : copies.front().substr(0, 15);
}

void FarmFile::Copy(const WriteAnew& writeAnew) {
    constexpr int kPages = 256;
    if (_file.empty()) return;
    if (_copying && _copying->state.valid()) {
        if (_copying->state.wait_for(std::chrono::seconds(0)) == std::future_status::ready) Finish(writeAnew);
        return;
    }
    const std::time_t now = std::time(nullptr);
    if (!_copying) {
        if (now < _nextCopy && now >= _nextCopy - kHour) return;  // earlier still: the clock was ahead, and has been set
        _nextCopy = now + kHour;
        auto copying = std::make_unique<Copying>();
        const std::string folder = _folder + "/copies/";
        if (fs::create_directories(folder)) fs::permissions(folder, fs::perms::owner_all);
        for (const auto& entry : fs::directory_iterator(folder))  // what a server that was killed has left
            if (entry.path().string().find(".part") != std::string::npos) fs::remove(entry);
        copying->name = folder + NameOf(now);
        copying->part = copying->name + ".part";
        MakePrivate(copying->part);
        if (sqlite3_open(copying->part.c_str(), &copying->to) == SQLITE_OK) {
            sqlite3_exec(copying->to, "PRAGMA synchronous = OFF; PRAGMA journal_mode = OFF", nullptr, nullptr, nullptr);
            copying->backup = sqlite3_backup_init(copying->to, "main", _tables->Handle(), "main");
        }
        if (!copying->backup) throw SqlError("no copy of the farms can be begun: " + std::string(sqlite3_errmsg(copying->to)));
        _copying = std::move(copying);
    }
    const int code = sqlite3_backup_step(_copying->backup, kPages);
    if (code == SQLITE_DONE) {
        sqlite3_backup_finish(std::exchange(_copying->backup, nullptr));
        sqlite3_close(std::exchange(_copying->to, nullptr));
        // It is as sound as the farms are, and a file of its own: nobody has to wait while it is looked through.
        _copying->state = std::async(std::launch::async, [copying = _copying.get(), isEnding = _isEnding] {
            const std::string state = StateOf(copying->part);
            if (state == "ok") copying->spoilt = SpoiltIn(copying->part);
            if (!isEnding) Synchronize(copying->part);  // a slow disk takes a minute for a gigabyte
            return state;
        });
        return;
    }
    if (code == SQLITE_OK || code == SQLITE_BUSY || code == SQLITE_LOCKED) return;
    _copying.reset();
    throw SqlError(std::string("no copy of the farms can be kept: ") + sqlite3_errstr(code));
}

// Only a sound copy that has at least half of an older one's players may take its place.
void FarmFile::Finish(const WriteAnew& writeAnew) {
    const std::unique_ptr<Copying> copying = std::move(_copying);
    const std::string state = copying->state.get();
    if (state != "ok") {
        if (!Mend()) LogLine(LogLevel::Error, "The farms have no copy of this hour, for it was damaged at once: " + state);
        return;
    }
    // Soon no copy would have them any more, and their owners may come in weeks.
    for (const std::int64_t seq : copying->spoilt) {
        const std::string farm = "The farm of player " + std::to_string(seq);
        if (IsReadable(seq)) continue;
        if (writeAnew(seq))
            LogLine(LogLevel::Error, _damage = farm + " was spoilt on the disk, and has been written anew");
        else if (!TakeFromCopies(seq))
            LogLine(LogLevel::Error, farm + " cannot be read, and no copy has it");
    }
    const std::string& name = copying->name;
    // A server that is started in vain again and again must not push the others out.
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
    try {
        for (const char* rows : {"SELECT data FROM player WHERE seq = $1", "SELECT data FROM piece WHERE seq = $1"})
            _tables->Ask(rows, {seq});
    } catch (const SqlDamaged&) {
        if (Mend()) return true;
    }
    constexpr const char* kGivenUp = "SELECT 1 FROM player WHERE seq = $1 AND login LIKE 'broken %'";
    bool isThere = false;
    Guarded("a farm that cannot be read", [&] {
        const bool isGivenUp = !_tables->Ask(kGivenUp, {seq}).empty();  // and others still look at it
        isThere = !isGivenUp && (TakeFromCopies(seq) || LetBeginAnew(seq));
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

bool FarmFile::TakeFromCopies(std::int64_t seq) {
    const auto copies = _file.empty() ? std::vector<std::string>() : Copies();
    return std::ranges::any_of(copies, [&](const std::string& copy) { return TakeFarm(seq, copy); });
}

bool FarmFile::TakeFarm(std::int64_t seq, const std::string& copy) {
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
            // But for the ids, which may have changed since.
            "UPDATE main.player SET version = version + 1, data = (SELECT data FROM copy.player WHERE seq = $1) WHERE seq = $1",
        };
        if (_tables->Ask("SELECT 1 FROM copy.player WHERE seq = $1", {seq}).empty()) return false;
        for (const char* step : kSteps) _tables->Do(step, {seq, std::time(nullptr)});
        if (!IsReadable(seq)) return false;
    } catch (const SqlError& error) {
        LogLine(LogLevel::Error, "The copy " + copy + " cannot be used: " + error.what());
        return false;
    }
    transaction->Commit();  // on a full disk it fails: then the copy still has the farm
    LogLine(LogLevel::Error, _damage = "The farm of player " + std::to_string(seq) +
                                       " could not be read. It is again as it was at " + copy.substr(0, 15) +
                                       " UTC; its rows are in the table `broken`");
    return true;
}

// The player gets a new farm, and his old rows stay under another login. Only a few may: when many farms of a sound file cannot
// be read, it is this program that has forgotten how.
bool FarmFile::LetBeginAnew(std::int64_t seq) {
    constexpr int kMost = 20;
    if (++_lost > kMost && !_isMadeAnew) return false;
    _tables->Do(
        "UPDATE player SET login = substr('broken ' || login, 1, 64), former = NULL, session = NULL, ended = NULL, neighbour = 0 "
        "WHERE seq = $1",
        {seq});
    LogLine(LogLevel::Error,
            "The farm of player " + std::to_string(seq) +
                " cannot be read, and no copy has it. He begins anew; whoever can mend it gives it back its login");
    return true;
}

// The newest ones stay, of each day the newest and of each hour the oldest: each stop makes another one, and who goes back to
// what was before an upgrade may have stopped the server several times.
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
