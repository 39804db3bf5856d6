#include "server/Storage.h"

#include <sqlite3.h>

#include <filesystem>
#include <stdexcept>

namespace {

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
};

Storage::Storage(const std::string& folder) : _database(new Database) {
    if (!folder.empty()) std::filesystem::create_directories(folder);
    const std::string file = folder.empty() ? ":memory:" : folder + "/farms.db";
    if (sqlite3_open(file.c_str(), &_database->handle) != SQLITE_OK)
        throw std::runtime_error("cannot open " + file + ": " + sqlite3_errmsg(_database->handle));
    const char* setUp =
        "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;"
        "CREATE TABLE IF NOT EXISTS entry (kind TEXT NOT NULL, key TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (kind, key));";
    if (sqlite3_exec(_database->handle, setUp, nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error("cannot use " + file + ": " + sqlite3_errmsg(_database->handle));
    _database->read->Prepare(_database->handle, "SELECT value FROM entry WHERE kind = ? AND key = ?");
    _database->keys->Prepare(_database->handle, "SELECT key FROM entry WHERE kind = ? ORDER BY key");
    _database->write->Prepare(_database->handle,
                              "INSERT INTO entry VALUES (?, ?, ?) ON CONFLICT (kind, key) DO UPDATE SET value = excluded.value");
    _database->forget->Prepare(_database->handle, "DELETE FROM entry WHERE kind = ? AND key = ?");
    _database->begin->Prepare(_database->handle, "BEGIN IMMEDIATE");
    _database->commit->Prepare(_database->handle, "COMMIT");
    _database->rollback->Prepare(_database->handle, "ROLLBACK");
}

Storage::~Storage() = default;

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
