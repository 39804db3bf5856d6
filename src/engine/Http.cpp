#include "engine/Http.h"

#include <dlfcn.h>
#include <event2/buffer.h>
#include <event2/bufferevent.h>
#include <event2/dns.h>
#include <event2/event.h>
#include <event2/http.h>
#include <event2/keyvalq_struct.h>
#include <signal.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "base/Clock.h"
#include "base/Dice.h"
#include "base/Log.h"
#include "base/Paths.h"

// What the worker needs. It belongs to the worker until `done`, then to the main thread.
struct HttpCall::Work {
    // A connection, kept for the next request to the same place.
    struct Line {
        std::string place;  // "http://127.0.0.1:8080"
        evhttp_connection* connection = nullptr;
        bool closed = false, used = false;
        ~Line() { evhttp_connection_free(connection); }
    };

    HttpRequest request;
    HttpAnswer answer;
    std::string body;  // of the request
    std::atomic<float> progress = 0;
    std::atomic<bool> done = false, cancelled = false;
    std::optional<RealWork> busy;

    std::string url;  // where it was sent on to
    int sentOn = 0;
    std::size_t expected = 0;  // bytes of the answer
    std::string error;
    std::unique_ptr<Line> line;
    evhttp_request* sent = nullptr;
    event* tooLate = nullptr;
};

namespace {
using Work = HttpCall::Work;
using Line = Work::Line;

// Stands between the fields; nobody who writes into one can know it.
const std::string& Boundary() {
    static const std::string boundary = "----plowmere" + SecureDigits(24);
    return boundary;
}

// A call that somebody still waits for.
struct Delivery final : Bond {
    std::shared_ptr<HttpCall> call;
    std::function<void(const HttpAnswer&)> done;
    void OwnerGone() override { call->Cancel(); }
};

struct Client {
    std::mutex lock;
    std::condition_variable arrived;
    std::deque<std::shared_ptr<Work>> fresh;  // for the worker
    std::atomic<int> finished = 0;            // for the main thread
    std::atomic<bool> ending = false;
    const int bell = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    std::thread worker;
    std::vector<std::unique_ptr<Delivery>> deliveries;  // main thread only

    Client() {
        signal(SIGPIPE, SIG_IGN);  // a server that hangs up is an answer too
        worker = std::thread([this] { Run(); });
    }
    ~Client() {
        ending = true;
        Ring();
        worker.join();
        close(bell);
    }
    void Ring() { eventfd_write(bell, 1); }

