#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Dice.h"
#include "base/Json.h"
#include "records/Player.h"
#include "records/requests/Request.h"
#include "server/Clock.h"
#include "server/Content.h"
#include "server/StandInStore.h"
#include "server/Storage.h"

namespace Server {

// A player as the server keeps him.
struct Account {
    std::string LoginId;        // whoever knows it can log in; no other player ever sees it
    std::string FormerLoginId;  // the one before, until somebody logs in with the new one
    Net::AuthResponse::Player Player;
    std::vector<Net::BaseResponse::BaseServerEvent> Events;  // wait to ride on a reply
    std::string SessionId;                                   // of the last login
    std::int64_t Day = 0;                                    // the day that the daily counters belong to
    std::int64_t LastNow = 0;                                // time of the last request
    bool Neighbour = false;                                  // lives here without anybody playing
    Dictionary<RawJson> Hidden;                              // what handlers remember and the game may not know

    friend void Describe(auto& f, Account& r) {
        f("loginId", r.LoginId)("formerLoginId", r.FormerLoginId)("player", r.Player)("events", r.Events);
        f("sessionId", r.SessionId)("day", r.Day)("lastNow", r.LastNow);
        f("neighbour", r.Neighbour)("hidden", r.Hidden);
    }
};

// All players and what they share. Changes are kept by Save, all together, or dropped by Forget.
class World {
 public:
    World(const Content& content, Storage& storage, StandInStore& store, Clock& clock, std::uint64_t seed);

    // By short id. Find is for looking; Change also keeps what is done to the account.
    const Account* Find(std::int64_t seq);
    Account* Change(std::int64_t seq, bool keep = true);
    const Account* FindByLogin(std::string_view loginId);
    std::vector<std::int64_t> AllPlayers();
    Account& Create(const std::string& loginId, const NewPlayer& beginner);
    // Once in a server's life: the neighbours move in.
    void Settle();
    // Whoever changes his id may never hear that it was done, so the one before stays good until the new one is used.
    void ChangeLogin(Account& account, const std::string& loginId);
    void ForgetFormerLogin(Account& account);
    void Delete(Account& account);

    // News for a player, delivered one by one with the replies to his requests.
    void Push(std::int64_t seq, std::string event, const std::string& data = {});

    // Something that belongs to nobody: messages, ratings, offers. Changes are kept.
    template <class T>
    T& Shared(const std::string& name) {
        auto& thing = _shared[name];
        if (!thing.value) {
            const auto value = std::make_shared<T>();
            if (const std::string text = storage.Read("shared", name); !text.empty()) FromJson(text, *value);
            thing = {value, &kShape<T>};
        }
        thing.used = true;
        return *static_cast<T*>(thing.value.get());
    }

    const Net::Static::Static& ConfigOf(const Account& account) const { return content.Of(account.Player.Group).Config(); }

    bool HasChanges() const { return !_changed.empty(); }
    void Save(std::vector<Storage::Entry> alongWith = {});
    void Forget();

    const Content& content;
    Storage& storage;
    StandInStore& store;
    Clock& clock;
    Dice dice;

 private:
    struct Thing {
        std::shared_ptr<void> value;
        const Shape* shape = nullptr;
        bool used = false;  // since it was last saved
    };
    Account* Load(std::int64_t seq);

    std::map<std::int64_t, std::unique_ptr<Account>> _accounts;
    std::map<std::int64_t, bool> _changed;       // short ids; false: deleted
    std::map<std::string, std::string> _logins;  // changed login ids, with the short id or nothing
    std::map<std::string, Thing> _shared;
};

}  // namespace Server
