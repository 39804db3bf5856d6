// Sends requests to other machines over HTTP and HTTPS, if necessary through a proxy. With HTTPS the server needs a valid
// certificate. The game loads this library at the first such request.
#include <curl/curl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <signal.h>
#include <sys/socket.h>

#include <algorithm>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/Courier.h"

namespace {
constexpr int kMostRedirects = 5;
constexpr std::size_t kMostHeaders = 200;
constexpr int kUnreachable = 10;  // seconds without any sign of the other machine, until the connection counts as lost

struct Exchange {
    std::shared_ptr<HttpExchange> its;
    CURL* handle = curl_easy_init();
    curl_mime* form = nullptr;
    curl_slist* headers = nullptr;
    int redirects = 0;
    char error[CURL_ERROR_SIZE] = {};

    explicit Exchange(std::shared_ptr<HttpExchange> exchange);
    ~Exchange() {
        curl_easy_cleanup(handle);
        curl_mime_free(form);
        curl_slist_free_all(headers);
    }
    bool IsPost() const { return !its->Request.Fields.empty() || !its->Request.Body.empty(); }
    bool FollowsRedirect();
};

std::size_t TakeBody(const char* bytes, std::size_t, std::size_t count, void* to) {
    HttpExchange& its = *static_cast<Exchange*>(to)->its;
    if (its.Answer.Body.size() + count > its.Request.Most) return 0;  // aborts the transfer
    its.Answer.Body.append(bytes, count);
    return count;
}

std::size_t TakeHeader(const char* bytes, std::size_t, std::size_t count, void* to) {
    auto& headers = static_cast<Exchange*>(to)->its->Answer.Headers;
    const std::string_view line(bytes, count);
    const std::size_t colon = line.find(':');
    if (headers.size() > kMostHeaders) return 0;
    if (line.starts_with("HTTP/")) headers.clear();  // the headers before belong to a redirect
    if (colon == line.npos) return count;
    const std::size_t start = line.find_first_not_of(" \t", colon + 1), end = line.find_last_not_of(" \t\r\n");
    std::string name(line.substr(0, colon));
    for (char& letter : name)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    headers[std::move(name)] = start <= end && end != line.npos ? line.substr(start, end + 1 - start) : "";
    return count;
}

int TakeProgress(void* to, curl_off_t expected, curl_off_t arrived, curl_off_t, curl_off_t) {
    if (expected > 0) static_cast<Exchange*>(to)->its->Progress = float(double(arrived) / double(expected));
    return 0;
}

// Lets the system end a connection when the other machine no longer confirms anything. A server that is only slow with its
// answer is not affected, because its machine still confirms.
int WatchConnection(void*, curl_socket_t socket, curlsocktype) {
    const auto set = [socket](int level, int option, int value) { setsockopt(socket, level, option, &value, sizeof value); };
    set(SOL_SOCKET, SO_KEEPALIVE, 1);
    set(IPPROTO_TCP, TCP_KEEPIDLE, 3);
    set(IPPROTO_TCP, TCP_KEEPINTVL, 2);
    set(IPPROTO_TCP, TCP_USER_TIMEOUT, kUnreachable * 1000);
    return CURL_SOCKOPT_OK;
}

Exchange::Exchange(std::shared_ptr<HttpExchange> exchange) : its(std::move(exchange)) {
    const HttpRequest& request = its->Request;
    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_ERRORBUFFER, error);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // closing the game doesn't wait for a DNS lookup
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
    if (const char* trusted = std::getenv("SSL_CERT_FILE")) set(CURLOPT_CAINFO, trusted);
    if (const char* trusted = std::getenv("SSL_CERT_DIR")) set(CURLOPT_CAPATH, trusted);
    const char* noProxy = std::getenv("no_proxy");
    set(CURLOPT_NOPROXY, ((noProxy ? noProxy : "") + std::string(",localhost,127.0.0.1,::1")).c_str());
    set(CURLOPT_ACCEPT_ENCODING, "");  // all that libcurl knows
    set(CURLOPT_WRITEFUNCTION, TakeBody);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_HEADERFUNCTION, TakeHeader);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, TakeProgress);
    set(CURLOPT_XFERINFODATA, this);
    set(CURLOPT_TIMEOUT_MS, long(request.Timeout * 1000));
    set(CURLOPT_SOCKOPTFUNCTION, WatchConnection);
    set(CURLOPT_CONNECTTIMEOUT, long(kUnreachable));
    if (request.IdleTimeout > 0) {
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, std::max(1L, long(request.IdleTimeout)));
    }

    set(CURLOPT_URL, request.Url.c_str());
    if (!request.Fields.empty()) {
        form = curl_mime_init(handle);
        for (auto& [name, value] : request.Fields) {
            curl_mimepart* part = curl_mime_addpart(form);
            curl_mime_name(part, name.c_str());
            curl_mime_data(part, value.data(), value.size());
        }
        set(CURLOPT_MIMEPOST, form);
    } else if (!request.Body.empty()) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.Body.size()));
        set(CURLOPT_POSTFIELDS, request.Body.data());
    }
    for (auto& [name, value] : request.Headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
    headers = curl_slist_append(headers, "Expect:");  // don't wait for "100 Continue" before sending a large form
    set(CURLOPT_HTTPHEADER, headers);
}