    // The worker's part.
    event_base* base = nullptr;
    evdns_base* names = nullptr;
    std::vector<std::shared_ptr<Work>> active;
    std::vector<std::unique_ptr<Line>> spare;
    void Run();
    void Listen();
    void Begin(Work& work);
    std::unique_ptr<Line> LineTo(const std::string& scheme, const std::string& host, int port);
    void Take(Work& work, evhttp_request* answer);
    void Break(Work& work, std::string error);
    void Finish(Work& work);
};

std::unique_ptr<Client> client;  // from the first request on
Client* here = nullptr;          // the same, for what the worker is called back with; it outlives the one above by a moment

std::string HeaderOf(evhttp_request* answer, const char* name) {
    const char* value = evhttp_find_header(evhttp_request_get_input_headers(answer), name);
    return value ? value : "";
}

void TakeBody(evhttp_request* answer, void* to) {
    Work& work = *static_cast<Work*>(to);
    std::string& body = work.answer.Body;
    if (body.empty()) {
        work.expected = std::strtoull(HeaderOf(answer, "Content-Length").c_str(), nullptr, 10);
        if (work.expected < 1 << 28) body.reserve(work.expected);
    }
    evbuffer* bytes = evhttp_request_get_input_buffer(answer);
    const std::size_t start = body.size(), count = evbuffer_get_length(bytes);
    body.resize(start + count);
    evbuffer_copyout(bytes, body.data() + start, count);
    if (work.expected) work.progress = float(std::min(1.0, double(body.size()) / double(work.expected)));
}

void TakeError(evhttp_request_error error, void* to) {
    static_cast<Work*>(to)->error = error == EVREQ_HTTP_TIMEOUT          ? "no answer in time"
                                    : error == EVREQ_HTTP_INVALID_HEADER ? "no HTTP"
                                                                         : "there is no connection, or it broke off";
}

// The form as it goes over the wire.
std::string Form(const std::vector<std::pair<std::string, std::string>>& fields) {
    std::string form;
    std::size_t size = 0;
    for (auto& [name, value] : fields) size += name.size() + value.size() + 100;
    form.reserve(size + 60);
    for (auto& [name, value] : fields) {
        form.append("--")
            .append(Boundary())
            .append("\r\nContent-Disposition: form-data; name=\"")
            .append(name)
            .append("\"\r\n\r\n");
        form.append(value).append("\r\n");
    }
    return form.append("--").append(Boundary()).append("--\r\n");
}

timeval Interval(double seconds) { return {time_t(seconds), suseconds_t((seconds - double(time_t(seconds))) * 1e6)}; }

// What encrypts is large, and only a secure address needs it.
bufferevent* Encrypted(event_base* base, const std::string& host) {
    using Open = bufferevent*(event_base*, const char*);
    static Open* const open = [] {
        void* library = dlopen(BuildFolder("/libhttps.so").c_str(), RTLD_NOW);
        if (!library) LogLine(LogLevel::Error, std::string("There are no secure connections: ") + dlerror());
        return library ? reinterpret_cast<Open*>(dlsym(library, "OpenEncrypted")) : nullptr;
    }();
    return open ? open(base, host.c_str()) : nullptr;
}

// The address that an answer from `url` sends on to.
std::string SentOn(const std::string& url, const std::string& to) {
    const std::size_t host = url.find("://") + 3, path = std::min(url.find_first_of("/?#", host), url.size());
    if (to.starts_with("//")) return url.substr(0, host - 2) + to;
    if (to[0] == '/') return url.substr(0, path) + to;
    if (const std::size_t end = to.find_first_of(":/?#"); end != to.npos && to[end] == ':') return to;  // a whole one
    const std::string folder = url.substr(0, std::min(url.find_first_of("?#", path), url.size()));
    return (path == folder.size() ? folder + "/" : folder.substr(0, folder.rfind('/') + 1)) + to;
}

std::unique_ptr<Line> Client::LineTo(const std::string& scheme, const std::string& host, int port) {
    const std::string place = scheme + "://" + host + ":" + std::to_string(port);
    const auto kept = std::find_if(spare.begin(), spare.end(), [&](auto& line) { return !line->closed && line->place == place; });
    if (kept != spare.end()) {
        auto line = std::move(*kept);
        spare.erase(kept);
        line->used = true;
        return line;
    }
    const bool longNumber = host[0] == '[', isName = !longNumber && host.find_first_not_of("0123456789.") != host.npos;
    const std::string target = longNumber ? host.substr(1, host.size() - 2) : host;
    bufferevent* way = scheme == "https" ? Encrypted(base, target) : bufferevent_socket_new(base, -1, BEV_OPT_CLOSE_ON_FREE);
    if (!way) return nullptr;
    if (isName && !names) {
        names = evdns_base_new(base, EVDNS_BASE_INITIALIZE_NAMESERVERS | EVDNS_BASE_DISABLE_WHEN_INACTIVE);
    } else if (isName) {  // the machine may have changed networks since
        evdns_base_clear_nameservers_and_suspend(names);
        evdns_base_resolv_conf_parse(names, DNS_OPTION_NAMESERVERS, "/etc/resolv.conf");
        evdns_base_resume(names);
    }
    auto line = std::make_unique<Line>();
    line->place = place;
    line->connection = evhttp_connection_base_bufferevent_new(base, names, way, target.c_str(), std::uint16_t(port));
    evhttp_connection_set_closecb(
        line->connection, [](evhttp_connection*, void* closed) { static_cast<Line*>(closed)->closed = true; }, line.get());
    return line;
}

void Client::Begin(Work& work) {
    const HttpRequest& request = work.request;
    const std::unique_ptr<evhttp_uri, decltype(&evhttp_uri_free)> address(evhttp_uri_parse(work.url.c_str()), evhttp_uri_free);
    const auto part = [&](auto get) { return std::string(address && get(address.get()) ? get(address.get()) : ""); };
    const std::string scheme = part(evhttp_uri_get_scheme), host = part(evhttp_uri_get_host), query = part(evhttp_uri_get_query);
    if (host.empty() || (scheme != "http" && scheme != "https")) return Break(work, "this is no address of the net");
    const int port = evhttp_uri_get_port(address.get());
    work.line = LineTo(scheme, host, port > 0 ? port : scheme == "https" ? 443 : 80);
    if (!work.line) return Break(work, "there are no secure connections");

    work.sent = evhttp_request_new([](evhttp_request* answer, void* to) { here->Take(*static_cast<Work*>(to), answer); }, &work);
    evhttp_request_set_chunked_cb(work.sent, TakeBody);
    evhttp_request_set_error_cb(work.sent, TakeError);
    evkeyvalq* headers = evhttp_request_get_output_headers(work.sent);
    evhttp_add_header(headers, "Host", (port > 0 ? host + ":" + std::to_string(port) : host).c_str());
    for (auto& [name, value] : request.Headers) evhttp_add_header(headers, name.c_str(), value.c_str());
    if (!request.Fields.empty())
        evhttp_add_header(headers, "Content-Type", ("multipart/form-data; boundary=" + Boundary()).c_str());
    evbuffer_add(evhttp_request_get_output_buffer(work.sent), work.body.data(), work.body.size());
    const timeval idle = Interval(request.IdleTimeout > 0 ? request.IdleTimeout : 86400);
    evhttp_connection_set_timeout_tv(work.line->connection, &idle);
    const std::string path = part(evhttp_uri_get_path);
    // Must come last: it may be over at once.
    evhttp_make_request(work.line->connection, work.sent, work.body.empty() ? EVHTTP_REQ_GET : EVHTTP_REQ_POST,
                        ((path.empty() ? "/" : path) + (query.empty() ? "" : "?" + query)).c_str());
}

void Client::Take(Work& work, evhttp_request* answer) {
    work.sent = nullptr;
    const int status = answer ? evhttp_request_get_response_code(answer) : 0;
    if (status == 0) {
        // A kept line may have been hung up just now.
        const bool again = work.line->used && work.error != "no answer in time" && work.answer.Body.empty();
        work.line->closed = true;
        spare.push_back(std::move(work.line));
        return again ? Begin(work) : Break(work, work.error.empty() ? "nobody answers there" : work.error);
    }
    work.answer.Headers.clear();
    for (const evkeyval* header = evhttp_request_get_input_headers(answer)->tqh_first; header; header = header->next.tqe_next) {
        std::string name = header->key;
        for (char& letter : name)
            if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
        work.answer.Headers[std::move(name)] = header->value;
    }
    const std::string to = HeaderOf(answer, "Location");
    if (status / 100 == 3 && !to.empty() && work.body.empty()) {
        const bool wasSecure = work.line->place.starts_with("https:");
        work.url = SentOn(work.url, to);
        work.answer.Body.clear();
        spare.push_back(std::move(work.line));
        if (++work.sentOn > 5) return Break(work, "sent on and on");
        if (wasSecure && !work.url.starts_with("https:")) return Break(work, "sent on to where everybody can listen");
        return Begin(work);
    }
    work.answer.Status = status;
    if (!work.answer.Ok()) work.answer.Error = "HTTP status " + std::to_string(status);
    work.progress = 1;
    Finish(work);
}

void Client::Break(Work& work, std::string error) {
    if (work.sent) evhttp_cancel_request(std::exchange(work.sent, nullptr));
    if (work.line) work.line->closed = true;
    work.answer = {.Error = std::move(error)};
    Finish(work);
}

void Client::Finish(Work& work) {
    if (work.tooLate) event_free(std::exchange(work.tooLate, nullptr));
    if (work.line) spare.push_back(std::move(work.line));
    auto at = std::find_if(active.begin(), active.end(), [&](auto& one) { return one.get() == &work; });
    auto kept = std::move(*at);
    active.erase(at);
    {
        std::lock_guard guard(lock);
        kept->done = true;
        ++finished;
        arrived.notify_all();
    }
    kept->busy.reset();  // only now may a stepped clock run on
}

void Client::Listen() {
    eventfd_t rings;
    eventfd_read(bell, &rings);
    std::erase_if(spare, [](auto& line) { return line->closed; });  // here nobody stands on one
    std::unique_lock guard(lock);
    while (!fresh.empty()) {
        Work& work = *active.emplace_back(std::move(fresh.front()));
        fresh.pop_front();
        guard.unlock();
        if (work.request.Timeout > 0) {
            work.tooLate = evtimer_new(
                base, [](int, short, void* late) { here->Break(*static_cast<Work*>(late), "no answer in time"); }, &work);
            const timeval time = Interval(work.request.Timeout);
            evtimer_add(work.tooLate, &time);
        }
        Begin(work);
        guard.lock();
    }
    guard.unlock();
    for (std::size_t i = active.size(); i-- > 0;)
        if (active[i]->cancelled || ending) Break(*active[i], "cancelled");
    if (ending) event_base_loopbreak(base);
}

void Client::Run() {
    here = this;
    base = event_base_new();
    event* rung =
        event_new(base, bell, EV_READ | EV_PERSIST, [](int, short, void* self) { static_cast<Client*>(self)->Listen(); }, this);
    event_add(rung, nullptr);
    event_base_dispatch(base);
    event_free(rung);
    spare.clear();
    if (names) evdns_base_free(names, 0);
    event_base_free(base);
}
}  // namespace

