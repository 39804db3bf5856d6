#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "server/Sqlite.h"

namespace Server {

// The farms of a server as a file in a folder. It is copied every hour, and at the end when something is new; the last three
// copies and those of the last three hours and days are kept in `copies/`, but only sound ones. A file that is missing or damaged
// is made anew, also while it is open: from all that can be read of it, and for the rest from the newest copies. The log says of
// when they are, and the damaged one stays beside it. A single farm that cannot be read comes back from a copy as soon as the
// next one shows it.
class FarmFile {
 public:
    // Without a folder everything is kept in memory. Nobody else can open a folder meanwhile.
    explicit FarmFile(const std::string& folder);
    ~FarmFile();

    Sqlite& Tables() { return *_tables; }

    // Writes a farm that cannot be read anew. False when nobody plays there, so that only copies have it.
    using WriteAnew = std::function<bool(std::int64_t seq)>;
    // Goes on with the copy that is due, for a few milliseconds. Not inside a transaction.
    void Copy(const WriteAnew& writeAnew = [](std::int64_t) { return false; });

    // When it was begun: "20261225-110000"; empty when there is none.
    std::string NewestCopy() const;

    // What was wrong, last time that the file or a farm had to be mended while it was open; empty when nothing was.
    const std::string& Damage() const { return _damage; }

    // Looks through the file, and makes it anew when it is damaged. False when it is sound, or was looked through an hour ago.
    // Not inside a transaction.
    bool Mend();
    // For a player whose rows cannot be read: mends the file when it is damaged, or gives him the farm from the newest copy in
    // which it can be read; his own rows go to the table `broken`. Without any he may begin anew. Not inside a transaction.
    bool Rescue(std::int64_t seq);

    // Which of these copies, newest first, may go: "20261225-110000.db".
    static std::vector<std::string> Superfluous(const std::vector<std::string>& copies);

 private:
    struct Copying;
    std::vector<std::string> Copies() const;  // newest first
    bool Open();
    void Restore();
    void Install();
    void Finish(const WriteAnew& writeAnew);
    bool IsReadable(std::int64_t seq);
    bool TakeFromCopies(std::int64_t seq);
    bool TakeFarm(std::int64_t seq, const std::string& copy);
    bool LetBeginAnew(std::int64_t seq);

    std::string _folder, _file, _damage;
    std::unique_ptr<Sqlite> _tables;
    std::unique_ptr<Copying> _copying;
    std::int64_t _nextCopy = 0;  // by the machine's clock
    std::int64_t _nextLook = 0;  // by ClockSeconds
    int _lost = 0;               // farms
    bool _isMadeAnew = false, _isEnding = false;
};

}  // namespace Server
