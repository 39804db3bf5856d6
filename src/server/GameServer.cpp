#include "server/GameServer.h"

#include <httplib.h>

#include <mutex>
#include <thread>

#include "base/Log.h"
#include "records/Replies.h"
#include "server/Api.h"

namespace {

constexpr std::string_view kSetting = "setting";

std::string KeyFrom(Storage& storage, const std::string& given) {
    if (!given.empty()) return given;
    std::string key = storage.Read(kSetting, "key");
    if (key.empty()) storage.Write({{kSetting, "key", key = SecureDigits(15)}});
    return key;
}

std::int64_t LastTime(const Storage& storage) {
    const std::string time = storage.Read(kSetting, "clock");
    return time.empty() ? 0 : std::stoll(time);
}

}  // namespace

struct GameServer::Parts {
    explicit Parts(const ServerOptions& options)
        : content(options.Content),
          storage(options.Data),
          key(KeyFrom(storage, options.Key)),
          clock(options.Speed, LastTime(storage)),
          store(content, storage, clock),
          world(content, storage, store, clock, options.Seed ? options.Seed : SecureSeed()),
          api(world, key, options.Developer) {
        world.Settle();
        http.set_tcp_nodelay(true);
        http.set_keep_alive_max_count(1'000'000);
        http.set_keep_alive_timeout(1);  // also how long the end of the server may take
        http.set_payload_max_length(4 << 20);
        http.new_task_queue = [players = options.Players] { return new httplib::ThreadPool(static_cast<std::size_t>(players)); };
        http.Get("/api", [](const httplib::Request&, httplib::Response& response) { response.set_content("OK", "text/plain"); });
        http.Post("/api", [this](const httplib::Request& request, httplib::Response& response) {
            const std::string message =
                request.has_file("msg") ? request.get_file_value("msg").content : request.get_param_value("msg");
            const std::lock_guard lock(mutex);
            Guarded("POST /api", [&] { response.set_content(api.Answer(message), "application/json"); });
        });
        http.Get("/static.json", [this](const httplib::Request& request, httplib::Response& response) {
            AnswerConfiguration(request.get_param_value("group"), request, response);
        });
        http.Get(R"(/static/([^/]+)\.json)", [this](const httplib::Request& request, httplib::Response& response) {
            AnswerConfiguration(request.matches[1].str(), request, response);
        });
        http.Post(R"(/store/(\w+))", [this](const httplib::Request& request, httplib::Response& response) {
            const std::lock_guard lock(mutex);
            std::string answer;
            Guarded("/store", [&] { answer = store.Answer(request.matches[1].str(), request.body); });
            if (answer.empty())
                response.status = 403;
            else
                response.set_content(answer, "application/json");
        });

        port = options.Port ? options.Port : http.bind_to_any_port(options.Host);
        if (port <= 0 || (options.Port && !http.bind_to_port(options.Host, options.Port)))
            throw std::runtime_error("cannot listen on port " + std::to_string(options.Port) + " of " + options.Host);
        listener = std::thread([this] { http.listen_after_bind(); });
        while (!http.is_running()) std::this_thread::yield();
    }

    ~Parts() {
        http.stop();
        if (listener.joinable()) listener.join();
    }

    void AnswerConfiguration(const std::string& group, const httplib::Request& request, httplib::Response& response) const {
        const Content::Document& document = content.Of(group);
        if (request.get_header_value("If-None-Match") == document.Cache()) {
            response.status = 304;
            return;
        }
        response.set_header("ETag", document.Cache());
        response.set_content_provider(document.Size(), "application/json",
                                      [&document](std::size_t offset, std::size_t length, httplib::DataSink& sink) {
                                          const std::string_view piece = document.PieceAt(offset).substr(0, length);
                                          return sink.write(piece.data(), piece.size());
                                      });
    }

    const Content content;
    Storage storage;
    const std::string key;
    Clock clock;
    StandInStore store;
    World world;
    Api api;
    mutable std::mutex mutex;  // over all but the content
    httplib::Server http;
    int port = 0;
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
    for (const std::int64_t seq : _parts->world.AllPlayers())
        _parts->world.Push(seq, "serverRestart", ToJson(Requests::ServerRestartData{secondsLeft}));
    _parts->world.Save();
}

std::shared_ptr<Net::AuthResponse::Player> GameServer::PlayerOf(const std::string& loginId) const {
    const std::lock_guard lock(_parts->mutex);
    const Account* account = loginId.empty() ? nullptr : _parts->world.FindByLogin(loginId);
    if (loginId.empty())
        for (const std::int64_t seq : _parts->world.AllPlayers())
            if (const Account* one = _parts->world.Find(seq); !one->Neighbour) account = one;
    return account ? std::make_shared<Net::AuthResponse::Player>(Clone(account->Player)) : nullptr;
}

std::string GameServer::LastGuest() const {
    const std::lock_guard lock(_parts->mutex);
    const Account* last = nullptr;
    for (const std::string& login : _parts->storage.Keys("login")) {
        const Account* account = login.starts_with("gen_") ? _parts->world.FindByLogin(login) : nullptr;
        if (!account || account->LoginId != login) continue;
        if (!last || account->Player.Service.TimeVisits > last->Player.Service.TimeVisits) last = account;
    }
    return last ? last->LoginId : "";
}
