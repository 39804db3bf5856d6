// The game server's connection to PostgreSQL, in a library that is loaded only when it is needed (server/Postgres.h).
#include <libpq-fe.h>
#include <poll.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <deque>
#include <memory>
#include <unordered_map>
#include <utility>

#include "server/Sql.h"

namespace Server {

namespace {

enum Type : Oid { Unknown = 0, BigInt = 20, Text = 25, BigIntList = 1016 };

struct Results {
    void operator()(PGresult* result) const { PQclear(result); }
};
using Result = std::unique_ptr<PGresult, Results>;

void Replace(std::string& text, std::string_view word, std::string_view by) {
    for (std::size_t at = 0; (at = text.find(word, at)) != text.npos; at += by.size()) text.replace(at, word.size(), by);
}

std::string Translated(std::string_view statement) {
    std::string text(statement);
    Replace(text, "GROWING", "BIGSERIAL PRIMARY KEY");
    for (std::size_t at = 0; (at = text.find("IN LIST $", at)) != text.npos;) {
        const std::size_t value = at + 8, end = text.find_first_not_of("0123456789", value + 1);
        const std::string place = text.substr(value, end - value);
        text.replace(at, place.size() + 8, "= ANY (" + place + ")");
    }
    return text;
}

}  // namespace

// Sends statements at once, but reads their results only when a caller needs one. So even with a distant database a
// transaction waits only at each Query or Do and at its end.
class Postgres final : public Sql {
 public:
    explicit Postgres(std::string address) : _address(std::move(address)) { Connect(); }
    ~Postgres() override { PQfinish(_connection); }
    Postgres(const Postgres&) = delete;

    std::vector<SqlRow> Query(std::string_view statement, SqlValues values) override {
        Send(statement, values, -1);
        const Result result = ReadAll();
        std::vector<SqlRow> rows;
        const int count = PQntuples(result.get()), columns = PQnfields(result.get());
        rows.reserve(std::size_t(count));
        for (int i = 0; i < count; ++i) {
            std::vector<std::string> row;
            for (int j = 0; j < columns; ++j)
                row.emplace_back(PQgetvalue(result.get(), i, j), std::size_t(PQgetlength(result.get(), i, j)));
            rows.emplace_back(std::move(row));
        }
        return rows;
    }

    int Do(std::string_view statement, SqlValues values) override {
        Send(statement, values, -1);
        return std::atoi(PQcmdTuples(ReadAll().get()));
    }

    void Later(std::string_view statement, SqlValues values, int rows) override {
        constexpr std::size_t kUnread = 200;  // with many more, both sides may wait for the other to read (deadlock)
        Send(statement, values, rows);
        if (_sent.size() > kUnread || !_open) ReadAll();
    }

