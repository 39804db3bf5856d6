#include "server/Storage.h"

#include <sqlite3.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "base/Log.h"

namespace Server {

namespace {

namespace fs = std::filesystem;

struct Statement {
    sqlite3* database = nullptr;
    sqlite3_stmt* statement = nullptr;

    void Prepare(sqlite3* to, const char* text) {
        database = to;
        if (sqlite3_prepare_v2(to, text, -1, &statement, nullptr) != SQLITE_OK) Fail();
    }
    ~Statement() { sqlite3_finalize(statement); }

    void Bind(int place, std::string_view text) const {
        sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    }
    // Whether there is a row; a statement without rows has run.
    bool Step() const {
        const int code = sqlite3_step(statement);
        if (code != SQLITE_ROW && code != SQLITE_DONE) {
            sqlite3_reset(statement);
            Fail();
        }
        return code == SQLITE_ROW;
    }
    std::string Text() const {
        return {reinterpret_cast<const char*>(sqlite3_column_text(statement, 0)),
                static_cast<std::size_t>(sqlite3_column_bytes(statement, 0))};
    }
    void Run() const {
        Step();
        sqlite3_reset(statement);
    }
    [[noreturn]] void Fail() const { throw std::runtime_error(std::string("database: ") + sqlite3_errmsg(database)); }
};

}  // namespace

struct Storage::Database {
    sqlite3* handle = nullptr;
    std::unique_ptr<Statement> read{new Statement}, keys{new Statement}, write{new Statement}, forget{new Statement},
        begin{new Statement}, commit{new Statement}, rollback{new Statement};

    ~Database() {
        for (auto* statement : {&read, &keys, &write, &forget, &begin, &commit, &rollback}) statement->reset();
        sqlite3_close(handle);
    }

    // False when the file is damaged; throws when it is not to blame: no room, no right to write, somebody else's.
    bool Open(const std::string& file, bool isKnownSound = false) {
        int code = sqlite3_open(file.c_str(), &handle);
        if (code == SQLITE_OK)
            code = sqlite3_exec(handle,
                                "PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;"
                                "CREATE TABLE IF NOT EXISTS entry (kind TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, "
                                "PRIMARY KEY (kind, key));",
                                nullptr, nullptr, nullptr);
        if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) return false;
        if (code != SQLITE_OK) throw std::runtime_error("cannot use " + file + ": " + sqlite3_errmsg(handle));
        if (!isKnownSound && !IsSound()) return false;
        sqlite3_db_release_memory(handle);  // looking through it took every page
        read->Prepare(handle, "SELECT value FROM entry WHERE kind = ? AND key = ?");
        keys->Prepare(handle, "SELECT key FROM entry WHERE kind = ? ORDER BY key");
        write->Prepare(handle, "INSERT INTO entry VALUES (?, ?, ?) ON CONFLICT (kind, key) DO UPDATE SET value = excluded.value");
        forget->Prepare(handle, "DELETE FROM entry WHERE kind = ? AND key = ?");
        begin->Prepare(handle, "BEGIN IMMEDIATE");
        commit->Prepare(handle, "COMMIT");
        rollback->Prepare(handle, "ROLLBACK");
        return true;
    }

    bool IsSound() const {
        try {
            Statement pages, records;
            pages.Prepare(handle, "PRAGMA quick_check(1)");
            records.Prepare(handle, "SELECT key FROM entry WHERE value LIKE '{%' AND NOT json_valid(value) LIMIT 1");
            return pages.Step() && pages.Text() == "ok" && !records.Step();
        } catch (const std::runtime_error&) {
            return false;
        }
    }
};

