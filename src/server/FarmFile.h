#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "server/Sqlite.h"

namespace Server {

// The farms of a server as a file in a folder. While it is open it is copied every hour; the copies of the last three hours and
// of the last three days are kept in `copies/`, but only sound ones. A file that is missing, empty or damaged at the start gives
// way to the newest copy; the log says of when it is, and the damaged one stays beside it.
class FarmFile {
 public:
    // Without a folder everything is kept in memory. Nobody else can open a folder meanwhile.
    explicit FarmFile(const std::string& folder);
    ~FarmFile();

    Sqlite& Tables() { return *_tables; }

    // Goes on with the copy that is due, for a few milliseconds. Not inside a transaction.
    void Copy();

    // When it was begun: "20261225-110000"; empty when there is none.
    std::string NewestCopy() const;

    // What is wrong with the file, as the last copy showed; empty when it is sound.
    const std::string& Damage() const { return _damage; }

    // Gives a player whose rows cannot be read the farm that the newest copy has of him; his own go to the table `broken`.
    // False when there is none. Not inside a transaction.
    bool Rescue(std::int64_t seq);

    // Which of these copies, newest first, may go: "20261225-110000.db".
    static std::vector<std::string> Superfluous(const std::vector<std::string>& copies);

 private:
    struct Copying;
    std::vector<std::string> Copies() const;  // newest first
    bool Open();
    void Restore();
    void Finish();

    std::string _folder, _file, _damage;
    std::unique_ptr<Sqlite> _tables;
    std::unique_ptr<Copying> _copying;
    std::int64_t _nextCopy = 0;
};

}  // namespace Server
