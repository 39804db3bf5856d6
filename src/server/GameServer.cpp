#include "server/GameServer.h"

#include <event2/buffer.h>
#include <event2/event.h>
#include <event2/http.h>
#include <event2/keyvalq_struct.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <mutex>
#include <thread>

#include "base/Log.h"
#include "records/Replies.h"
#include "server/Api.h"
#include "server/FarmFile.h"
#include "server/Schema.h"
#include "server/Shared.h"

using namespace Server;

namespace {

constexpr std::string_view kSetting = "setting";
constexpr std::int64_t kChoresEvery = 60;

std::string KeyFrom(Sql& sql, const std::string& given) {
    if (!given.empty()) return given;
    std::string key = ReadEntry(sql, kSetting, "key");
    if (key.empty()) WriteEntry(sql, kSetting, "key", key = SecureDigits(15));
    return key;
}

Sql& WithTables(Sql& sql) {
    MakeTables(sql);
    MoveOldFarms(sql);
    return sql;
}

// Of all login ids that begin so, the one that was used last.
std::string LastLogin(Sql& sql, const std::string& beginning) {
    const auto last = sql.Ask(
        "SELECT login FROM player WHERE session IS NOT NULL AND substr(login, 1, $1) = $2 ORDER BY seen DESC, seq DESC LIMIT 1",
        {beginning.size(), beginning});
    return last.empty() ? "" : last[0].Text(0);
}

template <auto Free>
struct With {
    void operator()(auto* thing) const { Free(thing); }
};

std::string HeaderOf(evhttp_request* request, const char* name) {
    const char* value = evhttp_find_header(evhttp_request_get_input_headers(request), name);
    return value ? value : "";
}

std::string Decoded(const char* path) {
    std::size_t size = 0;
    const std::unique_ptr<char, With<std::free>> text(path ? evhttp_uridecode(path, 0, &size) : nullptr);
    return {text.get(), size};
}

// One value of "a=1&b=2".
std::string ValueOf(const char* query, const char* name) {
    evkeyvalq values{};
    if (!query || evhttp_parse_query_str(query, &values) != 0) return {};
    const char* value = evhttp_find_header(&values, name);
    const std::string text = value ? value : "";
    evhttp_clear_headers(&values);
    return text;
}

// A field of a form, whichever of the two ways it was sent.
std::string FieldOf(const std::string& type, const std::string& body, const std::string& name) {
    const std::size_t at = type.find("boundary=");
    if (at == type.npos) return ValueOf(body.c_str(), name.c_str());
    std::string boundary = type.substr(at + 9, type.find(';', at) - at - 9);
    std::erase(boundary, '"');
    const std::string line = "--" + boundary;
    for (std::size_t part = body.find(line); part != body.npos;) {
        const std::size_t start = body.find("\r\n\r\n", part), end = body.find("\r\n" + line, part);
        if (start == body.npos || end == body.npos || end < start + 4) return {};
        if (body.substr(part, start - part).find(" name=\"" + name + "\"") != body.npos)
            return body.substr(start + 4, end - start - 4);
        part = end + 2;
    }
    return {};
}

}  // namespace

struct GameServer::Parts {
    explicit Parts(const ServerOptions& options)
        : content(options.Content),
          file(options.Data),
          sql(WithTables(file.Tables())),
          key(KeyFrom(sql, options.Key)),
          clock(options.Speed, World::LastTime(sql)),
          store(content, sql, clock),
          world(content, sql, store, clock, options.Seed ? options.Seed : SecureSeed()),
          api(world, key, options.Developer) {
        signal(SIGPIPE, SIG_IGN);  // a player who hangs up must not end the server
        world.Settle();
        evhttp_set_timeout(http.get(), 60);
        evhttp_set_max_headers_size(http.get(), 64 << 10);
        evhttp_set_max_body_size(http.get(), 4 << 20);
        evhttp_set_allowed_methods(http.get(), EVHTTP_REQ_GET | EVHTTP_REQ_POST);
        evhttp_set_gencb(
            http.get(), [](evhttp_request* request, void* parts) { static_cast<Parts*>(parts)->Answer(request); }, this);
        evhttp_bound_socket* bound =
            evhttp_bind_socket_with_handle(http.get(), options.Host.c_str(), std::uint16_t(options.Port));
        sockaddr_storage address{};
        socklen_t size = sizeof address;
        if (!bound || getsockname(evhttp_bound_socket_get_fd(bound), reinterpret_cast<sockaddr*>(&address), &size) != 0)
            throw std::runtime_error("cannot listen on port " + std::to_string(options.Port) + " of " + options.Host);
        port = ntohs(address.ss_family == AF_INET6 ? reinterpret_cast<sockaddr_in6&>(address).sin6_port
                                                   : reinterpret_cast<sockaddr_in&>(address).sin_port);
        event_add(ended.get(), nullptr);
        listener = std::thread([this] { event_base_dispatch(base.get()); });
    }

    ~Parts() {
        if (listener.joinable()) {
            eventfd_write(end, 1);
            listener.join();
        }
        close(end);
    }

