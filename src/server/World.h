#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Dice.h"
#include "server/Account.h"
#include "server/Clock.h"
#include "server/Content.h"
#include "server/FarmRows.h"
#include "server/Sql.h"
#include "server/StandInStore.h"

namespace Server {

// All players. A farm is kept in memory while somebody plays there. What players share is only in the tables: read and change
// it there (`sql`). The code that runs requests or chores opens a transaction around them. It calls Save before the commit
// and Saved after it, or Forget if something failed.
class World {
 public:
    World(const Content& content, Sql& sql, StandInStore& store, Clock& clock, std::uint64_t seed);

    // The account with this short id; null when there is none. Change also marks it to be saved. The pointers are valid until
    // the transaction ends.
    const Account* Find(std::int64_t seq);
    Account* Change(std::int64_t seq);
    const Account* FindByLogin(std::string_view loginId);
    // By a player's last session, however old it is. Without `everywhere` it looks only among players in memory, which costs
    // no query.
    const Account* FindBySession(std::string_view session, bool everywhere = true);
    bool HasEnded(std::string_view session);  // whether a login on another device has ended it

    // `since` is the system time, or 0 if DeleteVisitors must never delete the player.
    Account& Create(const std::string& loginId, const NewPlayer& beginner, std::int64_t since = 0);
    // Creates the neighbours' farms, once for each database.
    void CreateNeighbours();
    void BeginSession(Account& account, const std::string& session);
    // The old login id stays valid until the new one has been used, because the reply to the player may get lost.
    void ChangeLogin(Account& account, const std::string& loginId);
    void ForgetFormerLogin(Account& account);
    void Delete(Account& account);
    // Deletes players who left in their first minutes and have not come back for a week. Most of them never do, and programs
    // create many.
    void DeleteVisitors();

    // Stores an event for a player. Each reply to the player's requests delivers one.
    void Push(std::int64_t seq, std::string_view event, std::string_view data = {});
    void PushToAll(std::string_view event, std::string_view data = {});  // only to those who are playing

    const Net::Static::Static& ConfigOf(const Account& account) const { return content.Of(account.Player.Group).Config(); }

    // ---- for the code that runs requests and chores

    // Notes that the player has just sent something. To save other changes to the account, call Change.
    Account& HeardFrom(const Account& account);
    std::int64_t SecondsSilent(const Account& account) const;
    std::int64_t SecondsSinceLogin(const Account& account) const;
    bool IsChanged(const Account& account) const;
    void Save();                   // writes what has changed, in the open transaction
    void Saved();                  // after the commit
    void Forget();                 // after a rollback: farms that were used are read again
    std::int64_t Players() const;  // in memory, without the neighbours
    // The time at which the server's clock has to start at least: the last one that was saved. If that is ahead of the system
    // time, the time since it was saved is added, because farms also grow while no server runs.
    static std::int64_t SavedTime(Sql& sql, std::int64_t systemTime);
    // Saves a farm that is in memory again, because its rows are damaged. False when it is not in memory, or cannot be
    // saved. Not inside a transaction.
    bool Rewrite(std::int64_t seq);
    // The same for all of them, because the rebuilt file may have them as they were some time ago.
    void RewriteAll();
    // Removes players from memory who have sent nothing for some minutes. Each call looks at some of them.
    void UnloadSilent();

    const Content& content;
    Sql& sql;
    StandInStore& store;
    Clock& clock;
    Dice dice;

 private:
    struct Resident {
        Account account;
        FarmRows rows;
        // System time: of the last access by anybody, of the player's last request, of the player's last login.
        std::int64_t touched = 0, seen = 0, login = 0;
        bool inUse = false, changed = false, deleted = false;
    };
    Resident* Load(std::int64_t seq);
    Resident& Enter(std::int64_t seq, std::unique_ptr<Resident> resident);
    Resident& Of(const Account& account) const { return *_residents.at(account.Player.ShortUid); }
    void Leave(std::int64_t seq);

    std::map<std::int64_t, std::unique_ptr<Resident>> _residents;
    std::vector<std::int64_t> _inUse;  // players used in the current transaction
    // By session id, only of players in memory. May be outdated, so compare with the account.
    std::unordered_map<std::string, std::int64_t> _sessions;
    // Short ids reserved for new players, from _nextSeq to below _lastSeq. UnloadSilent has looked at the players up to _looked.
    std::int64_t _nextSeq = 0, _lastSeq = 0, _looked = 0;
    std::int64_t _left = 0, _tidied = 0;  // players removed since malloc_trim was called last, and when that was
    std::int64_t _written = 0;            // the server's time when it was saved last
};

}  // namespace Server
