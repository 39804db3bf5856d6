#include "web/WebServer.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <strings.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <map>
#include <stdexcept>
#include <thread>
#include <vector>

#include "content/Stock.h"
#include "server/GameServer.h"
#include "web/Connections.h"
#include "web/Delivery.h"
#include "web/Form.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr std::size_t kLongestBody = 256 << 10;
constexpr std::size_t kLargestBatch = 256;  // requests that are saved in one transaction
constexpr auto kBatchWait = 10ms;           // how long the first request of a batch waits for others
constexpr auto kHeavy = 8ms;                // a request that probably takes longer is heavy
constexpr auto kHeavyEvery = 200ms;         // time between turns of heavy requests, while there are lighter ones
constexpr auto kLongestTurn = 10s;          // after waiting for this long, a request no longer counts as heavy
constexpr auto kRetryGuest = 1s;            // time until the login of a guest is tried again, after too many new ones
constexpr unsigned kSpareFiles = 64;        // open files for everything but connections

constexpr std::string_view kContent = "/content/";  // followed by the name of a file

// An address as text. Of an IPv6 address only the network part, because a single customer has all addresses in it.
std::string Text(const sockaddr* address) {
    char text[INET6_ADDRSTRLEN] = "";
    if (address->sa_family == AF_INET6) {
        in6_addr network = reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr;
        if (IN6_IS_ADDR_V4MAPPED(&network)) return inet_ntop(AF_INET, network.s6_addr + 12, text, sizeof text);
        std::memset(network.s6_addr + 8, 0, 8);
        inet_ntop(AF_INET6, &network, text, sizeof text);
    } else {
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(address)->sin_addr, text, sizeof text);
    }
    return text;
}

// The same for an address in a header.
std::string Text(const std::string& written) {
    sockaddr_in6 address{};
    address.sin6_family = AF_INET6;
    const bool isLong = inet_pton(AF_INET6, written.c_str(), &address.sin6_addr) == 1;
    return isLong ? Text(reinterpret_cast<const sockaddr*>(&address)) : written;
}

using Address = std::unique_ptr<addrinfo, decltype(&freeaddrinfo)>;

Address Find(const std::string& host, const std::string& port) {
    addrinfo hints{}, *found = nullptr;
    hints.ai_flags = AI_PASSIVE;
    hints.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(host.c_str(), port.empty() ? nullptr : port.c_str(), &hints, &found) != 0)
        throw std::runtime_error("cannot find the address " + host);
    return {found, freeaddrinfo};
}

// Opens the socket on which the server listens. Left to it, libmicrohttpd doesn't say why it cannot.
int Listen(const std::string& host, const std::string& port) {
    const auto found = Find(host, port);
    const int opened = socket(found->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (opened >= 0) {
        const int on = 1, off = 0;
        setsockopt(opened, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        if (found->ai_family == AF_INET6) setsockopt(opened, IPPROTO_IPV6, IPV6_V6ONLY, &off, sizeof off);
        if (bind(opened, found->ai_addr, found->ai_addrlen) == 0 && listen(opened, SOMAXCONN) == 0) return opened;
    }
    const std::string reason = std::strerror(errno);
    if (opened >= 0) close(opened);
    throw std::runtime_error("cannot listen on port " + port + " of " + host + ": " + reason);
}

// The value of a header. If there are several of the same name, the last one: a proxy may add its own below what the client
// has sent.
std::string HeaderOf(MHD_Connection* handle, const char* name) {
    std::pair<const char*, std::string> wanted{name, ""};
    const auto look = [](void* wanted, MHD_ValueKind, const char* name, const char* value) {
        auto& [key, text] = *static_cast<std::pair<const char*, std::string>*>(wanted);
        if (strcasecmp(name, key) == 0) text = value ? value : "";
        return MHD_YES;
    };
    MHD_get_connection_values(handle, MHD_HEADER_KIND, look, &wanted);
    return wanted.second;
}

// How many connections the limit for open files allows. Raises that limit first.
unsigned MostConnections() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = std::min<rlim_t>(files.rlim_max, 1 << 16);
    setrlimit(RLIMIT_NOFILE, &files);
    getrlimit(RLIMIT_NOFILE, &files);
    return unsigned(files.rlim_cur) - kSpareFiles;
}

struct Exchange {
    Connection* connection = nullptr;
    MHD_Connection* handle = nullptr;
    GameServer::Request request;
    Clock::time_point since = Clock::now();  // when it arrived; or in the future: when it is tried again
    Clock::duration guess{};                 // estimated time to answer it
    int place = 0;                           // position among the waiting requests of its address
    bool isWaitingGuest = false;             // a login that waits because of too many new guests

    // The requests of an address are answered in the order of this duration, the shortest first: the estimated time, plus the
    // time that the connection has used lately.
    Clock::duration Burden(Clock::time_point now) const {
        return now >= since + kLongestTurn ? Clock::duration() : Used(now) + guess;
    }
    // Whether the request will probably take long, or its connection has used much time lately.
    bool IsHeavy(Clock::time_point now) const { return now < since + kLongestTurn && guess + Used(now) / 10 > kHeavy; }

 private:
    Clock::duration Used(Clock::time_point now) const {
        return request.From == connection->address ? connection->Used(now)
                                                   : Clock::duration();  // players share a proxy's connections
    }
};

}  // namespace

