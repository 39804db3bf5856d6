#include "server/Chat.h"

#include <algorithm>
#include <ctime>

#include "records/Social.h"
#include "records/static/Farm.h"
#include "server/Friendships.h"
#include "server/Letters.h"

namespace Server {

namespace Chat {

namespace {

// Columns: id, seq, until, remaining, data.
ChatMessage Read(const SqlRow& row) {
    ChatMessage message{row.Number(0), row.Number(1), {}, row.Number(2)};
    std::string error;
    if (!FromJson(row.Text(4), message.Message, &error)) throw std::runtime_error("message " + row.Text(0) + ": " + error);
    if (auto& asked = message.Message.Consum) asked->SharedAmount = asked->Amount - row.Number(3);
    return message;
}

// Notifies the friends who are playing. The others' games ask for new messages when they start.
void TellFriends(World& world, std::int64_t seq, std::string_view event, const ChatMessage& message) {
    constexpr std::int64_t kPlaying = 300;
    world.sql.Do(
        "INSERT INTO news (seq, event, data) SELECT f.other, $2, $3 FROM friend f JOIN player p ON p.seq = f.other "
        "WHERE f.seq = $1 AND p.seen > $4",
        {seq, event, ToJson(message), std::time(nullptr) - kPlaying});
}

}  // namespace

SharedList<ChatMessage> NewerThan(World& world, std::int64_t seq, std::int64_t id) {
    SqlNumbers speakers = Friendships::Of(world, seq);
    speakers.push_back(seq);
    auto rows = world.sql.Query(
        "SELECT id, seq, until, remaining, data FROM message WHERE seq IN LIST $1 AND id > $2 AND until > $3 "
        "AND (type = '' OR remaining > 0) ORDER BY id DESC LIMIT 60",
        {speakers, id, world.clock.Now()});
    SharedList<ChatMessage> messages;
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) messages.push_back(std::make_shared<ChatMessage>(Read(*row)));
    return messages;
}

std::optional<ChatMessage> Find(World& world, std::int64_t id, bool alsoExpired) {
    const auto rows = world.sql.Query("SELECT id, seq, until, remaining, data FROM message WHERE id = $1 AND until > $2",
                                      {id, alsoExpired ? 0 : world.clock.Now()});
    return rows.empty() ? std::nullopt : std::optional(Read(rows[0]));
}

std::int64_t Send(World& world, std::int64_t seq, const Net::ChatMessage::Message& message) {
    // Higher than all ids in the table, even if the counter was lost with a damaged file.
    const std::int64_t next = world.sql.Next("message"),
                       free = world.sql.Query("SELECT coalesce(max(id), 0) + 1 FROM message").at(0).Number(0);
    const ChatMessage sent{std::max(next, free), seq, message, world.clock.Now() + kLasts};
    world.sql.Do("INSERT INTO message (id, seq, until, type, remaining, data) VALUES ($1, $2, $3, $4, $5, $6)",
                 {sent.Id, seq, sent.Expire, message.Consum ? message.Consum->Type : "",
                  message.Consum ? message.Consum->Amount : 0, ToJson(message)});
    TellFriends(world, seq, "incomingChatMessages", sent);
    return sent.Id;
}

std::optional<std::int64_t> GiveOne(World& world, const ChatMessage& request, const Net::AuthResponse::Player& giver) {
    const auto left = world.sql.Query(
        "UPDATE message SET remaining = remaining - 1 WHERE id = $1 AND remaining > 0 RETURNING remaining", {request.Id});
    if (left.empty()) return {};
    Letters::AddTo(world, request.ShortUid, request.Id,
                   Letters::From(giver, Net::AuthResponse::Consum{request.Message.Consum->Type, 1}));
    const std::int64_t remaining = left[0].Number(0);
    if (remaining == 0) {
        ChatMessage done = request;
        done.Message.Consum->SharedAmount = done.Message.Consum->Amount;
        TellFriends(world, request.ShortUid, "chatRequestDone", done);
        world.Push(request.ShortUid, "chatRequestDone", ToJson(done));
    }
    return remaining;
}

void DeleteExpired(World& world) { world.sql.Do("DELETE FROM message WHERE until <= $1", {world.clock.Now()}); }

}  // namespace Chat

}  // namespace Server
