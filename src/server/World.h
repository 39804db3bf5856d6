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

// All players and what they share. Farms are kept in memory while somebody plays them; what players share stays in the tables,
// and is asked for and changed there (`sql`). Whoever answers packs opens a transaction around them, and ends it with Save, or
// with Forget when it failed.
class World {
 public:
    World(const Content& content, Sql& sql, StandInStore& store, Clock& clock, std::uint64_t seed);

    // By short id; null when there is no such player. Find is for looking; Change also keeps what is done to the account. Both
    // are good until the packs are answered.
    const Account* Find(std::int64_t seq);
    Account* Change(std::int64_t seq);
    const Account* FindByLogin(std::string_view loginId);
    // By the last session of a player, however long ago. On request only among those who are in memory, which costs nothing.
    const Account* FindBySession(std::string_view session, bool everywhere = true);
    bool HasEnded(std::string_view session);  // by a login on another device

    // `since` is the machine's time for whoever may be forgotten when he leaves at once.
    Account& Create(const std::string& loginId, const NewPlayer& beginner, std::int64_t since = 0);
    // Once in a world's life: the neighbours move in.
    void LetNeighboursIn();
    void BeginSession(Account& account, const std::string& session);
    // Whoever changes his id may never hear that it was done, so the one before stays good until the new one is used.
    void ChangeLogin(Account& account, const std::string& loginId);
    void ForgetFormerLogin(Account& account);
    void Delete(Account& account);
    // Whoever left in his first minutes and has not come back for a week: most of them never do, and programs make many.
    void ForgetVisitors();

    // News for a player, delivered one by one with the replies to his requests.
    void Push(std::int64_t seq, std::string_view event, std::string_view data = {});
    void PushToAll(std::string_view event, std::string_view data = {});  // who are playing

    const Net::Static::Static& ConfigOf(const Account& account) const { return content.Of(account.Player.Group).Config(); }

    // ---- for whoever answers packs

    // He has sent something. Only what is marked by Change is kept.
    Account& HeardFrom(const Account& account);
    std::int64_t SecondsSilent(const Account& account) const;
    std::int64_t SecondsSinceLogin(const Account& account) const;
    bool IsChanged(const Account& account) const;
    void Save();                   // into the open transaction
    void Saved();                  // it was committed
    void Forget();                 // it was not: whatever was touched is read again
    std::int64_t Players() const;  // in memory, without the neighbours
    // What the clock has come to since it was kept, in case it was ahead of the machine's, which shows `machines` now: farms also
    // grow while no server runs.
    static std::int64_t KeptTime(Sql& sql, std::int64_t machines);
    // Writes a farm anew whose rows are spoilt. False when it is not in memory. Not inside a transaction.
    bool WriteAnew(std::int64_t seq);
    // Lets go of those who have been silent for minutes, some at a time.
    void LetSilentGo();

    const Content& content;
    Sql& sql;
    StandInStore& store;
    Clock& clock;
    Dice dice;

 private:
    struct Resident {
        Account account;
        FarmRows rows;
        // By the machine's clock: when somebody asked for him, when he asked, when he logged in.
        std::int64_t touched = 0, seen = 0, login = 0;
        bool inUse = false, changed = false, deleted = false;
    };
    Resident* Load(std::int64_t seq);
    Resident& Enter(std::int64_t seq, std::unique_ptr<Resident> resident);
    Resident& Of(const Account& account) const { return *_residents.at(account.Player.ShortUid); }
    void Leave(std::int64_t seq);

    std::map<std::int64_t, std::unique_ptr<Resident>> _residents;
    std::vector<std::int64_t> _inUse;                         // since the last transaction ended
    std::unordered_map<std::string, std::int64_t> _sessions;  // of residents; to be compared with the account
    std::int64_t _nextSeq = 0, _lastSeq = 0, _resting = 0;
    std::int64_t _left = 0, _tidied = 0;  // players whose memory was not given back yet; when that was done last
    std::int64_t _written = 0;            // by the clock, when its time was kept last
};

}  // namespace Server