    void Answer(evhttp_request* request) {
        int status = 500;
        std::string text;
        Guarded("request", [&] { status = Answer(request, text); });
        evkeyvalq* headers = evhttp_request_get_output_headers(request);
        evhttp_add_header(headers, "Content-Type", text == "OK" ? "text/plain" : "application/json");
        evbuffer_add(evhttp_request_get_output_buffer(request), text.data(), text.size());
        evhttp_send_reply(request, status, nullptr, nullptr);
    }

    int Answer(evhttp_request* request, std::string& text) {
        const evhttp_uri* address = evhttp_request_get_evhttp_uri(request);
        const std::string path = Decoded(evhttp_uri_get_path(address));
        const auto between = [&path](std::string_view before, std::string_view after) {
            const bool fits = path.size() > before.size() + after.size() && path.starts_with(before) && path.ends_with(after);
            return fits ? path.substr(before.size(), path.size() - before.size() - after.size()) : "";
        };
        if (evhttp_request_get_command(request) == EVHTTP_REQ_GET) {
            if (path == "/api") return text = "OK", 200;
            if (path == "/static.json") return AnswerConfiguration(ValueOf(evhttp_uri_get_query(address), "group"), request);
            if (const std::string group = between("/static/", ".json"); !group.empty())
                return AnswerConfiguration(group, request);
            return 404;
        }
        evbuffer* bytes = evhttp_request_get_input_buffer(request);
        std::string body(evbuffer_get_length(bytes), '\0');
        evbuffer_copyout(bytes, body.data(), body.size());
        const std::lock_guard lock(mutex);
        if (path == "/api") {
            const std::string message = FieldOf(HeaderOf(request, "Content-Type"), body, "msg");
            const Api::Pack pack{message};
            Api::Reply reply = std::move(api.Answer({&pack, 1})[0]);
            world.Rest();
            Guarded("the copy of the farms", [this] { file.Copy(); });
            if (clock.Now() >= chores) {
                chores = clock.Now() + kChoresEvery;
                DoChores(world);
            }
            return text = std::move(reply.Text), reply.Status;
        }
        if (!path.starts_with("/store/")) return 404;
        text = store.Answer(between("/store/", ""), body);
        return text.empty() ? 403 : 200;
    }

    int AnswerConfiguration(const std::string& group, evhttp_request* request) const {
        const Content::Document& document = content.Of(group);
        if (HeaderOf(request, "If-None-Match") == document.Cache()) return 304;
        evhttp_add_header(evhttp_request_get_output_headers(request), "ETag", document.Cache().c_str());
        for (const std::string_view piece : document.Pieces())
            evbuffer_add_reference(evhttp_request_get_output_buffer(request), piece.data(), piece.size(), nullptr, nullptr);
        return 200;
    }

    const Content content;
    FarmFile file;
    Sql& sql;
    const std::string key;
    Clock clock;
    StandInStore store;
    World world;
    Api api;
    mutable std::mutex mutex;  // over all but the content
    std::unique_ptr<event_base, With<event_base_free>> base{event_base_new()};
    std::unique_ptr<evhttp, With<evhttp_free>> http{evhttp_new(base.get())};
    const int end = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    std::unique_ptr<event, With<event_free>> ended{event_new(
        base.get(), end, EV_READ, [](int, short, void* base) { event_base_loopbreak(static_cast<event_base*>(base)); },
        base.get())};
    int port = 0;
    std::int64_t chores = 0;  // when they are looked at again
    std::thread listener;
};

GameServer::GameServer(const ServerOptions& options) : _parts(new Parts(options)) {}
GameServer::~GameServer() = default;

int GameServer::Port() const { return _parts->port; }
const std::string& GameServer::Key() const { return _parts->key; }

std::int64_t GameServer::Now() const {
    const std::lock_guard lock(_parts->mutex);
    return _parts->clock.Now();
}

void GameServer::SetSpeed(double speed) {
    const std::lock_guard lock(_parts->mutex);
    _parts->clock.SetSpeed(speed);
}

void GameServer::SkipTime(std::int64_t seconds) {
    const std::lock_guard lock(_parts->mutex);
    _parts->clock.Skip(seconds);
}

void GameServer::SetMaintenance(bool on) {
    const std::lock_guard lock(_parts->mutex);
    _parts->api.SetMaintenance(on);
}

void GameServer::AnnounceRestart(int secondsLeft) {
    const std::lock_guard lock(_parts->mutex);
    _parts->world.PushToAll("serverRestart", ToJson(Requests::ServerRestartData{secondsLeft}));
}

std::shared_ptr<Net::AuthResponse::Player> GameServer::PlayerOf(const std::string& loginId) const {
    const std::lock_guard lock(_parts->mutex);
    World& world = _parts->world;
    const Account* account = world.FindByLogin(loginId.empty() ? LastLogin(_parts->sql, "") : loginId);
    const auto copy = account ? std::make_shared<Net::AuthResponse::Player>(Clone(account->Player)) : nullptr;
    if (copy) FillIn(world, *copy);
    world.Saved();
    return copy;
}

std::string GameServer::LastGuest() const {
    const std::lock_guard lock(_parts->mutex);
    return LastLogin(_parts->sql, "gen_");
}
