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

// Replaces the phone's app store: anybody may sign in, and every purchase succeeds without costing money.
class StandInStore {
 public:
    StandInStore(const Content& content, Sql& sql, Clock& clock) : _content(content), _sql(sql), _clock(clock) {}

    // The reply to a request under /store; `what` is the rest of the path. Empty when the request is refused.
    std::string Answer(std::string_view what, std::string_view body);

    // Whether the store gave this token to the account when it signed in.
    bool Vouches(std::string_view id, std::string_view token) const;
    // The purchase with this token. Empty when there is none.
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