struct WebServer::Parts {
    Parts(GameServer& server, const WebOptions& options) : server(server), options(options) {
        const int opened = Listen(options.Host, std::to_string(options.Port));
        daemon = MHD_start_daemon(MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME, 0, Admit, this, Receive, this,
                                  MHD_OPTION_LISTEN_SOCKET, opened, MHD_OPTION_CONNECTION_LIMIT, MostConnections(),
                                  MHD_OPTION_NOTIFY_CONNECTION, Connected, this, MHD_OPTION_URI_LOG_CALLBACK, Begun, this,
                                  MHD_OPTION_NOTIFY_COMPLETED, Completed, this, MHD_OPTION_END);
        if (!daemon) throw std::runtime_error("cannot start the web server");
        events = MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd;
        listener = std::thread([this] { Serve(); });
    }

    ~Parts() {
        if (listener.joinable()) {
            eventfd_write(end, 1);
            listener.join();
        }
        if (daemon) MHD_stop_daemon(daemon);
        close(end);
    }

    void Serve() {
        for (auto tidied = Clock::now();;) {
            MHD_UNSIGNED_LONG_LONG soon = 1000;
            MHD_get_timeout(daemon, &soon);
            if (std::ranges::any_of(waiting, &Parts::IsDue)) soon = 0;
            pollfd ready[] = {{events, POLLIN, 0}, {end, POLLIN, 0}};
            poll(ready, 2, int(std::min<MHD_UNSIGNED_LONG_LONG>(soon, 1000)));
            if (ready[1].revents) return Finish();
            // Also receives what other clients have sent already, to answer it in the same transaction.
            const auto latest = Clock::now() + kBatchWait;
            do MHD_run(daemon);
            while (!waiting.empty() && waiting.size() < kLargestBatch && Clock::now() < latest && poll(ready, 1, 0) > 0);
            AnswerSome();
            if (const auto now = Clock::now(); now > tidied + 1s) {
                tidied = now;
                connections.CloseExpired();
                server.Tidy();
            }
        }
    }

    // Answers all waiting requests, because none may be left when the daemon stops. New ones are refused.
    void Finish() {
        isClosing = true;
        while (!waiting.empty()) AnswerSome();
        MHD_run(daemon);
    }

    static bool IsDue(const Exchange* one) { return one->since <= Clock::now(); }

    // The requests that are answered next: one of each address, then a second of each, and so on. So an address that sends
    // many delays only its own. Of one address, which may be a whole school, light requests go first. Heavy ones have a turn
    // every `kHeavyEvery`, or when nothing else waits.
    std::vector<Exchange*> NextRequests() {
        std::vector<Exchange*> due;
        std::ranges::copy_if(waiting, std::back_inserter(due), [&](const Exchange* one) { return isClosing || IsDue(one); });
        const auto now = Clock::now();
        const auto isHeavy = [now](const Exchange* one) { return one->IsHeavy(now); };
        if (now >= lastHeavyTurn + kHeavyEvery || std::ranges::all_of(due, isHeavy))
            lastHeavyTurn = now;
        else
            std::erase_if(due, isHeavy);
        std::ranges::stable_sort(due, {}, [now](const Exchange* one) { return one->Burden(now); });
        std::map<std::string_view, int> count;
        for (Exchange* one : due) one->place = count[one->request.From]++;
        std::ranges::stable_sort(due, {}, &Exchange::place);
        if (due.size() > kLargestBatch) due.resize(kLargestBatch);
        return due;
    }