void HttpCall::Cancel() {
    if (IsDone || !Half || Half->cancelled) return;
    Half->cancelled = true;
    if (client) client->Ring();
}

std::shared_ptr<HttpCall> Http::Send(Owner& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done) {
    if (!client) client = std::make_unique<Client>();
    auto work = std::make_shared<Work>();
    work->body = request.Fields.empty() ? std::move(request.Body) : Form(request.Fields);
    work->url = request.Url;
    work->request = std::move(request);
    work->busy.emplace();

    auto delivery = std::make_unique<Delivery>();
    auto call = std::make_shared<HttpCall>();
    call->Half = work;
    delivery->call = call;
    delivery->done = std::move(done);
    delivery->BindTo(owner);
    client->deliveries.push_back(std::move(delivery));
    {
        std::lock_guard guard(client->lock);
        client->fresh.push_back(std::move(work));
    }
    client->Ring();
    return call;
}

void Http::Step() {
    if (!client) return;
    for (auto& delivery : client->deliveries) delivery->call->Progress = delivery->call->Half->progress;
    if (client->finished == 0) return;
    std::vector<std::unique_ptr<Delivery>> ready;
    for (auto& delivery : client->deliveries)
        if (delivery->call->Half->done) ready.push_back(std::move(delivery));
    std::erase(client->deliveries, nullptr);
    client->finished -= int(ready.size());
    for (auto& delivery : ready) {
        HttpCall& call = *delivery->call;
        bool wanted = !call.Half->cancelled && delivery->BoundTo();
        call.Answer = std::move(call.Half->answer);
        call.IsDone = true;
        if (wanted && delivery->done) Guarded("answer", [&] { delivery->done(call.Answer); });
    }
}

bool Http::Flush(float seconds) {
    auto end = std::chrono::steady_clock::now() +
               std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<float>(seconds));
    while (InFlight() > 0) {
        {
            std::unique_lock guard(client->lock);
            if (!client->arrived.wait_until(guard, end, [] { return client->finished > 0; })) return false;
        }
        Step();
    }
    return true;
}

int Http::InFlight() { return client ? int(client->deliveries.size()) : 0; }
void Http::Close() { client.reset(); }
