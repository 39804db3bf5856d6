#include "engine/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "base/Clock.h"
#include "base/Dice.h"
#include "base/Log.h"

// What the worker needs. It belongs to the worker until `done`, then to the main thread.
struct HttpCall::Work {
    HttpRequest request;
    HttpAnswer answer;
    std::string body;                  // of the request
    std::atomic<float> progress = 0;
    std::atomic<bool> done = false, cancelled = false;
    double expected = -1;              // bytes of the answer
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = "";
    std::optional<RealWork> busy;
};

namespace {
using Work = HttpCall::Work;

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
    std::deque<std::shared_ptr<Work>> fresh;           // for the worker
    std::atomic<int> finished = 0;                     // for the main thread
    std::atomic<bool> ending = false;
    CURLM* multi = nullptr;
    std::thread worker;
    std::vector<std::unique_ptr<Delivery>> deliveries; // main thread only

    Client() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        worker = std::thread([this] { Run(); });
    }
    ~Client() {
        ending = true;
        curl_multi_wakeup(multi);
        worker.join();
        curl_multi_cleanup(multi);
    }

    // The worker's part.
    std::vector<std::shared_ptr<Work>> active;
    std::vector<CURL*> spare;
    void Run();
    void Begin(std::shared_ptr<Work> work);
    void Finish(Work& work, CURLcode result);
};

std::unique_ptr<Client> client;   // from the first request on

std::size_t TakeBody(char* bytes, std::size_t, std::size_t count, void* to) {
    Work& work = *static_cast<Work*>(to);
    if (work.cancelled) return 0;
    if (work.expected < 0) {
        curl_off_t length = -1;
        curl_easy_getinfo(work.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        work.expected = double(std::max<curl_off_t>(0, length));
        if (length > 0 && length < 1 << 28) work.answer.Body.reserve(std::size_t(length));
    }
    work.answer.Body.append(bytes, count);
    if (work.expected > 0) work.progress = float(std::min(1.0, double(work.answer.Body.size()) / work.expected));
    return count;
}

std::size_t TakeHeader(char* bytes, std::size_t, std::size_t count, void* to) {
    Work& work = *static_cast<Work*>(to);
    std::string_view line(bytes, count);
    while (!line.empty() && (line.back() == '\n' || line.back() == '\r')) line.remove_suffix(1);
    if (line.starts_with("HTTP/")) work.answer.Headers.clear();   // of the last answer, after a redirection
    auto colon = line.find(':');
    if (colon == line.npos) return count;
    std::string name(line.substr(0, colon));
    for (char& letter : name)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    auto value = line.substr(colon + 1);
    value.remove_prefix(std::min(value.find_first_not_of(' '), value.size()));
    work.answer.Headers[std::move(name)] = value;
    return count;
}

// The form as it goes over the wire; a tenth of the price of having it put together by the library.
std::string Form(const std::vector<std::pair<std::string, std::string>>& fields) {
    std::string form;
    std::size_t size = 0;
    for (auto& [name, value] : fields) size += name.size() + value.size() + 100;
    form.reserve(size + 60);
    for (auto& [name, value] : fields) {
        form.append("--").append(Boundary()).append("\r\nContent-Disposition: form-data; name=\"").append(name).append("\"\r\n\r\n");
        form.append(value).append("\r\n");
    }
    return form.append("--").append(Boundary()).append("--\r\n");
}

void Client::Begin(std::shared_ptr<Work> work) {
    CURL* easy = spare.empty() ? curl_easy_init() : spare.back();
    if (!spare.empty()) spare.pop_back();
    work->easy = easy;
    const HttpRequest& request = work->request;
    curl_easy_setopt(easy, CURLOPT_URL, request.Url.c_str());
    curl_easy_setopt(easy, CURLOPT_PRIVATE, work.get());
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, work->error);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, TakeBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, work.get());
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, TakeHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, work.get());
    if (request.Timeout > 0) curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, long(request.Timeout * 1000));
    if (request.IdleTimeout > 0) {
        curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, long(std::ceil(request.IdleTimeout)));
    }
    for (auto& [name, value] : request.Headers) work->headers = curl_slist_append(work->headers, (name + ": " + value).c_str());
    if (!work->body.empty()) {
        if (!request.Fields.empty())
            work->headers = curl_slist_append(work->headers, (std::string("Content-Type: multipart/form-data; boundary=") + Boundary()).c_str());
        work->headers = curl_slist_append(work->headers, "Expect:");   // no round trip before the form
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(work->body.size()));
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, work->body.data());
    } else {
        curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
    }
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, work->headers);
    curl_multi_add_handle(multi, easy);
    active.push_back(std::move(work));
}

void Client::Finish(Work& work, CURLcode result) {
    if (result == CURLE_OK) {
        long status = 0;
        curl_easy_getinfo(work.easy, CURLINFO_RESPONSE_CODE, &status);
        work.answer.Status = int(status);
        if (!work.answer.Ok()) work.answer.Error = "HTTP status " + std::to_string(status);
        work.progress = 1;
    } else {
        work.answer.Status = 0;   // also when it broke off half way
        work.answer.Error = work.error[0] ? work.error : curl_easy_strerror(result);
        work.answer.Body.clear();
    }
    curl_multi_remove_handle(multi, work.easy);
    curl_easy_reset(work.easy);
    spare.push_back(std::exchange(work.easy, nullptr));
    curl_slist_free_all(std::exchange(work.headers, nullptr));

    auto at = std::find_if(active.begin(), active.end(), [&](auto& one) { return one.get() == &work; });
    auto kept = std::move(*at);
    active.erase(at);
    {
        std::lock_guard guard(lock);
        kept->done = true;
        ++finished;
        arrived.notify_all();
    }
    kept->busy.reset();   // only now may a stepped clock run on
}

void Client::Run() {
    while (!ending) {
        {
            std::unique_lock guard(lock);
            while (!fresh.empty()) {
                auto work = std::move(fresh.front());
                fresh.pop_front();
                guard.unlock();
                Begin(std::move(work));
                guard.lock();
            }
        }
        int running = 0, left = 0;
        curl_multi_perform(multi, &running);
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            CURLcode result = message->data.result;
            char* work = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &work);
            Finish(*reinterpret_cast<Work*>(work), result);
        }
        for (std::size_t i = active.size(); i-- > 0;)
            if (active[i]->cancelled) Finish(*active[i], CURLE_ABORTED_BY_CALLBACK);
        curl_multi_poll(multi, nullptr, 0, 60000, nullptr);   // a wakeup since the last poll ends it at once
    }
    while (!active.empty()) Finish(*active.back(), CURLE_ABORTED_BY_CALLBACK);
    for (CURL* easy : spare) curl_easy_cleanup(easy);
}
}  // namespace

void HttpCall::Cancel() {
    if (IsDone || !Half || Half->cancelled) return;
    Half->cancelled = true;
    if (client) curl_multi_wakeup(client->multi);
}

std::shared_ptr<HttpCall> Http::Send(Owner& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done) {
    if (!client) client = std::make_unique<Client>();
    auto work = std::make_shared<Work>();
    work->body = request.Fields.empty() ? std::move(request.Body) : Form(request.Fields);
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
    curl_multi_wakeup(client->multi);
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
    auto end = std::chrono::steady_clock::now() + std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<float>(seconds));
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