    void AnswerSome() {
        const std::vector<Exchange*> turn = NextRequests();
        if (turn.empty()) return;
        std::vector<GameServer::Request> requests;
        for (Exchange* one : turn) {
            one->request.MayWait = one->place > 0;
            requests.push_back(std::move(one->request));
        }
        const auto replies = server.Answer(requests);
        const auto now = Clock::now();
        for (std::size_t i = 0; i < replies.size(); ++i) {
            Exchange& one = *turn[i];
            const bool isTooMany =
                replies[i].Status == MHD_HTTP_TOO_MANY_REQUESTS && !isClosing && MayKeepWaiting(one, requests[i].From);
            if (replies[i].Status == 0 || isTooMany) {
                one.request = std::move(requests[i]);
                if (isTooMany) one.since = now + kRetryGuest;
                continue;
            }
            if (one.isWaitingGuest && --waitingGuests[requests[i].From] == 0) waitingGuests.erase(requests[i].From);
            std::erase(waiting, &one);
            one.connection->AddUsed(now, replies[i].Took);
            if (one.connection->address != proxy) one.connection->session = replies[i].Session;
            connections.StartReply(*one.connection);
            Send(one.handle, replies[i], requests[i].Path == "/api" && !requests[i].IsPost ? offer : "");
            MHD_resume_connection(one.handle);
        }
        MHD_run(daemon);  // sends the replies
        server.Tidy();
    }

    // Whether a login that came after too many new guests may wait on its connection. Only some logins of an address may, so
    // that others there, or behind the same proxy, can still connect. The rest get status 429 and have to try again.
    bool MayKeepWaiting(Exchange& one, const std::string& from) {
        if (!one.isWaitingGuest && waitingGuests[from] < options.ConnectionsPerAddress / 2) {
            one.isWaitingGuest = true;
            ++waitingGuests[from];
        }
        return one.isWaitingGuest;
    }

    static MHD_Result Send(MHD_Connection* handle, const GameServer::Reply& reply, const std::string& offer = {}) {
        MHD_Response* response = nullptr;
        if (reply.Pieces.empty()) {
            response =
                MHD_create_response_from_buffer(reply.Text.size(), const_cast<char*>(reply.Text.data()), MHD_RESPMEM_MUST_COPY);
        } else {
            std::vector<MHD_IoVec> pieces;
            for (const std::string_view piece : reply.Pieces) pieces.push_back({piece.data(), piece.size()});
            response = MHD_create_response_from_iovec(pieces.data(), unsigned(pieces.size()), nullptr, nullptr);
        }
        MHD_add_response_header(response, "Content-Type", reply.Text == "OK" ? "text/plain" : "application/json");
        if (!reply.Tag.empty()) MHD_add_response_header(response, "ETag", reply.Tag.c_str());
        if (!offer.empty()) MHD_add_response_header(response, "X-Content", offer.c_str());
        if (reply.Status == MHD_HTTP_TOO_MANY_REQUESTS) MHD_add_response_header(response, "Connection", "close");
        const MHD_Result queued = MHD_queue_response(handle, unsigned(reply.Status), response);
        MHD_destroy_response(response);
        return queued;
    }

    static Parts& The(void* parts) { return *static_cast<Parts*>(parts); }

    static Connection* ConnectionOf(MHD_Connection* handle) {
        return static_cast<Connection*>(MHD_get_connection_info(handle, MHD_CONNECTION_INFO_SOCKET_CONTEXT)->socket_context);
    }

    static MHD_Result Admit(void* parts, const sockaddr* address, socklen_t) {
        return The(parts).connections.MayOpen(Text(address)) ? MHD_YES : MHD_NO;
    }

