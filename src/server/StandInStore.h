#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "records/AppStore.h"
#include "server/Clock.h"
#include "server/Content.h"
#include "server/Sql.h"

namespace Server {

// Takes the place of the phone's app store: anybody may sign in, everything can be paid, nothing costs money.
class StandInStore {
 public:
    StandInStore(const Content& content, Sql& sql, Clock& clock) : _content(content), _sql(sql), _clock(clock) {}

    // The answer to a request under /store, or nothing when it is refused.
    std::string Answer(std::string_view what, std::string_view body);

    // Whether the store gave this token to the account when it signed in.
    bool Vouches(std::string_view id, std::string_view token) const;
    // What was paid with this token; nothing when the store never gave it out.
    std::optional<AppStore::Purchase> Find(std::string_view token) const;

 private:
    AppStore::Profile SignIn(const AppStore::SignIn& request);
    std::vector<AppStore::Article> Catalogue() const;
    std::string Buy(const AppStore::Buy& request);
    std::vector<AppStore::Purchase> Pending(const AppStore::Buy& request) const;
    std::string Confirm(const AppStore::Purchase& purchase);

    const Content& _content;
    Sql& _sql;
    Clock& _clock;
};

}  // namespace Server
