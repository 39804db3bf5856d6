// Moves the farms of old versions into the tables. Each was stored as one JSON text, by kind and key in `entry`.
#include <algorithm>

#include "base/Log.h"
#include "records/AppStore.h"
#include "records/Buildings.h"
#include "records/Slots.h"
#include "records/requests/Request.h"
#include "server/FarmRows.h"
#include "server/Schema.h"

namespace Server {

namespace {

constexpr std::size_t kLongestId = 64;

struct OldAccount {
    Account account;
    std::vector<Net::BaseResponse::BaseServerEvent> events;

    friend void Describe(auto& f, OldAccount& r) {
        f("loginId", r.account.LoginId)("formerLoginId", r.account.FormerLoginId)("player", r.account.Player);
        f("events", r.events)("sessionId", r.account.SessionId)("day", r.account.Day)("lastNow", r.account.LastNow);
        f("neighbour", r.account.Neighbour);
    }
};

struct OldSale {
    AppStore::Purchase purchase;
    std::string buyer;
    bool confirmed = false;

    friend void Describe(auto& f, OldSale& r) { f("purchase", r.purchase)("buyer", r.buyer)("confirmed", r.confirmed); }
};

template <class T>
void SortById(SharedList<T>& objects) {
    std::stable_sort(objects.begin(), objects.end(), [](const auto& a, const auto& b) { return a->Id < b->Id; });
}

void MoveIn(Sql& sql, const std::string& key) {
    OldAccount old;
    std::string error;
    if (!FromJson(ReadEntry(sql, "player", key), old, &error) || old.account.LoginId.size() > kLongestId) {
        LogLine(LogLevel::Error,
                "The old farm " + key + " cannot be moved into the tables: " + (error.empty() ? "its id is too long" : error));
        sql.Do("UPDATE entry SET kind = 'unreadable player' WHERE kind = 'player' AND key = $1", {key});
        return;
    }
    auto& player = old.account.Player;
    SortById(player.Builds);
    SortById(player.Slots);
    FarmRows rows;
    rows.Add(sql, old.account);
    rows.Save(sql, old.account);
    rows.SaveSeen(sql, player.ShortUid, player.Service.TimeVisits);
    for (const auto& event : old.events)
        sql.Later("INSERT INTO news (seq, event, data) VALUES ($1, $2, $3)", {player.ShortUid, event.Type, event.Data.Text});
}

}  // namespace

void MoveOldFarms(Sql& sql) {
    SqlTransaction transaction(sql);
    const auto keys = sql.Query("SELECT key FROM entry WHERE kind = 'player'");
    if (keys.empty()) return;
    std::int64_t last = 0;
    for (const SqlRow& key : keys) {
        MoveIn(sql, key.Text(0));
        last = std::max(last, key.Number(0));
    }
    for (const SqlRow& row : sql.Query("SELECT value FROM entry WHERE kind = 'storeSale'")) {
        OldSale sale;
        if (FromJson(row.Text(0), sale))
            sql.Do("INSERT INTO sale (token, buyer, confirmed, data) VALUES ($1, $2, $3, $4)",
                   {sale.purchase.PurchaseToken, sale.buyer, sale.confirmed, ToJson(sale.purchase)});
    }
    sql.Next("player", last);  // their ids are taken
    WriteEntry(sql, "setting", "settled", "1");
    sql.Do("DELETE FROM entry WHERE kind IN ('player', 'login', 'session', 'shared', 'storeSale')");
    transaction.Commit();
    LogLine(LogLevel::Info, std::to_string(keys.size()) + " farms have moved into the new tables");
}

}  // namespace Server
