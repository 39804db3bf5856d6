#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "server/Sqlite.h"

namespace Server {

// The farms of a server, in an SQLite file in a folder.
// Backups: the file is copied to `copies/` every hour. A small file is also copied when the server stops, if something has
// changed. The last three copies are kept, and one for each of the last three hours and days. Damaged copies are never kept.
// Repairs: if the file is missing or damaged, also while the server runs, it is rebuilt from everything that can still be
// read, and the rest from the newest copies. The log tells how old those are, and the damaged file stays beside the new one.
// If the disk has no room for the new file, the old one stays in use, or the constructor throws.
// A single farm that cannot be read is restored from a copy when its player needs it, or after the next hourly copy has shown
// the damage.
class FarmFile {
 public:
    // With an empty `folder` everything is kept in memory. Locks the file: no other process can open it meanwhile.
    explicit FarmFile(const std::string& folder);
    ~FarmFile();

    Sqlite& Tables() { return *_tables; }

    // Overwrites a farm that cannot be read with the one in memory. False when that is not possible, so that it has to be
    // restored from a copy.
    using Rewrite = std::function<bool(std::int64_t seq)>;
    // Works on the hourly copy for a few milliseconds, if one is due. Takes longer if the copy has shown damage, because that
    // is repaired at once. Not inside a transaction.
    void Copy(const Rewrite& rewrite = [](std::int64_t) { return false; });

    // When the newest copy was begun, in UTC: "20261225-110000". Empty when there is none.
    std::string NewestCopy() const;

    // What was wrong when the file or a farm last had to be repaired, also at the start. Empty if nothing was.
    const std::string& Damage() const { return _damage; }
    int TimesRebuilt() const { return _rebuilt; }

    // Checks the file, and rebuilds it if it is damaged. True when it has been rebuilt. Does nothing if the last check was
    // less than an hour ago. Not inside a transaction.
    bool Repair();
    // For a player whose farm cannot be read. Repairs the file if it is damaged. Otherwise restores the farm from the newest
    // copy in which it can be read, and keeps the unreadable rows in the table `broken`. If no copy has the farm, the player
    // can start a new one. False when nothing could be done. Not inside a transaction.
    bool Rescue(std::int64_t seq);

    // Which of these copies can be deleted. They are names like "20261225-110000.db", newest first.
    static std::vector<std::string> Superfluous(const std::vector<std::string>& copies);

 private:
    struct Copying;
    std::vector<std::string> Copies() const;  // newest first
    bool Open();
    void Rebuild();
    void Install();
    void Finish(const Rewrite& rewrite);
    bool IsReadable(std::int64_t seq);
    bool RestoreFromCopies(std::int64_t seq);
    bool RestoreFromCopy(std::int64_t seq, const std::string& copy);
    bool GiveUp(std::int64_t seq);

    std::string _folder, _file, _damage;
    std::unique_ptr<Sqlite> _tables;
    std::unique_ptr<Copying> _copying;
    std::int64_t _nextCopy = 0;   // in system time
    std::int64_t _nextCheck = 0;  // in ClockSeconds
    int _lost = 0;                // farms that no copy had
    int _rebuilt = 0;             // how often the file was rebuilt
    bool _isEnding = false;
    bool _isClosed = false;  // the file could neither be repaired nor opened
};

}  // namespace Server