namespace {

bool HasContent(const std::string& file) {
    std::error_code missing;
    return fs::file_size(file, missing) > 0 && !missing;
}

// Pages are never written in part, so a file that ends within one was cut short.
bool IsWhole(const std::string& file) {
    constexpr std::uintmax_t kPage = 4096;
    std::error_code ignored;
    return HasContent(file) && fs::file_size(file, ignored) % kPage == 0;
}

std::string CopyOf(const std::string& file) { return file + ".old"; }

// Much sooner found out than whether the file is sound.
bool EqualsItsCopy(const std::string& file) {
    std::ifstream one(file, std::ios::binary), other(CopyOf(file), std::ios::binary);
    std::vector<char> here(1 << 16), there(1 << 16);
    while (one && other) {
        one.read(here.data(), std::streamsize(here.size()));
        other.read(there.data(), std::streamsize(there.size()));
        if (one.gcount() != other.gcount() || std::memcmp(here.data(), there.data(), std::size_t(one.gcount())) != 0)
            return false;
    }
    return one.eof() && other.eof();
}

// Nobody may be writing into the file.
void KeepCopy(const std::string& file) {
    if (HasContent(file + "-wal")) return;  // so the file lacks something
    const std::string part = CopyOf(file) + ".part";
    std::error_code error;
    if (fs::copy_file(file, part, fs::copy_options::overwrite_existing, error)) fs::rename(part, CopyOf(file), error);
    if (error) LogLine(LogLevel::Warning, "No copy of " + file + " can be kept: " + error.message());
}

// The damaged file stays for whoever can still read it; the last copy takes its place.
void PutCopyBack(const std::string& file) {
    std::error_code ignored;
    for (const char* part : {"", "-wal"}) fs::rename(file + part, file + ".broken" + part, ignored);
    const bool saved = HasContent(CopyOf(file)) && fs::copy_file(CopyOf(file), file, ignored);
    LogLine(LogLevel::Error, file + " is damaged and begins " + (saved ? "from its last copy" : "anew"));
}

}  // namespace

Storage::Storage(const std::string& folder) : _database(new Database) {
    if (folder.empty()) {
        _database->Open(":memory:");
        return;
    }
    fs::create_directories(folder);
    _file = folder + "/farms.db";
    const bool crashed = HasContent(_file + "-wal");
    const bool cut = !crashed && !IsWhole(_file) && IsWhole(CopyOf(_file));
    if (!cut && _database->Open(_file, !crashed && EqualsItsCopy(_file))) {
        if (!crashed) return;
        _database.reset(new Database);  // closing it brings everything into the file
        KeepCopy(_file);
        if (_database->Open(_file, true)) return;
    }
    _database.reset(new Database);
    PutCopyBack(_file);
    if (_database->Open(_file)) return;
    LogLine(LogLevel::Error, "The copy is damaged, too: " + _file + " begins anew");
    _database.reset(new Database);
    fs::remove(_file);
    if (!_database->Open(_file)) throw std::runtime_error("cannot use " + _file);
}

Storage::~Storage() {
    _database.reset();
    if (!_file.empty()) KeepCopy(_file);
}

std::string Storage::Read(std::string_view kind, std::string_view key) const {
    const Statement& read = *_database->read;
    read.Bind(1, kind);
    read.Bind(2, key);
    std::string value;
    if (read.Step()) value = read.Text();
    sqlite3_reset(read.statement);
    return value;
}

std::vector<std::string> Storage::Keys(std::string_view kind) const {
    const Statement& keys = *_database->keys;
    keys.Bind(1, kind);
    std::vector<std::string> list;
    while (keys.Step()) list.push_back(keys.Text());
    sqlite3_reset(keys.statement);
    return list;
}

void Storage::Write(const std::vector<Entry>& entries) {
    if (entries.empty()) return;
    _database->begin->Run();
    try {
        for (const Entry& entry : entries) {
            const Statement& statement = entry.Value.empty() ? *_database->forget : *_database->write;
            statement.Bind(1, entry.Kind);
            statement.Bind(2, entry.Key);
            if (!entry.Value.empty()) statement.Bind(3, entry.Value);
            statement.Run();
        }
        _database->commit->Run();
    } catch (...) {
        if (!sqlite3_get_autocommit(_database->handle)) _database->rollback->Run();
        throw;
    }
}

}  // namespace Server