    void Hurry() override { _patience = 15'000; }
    bool IsShared() const override { return true; }

    void Begin() override {
        if (!_connection || PQstatus(_connection) != CONNECTION_OK) Connect();
        _open = true;
        Send("BEGIN", {}, -1);
    }

    void Commit() override {
        ReadAll();  // throws errors of earlier statements
        Send("COMMIT", {}, -1);
        _open = false;
        if (std::strcmp(PQcmdStatus(ReadAll().get()), "COMMIT") != 0) throw SqlConflict("the transaction had failed before");
    }

    void Rollback() noexcept override {
        _open = false;
        if (!_connection || PQstatus(_connection) != CONNECTION_OK) return;
        try {
            Drain();
            Send("ROLLBACK", {}, -1);
            ReadAll();
        } catch (const SqlError&) {
            PQfinish(std::exchange(_connection, nullptr));  // this ends the transaction as well
        }
    }

 private:
    struct Sent {
        std::string statement;
        bool isPreparation;
        int rows;  // number that must have changed; negative: any
    };

    void Connect() {
        constexpr auto kPause = std::chrono::seconds(1);
        const auto now = std::chrono::steady_clock::now();
        if (now < _nextTry) throw SqlLost("no connection to the database");
        PQfinish(std::exchange(_connection, nullptr));
        _statements.clear();
        _sent.clear();
        _open = false;
        // Options in the address come last and override the others.
        const char* const names[] = {"connect_timeout", "tcp_user_timeout", "dbname", nullptr};
        const char* const values[] = {"5", "15000", _address.c_str(), nullptr};
        _connection = PQconnectdbParams(names, values, true);
        // A transaction that waits too long for a locked row is run again. The database releases the locks of a server that
        // hangs.
        if (PQstatus(_connection) == CONNECTION_OK) {
            PQsetNoticeProcessor(_connection, [](void*, const char*) {}, nullptr);
            PQsetErrorVerbosity(_connection, PQERRORS_TERSE);  // otherwise errors in the log contain login ids
            Result(PQexec(_connection, "SET lock_timeout = '50ms'; SET idle_in_transaction_session_timeout = '10s'"));
        }
        if (PQstatus(_connection) != CONNECTION_OK || !PQenterPipelineMode(_connection)) {
            _nextTry = std::chrono::steady_clock::now() + kPause;
            Lost();
        }
    }

    [[noreturn]] void Lost(std::string reason = {}) {
        if (reason.empty()) reason = PQerrorMessage(_connection);
        PQfinish(std::exchange(_connection, nullptr));
        _sent.clear();
        throw SqlLost("the database: " + reason);
    }

    void Send(std::string_view text, SqlValues values, int rows) {
        if (!_connection) throw SqlLost("no connection to the database");
        std::vector<std::string> numbers;
        std::vector<const char*> letters;
        std::vector<Oid> types;
        numbers.reserve(values.size());
        for (const SqlValue& value : values) {
            std::string& own = numbers.emplace_back();
            const char* text = nullptr;
            if (const auto* number = std::get_if<std::int64_t>(&value)) {
                own = std::to_string(*number);
                types.push_back(BigInt);
            } else if (const auto* words = std::get_if<std::string_view>(&value)) {
                own = *words;
                types.push_back(Text);
            } else if (const auto* list = std::get_if<const SqlNumbers*>(&value)) {
                for (const std::int64_t number : **list) own.append(own.empty() ? "{" : ",").append(std::to_string(number));
                own += own.empty() ? "{}" : "}";
                types.push_back(BigIntList);
            } else {
                types.push_back(Unknown);
                letters.push_back(nullptr);
                continue;
            }
            text = own.c_str();
            letters.push_back(text);
        }
        auto known = _statements.find(text);
        if (known == _statements.end()) {
            known = _statements.emplace(text, "s" + std::to_string(_named++)).first;
            if (!PQsendPrepare(_connection, known->second.c_str(), Translated(text).c_str(), int(types.size()), types.data()))
                Lost();
            _sent.push_back({known->first, true, -1});
        }
        if (!PQsendQueryPrepared(_connection, known->second.c_str(), int(letters.size()), letters.data(), nullptr, nullptr, 0))
            Lost();
        _sent.push_back({known->first, false, rows});
    }

    // The next result. Has a timeout, because a connection that breaks down may never be closed.
    Result Next() {
        while (PQisBusy(_connection)) {
            pollfd line{PQsocket(_connection), POLLIN, 0};
            if (poll(&line, 1, _patience) == 0) Lost("it does not answer");
            if (!PQconsumeInput(_connection)) Lost();
        }
        return Result(PQgetResult(_connection));
    }

    // Reads the results of all statements that were sent, and returns the last. Outside a transaction each
    // call is a transaction of its own.
    Result ReadAll() {
        const bool alone = !_open;
        if (!(alone ? PQpipelineSync(_connection) : PQsendFlushRequest(_connection)) || PQflush(_connection) < 0) Lost();
        Result last;
        while (!_sent.empty()) {
            Result result = Next();
            if (!result) Lost();
            Check(result.get(), _sent.front(), alone);
            _sent.pop_front();
            Next();  // the end of that result
            last = std::move(result);
        }
        if (alone) Next();  // the end of the transaction
        return last;
    }

    void Check(PGresult* result, const Sent& sent, bool synced) {
        const auto status = PQresultStatus(result);
        const std::string where = " in " + sent.statement.substr(0, 200);
        if (status == PGRES_COMMAND_OK || status == PGRES_TUPLES_OK) {
            if (sent.rows < 0 || std::atoi(PQcmdTuples(result)) == sent.rows) return;
            const std::string why = "not " + std::to_string(sent.rows) + " rows changed" + where;
            Drain(synced);
            throw SqlConflict(why);
        }
        const char* code = PQresultErrorField(result, PG_DIAG_SQLSTATE);
        const std::string state = code ? code : "", why = PQresultErrorMessage(result) + where;
        if (PQstatus(_connection) != CONNECTION_OK) Lost();
        Drain(synced);
        // Serialization failure, deadlock, lock timeout, or a key that was just taken.
        if (state.starts_with("40") || state == "55P03" || state.starts_with("23")) throw SqlConflict(why);
        // The database shuts down, or the connection to it has failed.
        if (state.starts_with("57") || state.starts_with("08")) throw SqlLost(why);
        throw SqlError(why);
    }

    // Reads and drops the remaining results, so that the next statement gets its own.
    void Drain(bool synced = false) {
        if (!synced && !PQpipelineSync(_connection)) Lost();
        for (const Sent& sent : _sent)
            if (sent.isPreparation) _statements.erase(sent.statement);  // the preparation may have failed
        _sent.clear();
        for (int ends = 0; ends < 2;) {
            const Result result = Next();
            if (result && PQresultStatus(result.get()) == PGRES_PIPELINE_SYNC) return;
            ends = result ? 0 : ends + 1;
            if (PQstatus(_connection) != CONNECTION_OK) Lost();
        }
        Lost();
    }

    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    const std::string _address;
    PGconn* _connection = nullptr;
    int _patience = -1;  // timeout for a result in milliseconds; -1: none
    // The names of prepared statements, by their text.
    std::unordered_map<std::string, std::string, Hash, std::equal_to<>> _statements;
    // How many names were given. Names are never reused, because the database may still know statements that were removed
    // here.
    std::int64_t _named = 0;
    std::deque<Sent> _sent;  // without a result so far
    bool _open = false;      // a transaction is open
    std::chrono::steady_clock::time_point _nextTry;
};

}  // namespace Server

extern "C" Server::Sql* OpenPostgres(const char* address) { return new Server::Postgres(address); }