// Whether the reply is a redirect that has to be followed. From https it may lead only to https.
bool Exchange::FollowsRedirect() {
    const char *to = nullptr, *scheme = nullptr;
    curl_easy_getinfo(handle, CURLINFO_REDIRECT_URL, &to);
    curl_easy_getinfo(handle, CURLINFO_SCHEME, &scheme);
    if (!to || IsPost()) return false;
    const std::string address = to;
    const bool wasSecure = scheme && curl_strequal(scheme, "https"), isSecure = curl_strnequal(to, "https:", 6);
    its->Answer = {};
    if (++redirects > kMostRedirects) its->Answer.Error = "too many redirects";
    if (wasSecure && !isSecure) its->Answer.Error = "redirected from https to http";
    if (!its->Answer.Error.empty()) return false;
    curl_easy_setopt(handle, CURLOPT_URL, address.c_str());
    return true;
}

class CurlCourier final : public Courier {
 public:
    CurlCourier() : _multi(curl_multi_init()), _thread([this] { Run(); }) {}
    ~CurlCourier() override {
        _isEnding = true;
        curl_multi_wakeup(_multi);
        _thread.join();
        curl_multi_cleanup(_multi);
    }
    void Take(std::shared_ptr<HttpExchange> exchange) override {
        {
            std::lock_guard guard(_lock);
            _new.push_back(std::move(exchange));
        }
        curl_multi_wakeup(_multi);
    }
    void LookForCancelled() override { curl_multi_wakeup(_multi); }

 private:
    void Run() {
        while (!_isEnding) {
            Begin();
            int left = 0;
            curl_multi_perform(_multi, &left);
            while (const CURLMsg* message = curl_multi_info_read(_multi, &left))
                if (message->msg == CURLMSG_DONE) Answered(message->easy_handle, message->data.result);
            for (std::size_t i = _active.size(); i-- > 0;)
                if (_active[i]->its->Cancelled) End(*_active[i], "cancelled");
            curl_multi_poll(_multi, nullptr, 0, 60'000, nullptr);
        }
        for (auto& one : _active) curl_multi_remove_handle(_multi, one->handle);
        _active.clear();
    }

    void Begin() {
        std::deque<std::shared_ptr<HttpExchange>> started;
        {
            std::lock_guard guard(_lock);
            started.swap(_new);
        }
        for (auto& exchange : started) {
            auto& begun = _active.emplace_back(std::make_unique<Exchange>(std::move(exchange)));
            curl_multi_add_handle(_multi, begun->handle);
        }
    }

    void Answered(CURL* handle, CURLcode result) {
        Exchange* exchange = nullptr;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &exchange);
        if (result != CURLE_OK) return End(*exchange, *exchange->error ? exchange->error : curl_easy_strerror(result));
        if (exchange->FollowsRedirect()) {
            curl_multi_remove_handle(_multi, handle);
            curl_multi_add_handle(_multi, handle);
            return;
        }
        HttpAnswer& answer = exchange->its->Answer;
        if (!answer.Error.empty()) return End(*exchange, answer.Error);
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        answer.Status = int(status);
        End(*exchange, answer.Ok() ? "" : "HTTP status " + std::to_string(status));
    }

    void End(Exchange& exchange, std::string error) {
        const auto its = exchange.its;
        curl_multi_remove_handle(_multi, exchange.handle);
        std::erase_if(_active, [&](auto& one) { return one.get() == &exchange; });
        if (its->Answer.Status == 0) its->Answer = {};  // an incomplete reply is dropped
        its->Answer.Error = std::move(error);
        its->Finished();
    }

    CURLM* const _multi;
    std::mutex _lock;
    std::deque<std::shared_ptr<HttpExchange>> _new;
    std::atomic<bool> _isEnding = false;
    std::vector<std::unique_ptr<Exchange>> _active;  // used by the thread only
    std::thread _thread;                             // the last member, because it uses the others
};
}  // namespace

extern "C" __attribute__((visibility("default"))) Courier* OpenCourier() {
    signal(SIGPIPE, SIG_IGN);  // writing to a closed connection must not end the game
    curl_global_init(CURL_GLOBAL_DEFAULT);
    return new CurlCourier;
}