    static void Connected(void* parts, MHD_Connection* handle, void** context, MHD_ConnectionNotificationCode code) {
        Connections& connections = The(parts).connections;
        if (code == MHD_CONNECTION_NOTIFY_STARTED)
            *context = &connections.Open(MHD_get_connection_info(handle, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd,
                                         Text(MHD_get_connection_info(handle, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr));
        else
            connections.Close(*static_cast<Connection*>(*context));
    }

    // Called when the first line of a request has arrived.
    static void* Begun(void* parts, const char*, MHD_Connection* handle) {
        ConnectionOf(handle)->deadline = Clock::now() + std::chrono::seconds(The(parts).options.RequestTimeout);
        return nullptr;
    }

    static void Completed(void* parts, MHD_Connection*, void** context, MHD_RequestTerminationCode) {
        auto* exchange = static_cast<Exchange*>(std::exchange(*context, nullptr));
        if (!exchange) return;
        The(parts).connections.WaitForRequest(*exchange->connection);
        delete exchange;
    }

    // Called after the headers, for each piece of the body, and at the end of the request.
    static MHD_Result Receive(void* parts, MHD_Connection* handle, const char* path, const char* method, const char*,
                              const char* bytes, std::size_t* count, void** context) {
        const bool isFirst = !*context;
        if (isFirst) *context = new Exchange{ConnectionOf(handle), handle, {}};
        auto& exchange = *static_cast<Exchange*>(*context);
        GameServer::Request& request = exchange.request;
        if (isFirst) {
            request.Path = path;
            request.IsPost = std::strcmp(method, "POST") == 0;
            if (!request.IsPost && std::strcmp(method, "GET") != 0 && std::strcmp(method, "HEAD") != 0)
                return Send(handle, {.Status = 405});
            if (std::strtoull(HeaderOf(handle, "Content-Length").c_str(), nullptr, 10) > kLongestBody)
                return Send(handle, {.Status = 413});
            return MHD_YES;
        }
        if (*count > 0) {
            if (request.Text.size() + *count > kLongestBody) return MHD_NO;
            request.Text.append(bytes, std::exchange(*count, 0));
            return MHD_YES;
        }
        return The(parts).Take(exchange);
    }

    // Puts a complete request into the queue. Its connection is suspended until it is answered.
    MHD_Result Take(Exchange& exchange) {
        if (isClosing) return MHD_NO;
        MHD_Connection* handle = exchange.handle;
        GameServer::Request& request = exchange.request;
        if (options.Content && request.Path.starts_with(kContent)) {
            connections.StartReply(*exchange.connection);
            return Deliver(handle, *options.Content, std::string_view(request.Path).substr(kContent.size()));
        }
        exchange.connection->deadline = Clock::time_point::max();
        const auto add = [](void* query, MHD_ValueKind, const char* name, const char* value) {
            *static_cast<std::string*>(query) += std::string(name) + "=" + (value ? value : "") + "&";
            return MHD_YES;
        };
        MHD_get_connection_values(handle, MHD_GET_ARGUMENT_KIND, add, &request.Query);
        request.KnownTag = HeaderOf(handle, "If-None-Match");
        request.Secret = HeaderOf(handle, "X-Session");
        request.Token = HeaderOf(handle, "X-Account");
        request.From = exchange.connection->address;
        request.Known = exchange.connection->session;
        const std::string chain = HeaderOf(handle, "X-Forwarded-For");
        request.IsLocal = chain.empty() && (request.From == "127.0.0.1" || request.From == "::");  // Text turns ::1 into ::
        const bool isProxys = chain.empty() && request.From == proxy;  // a request of the proxy itself
        if (!request.IsLocal &&
            ((request.Path == "/api/health" && !isProxys) || (request.Path.starts_with("/store/") && !options.StoreForAll)))
            return Send(handle, {.Status = 404});
        if (request.From == proxy && !chain.empty()) {
            // Only the last address is from the proxy: clients can invent the others.
            const std::string own = chain.substr(chain.find_last_of(", ") + 1);
            if (!own.empty()) request.From = Text(own);
            request.Country = HeaderOf(handle, "X-Country");
        }
        if (request.IsPost && request.Path == "/api")
            request.Text = FieldOf(HeaderOf(handle, "Content-Type"), request.Text, "msg");
        exchange.guess = GameServer::Guess(request);
        waiting.push_back(&exchange);
        MHD_suspend_connection(handle);
        return MHD_YES;
    }

    GameServer& server;
    const WebOptions options;
    const std::string proxy = options.Proxy.empty() ? "" : Text(Find(options.Proxy, "")->ai_addr);
    const std::string offer = options.Content ? options.Content->Offered.Text() : "";
    MHD_Daemon* daemon = nullptr;
    int events = -1;
    const int end = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    Connections connections{options.ConnectionsPerAddress, std::chrono::seconds(options.IdleTimeout), proxy};
    std::vector<Exchange*> waiting;
    std::map<std::string, int> waitingGuests;  // number of waiting logins of new guests, by address
    bool isClosing = false;
    Clock::time_point lastHeavyTurn;  // when heavy requests were answered last
    std::thread listener;
};

WebServer::WebServer(GameServer& server, const WebOptions& options) : _parts(new Parts(server, options)) {}
WebServer::~WebServer() = default;

int WebServer::Port() const { return MHD_get_daemon_info(_parts->daemon, MHD_DAEMON_INFO_BIND_PORT)->port; }
