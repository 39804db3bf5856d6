#include "engine/Http.h"

#include <dlfcn.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "engine/Courier.h"

inline namespace Engine {

struct HttpCall::Work : HttpExchange {
    std::atomic<bool> done = false;
    std::optional<RealWork> busy{std::in_place};
    Courier* courier = nullptr;
};

namespace {
// A request whose callback has not been called yet. If the owner is destroyed, the request is cancelled.
struct Delivery final : Bond {
    std::shared_ptr<HttpCall> call;
    std::function<void(const HttpAnswer&)> done;
    void OwnerGone() override {
        call->Shared->Cancelled = true;
        if (call->Shared->courier) call->Shared->courier->LookForCancelled();
    }
};

// Passes requests to the functions of AnswerInside, on a thread of its own.
class LocalCourier final : public Courier {
 public:
    LocalCourier() : _thread([this] { Run(); }) {}
    ~LocalCourier() override {
        {
            std::lock_guard guard(_lock);
            _ending = true;
        }
        _wake.notify_one();
        _thread.join();
    }
    void Add(std::string address, Http::Answering answer) {
        std::lock_guard guard(_lock);
        _answering[std::move(address)] = std::move(answer);
    }
    bool Knows(const std::string& url) {
        std::lock_guard guard(_lock);
        return bool(FunctionFor(url));
    }
    void Take(std::shared_ptr<HttpExchange> exchange) override {
        {
            std::lock_guard guard(_lock);
            _waiting.push_back(std::move(exchange));
        }
        _wake.notify_one();
    }

 private:
    Http::Answering FunctionFor(const std::string& url) const {
        for (auto& [address, answer] : _answering)
            if (url.starts_with(address)) return answer;
        return {};
    }
    void Run() {
        for (std::unique_lock guard(_lock);;) {
            _wake.wait(guard, [this] { return _ending || !_waiting.empty(); });
            if (_ending) return;
            const auto exchange = std::move(_waiting.front());
            _waiting.pop_front();
            const Http::Answering answer = FunctionFor(exchange->Request.Url);
            guard.unlock();
            exchange->Answer.Error = "the function that answers inside this program failed";
            Guarded("answer inside", [&] { exchange->Answer = answer(exchange->Request); });
            exchange->Finished();
            guard.lock();
        }
    }

    std::mutex _lock;
    std::condition_variable _wake;
    std::map<std::string, Http::Answering> _answering;
    std::deque<std::shared_ptr<HttpExchange>> _waiting;
    bool _ending = false;
    std::thread _thread;  // must be the last member: it uses the others as soon as it starts
};

// All requests under way, and the couriers that send them.
struct Client {
    std::vector<std::unique_ptr<Delivery>> deliveries;  // main thread only
    std::mutex lock;
    std::condition_variable arrived;
    std::atomic<int> finished = 0;
    std::unique_ptr<LocalCourier> local;
    std::unique_ptr<Courier> network;  // null until the first request that needs the network

    Courier* CourierFor(const std::string& url, std::string& error);
    void Finish(HttpCall::Work& work);
};
std::unique_ptr<Client> client;

Client& TheClient() {
    if (!client) client = std::make_unique<Client>();
    return *client;
}

// The library for network access is large, and many players never need it. So it is loaded with the first request that does.
Courier* Client::CourierFor(const std::string& url, std::string& error) {
    if (local && local->Knows(url)) return local.get();
    if (network) return network.get();
    void* library = dlopen(BuildFolder("/libforeign.so").c_str(), RTLD_NOW);
    void* open = library ? dlsym(library, "OpenCourier") : nullptr;
    if (!open) {
        const char* reason = dlerror();
        error = std::string("the library for network access cannot be loaded: ") + (reason ? reason : "a function is missing");
        return nullptr;
    }
    network.reset(reinterpret_cast<Courier* (*)()>(open)());
    return network.get();
}

void Client::Finish(HttpCall::Work& work) {
    {
        std::lock_guard guard(lock);
        if (work.Answer.Ok()) work.Progress = 1;
        work.done = true;
        ++finished;
        arrived.notify_all();
    }
    work.busy.reset();  // must come last: from here on, a stepped clock no longer waits for this request
}
}  // namespace

std::shared_ptr<HttpCall> Http::Send(Owner& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done) {
    Client& all = TheClient();
    const auto work = std::make_shared<HttpCall::Work>();
    work->Request = std::move(request);
    work->Finished = [&all, work = work.get()] { all.Finish(*work); };

    auto delivery = std::make_unique<Delivery>();
    auto call = std::make_shared<HttpCall>();
    call->Shared = work;
    delivery->call = call;
    delivery->done = std::move(done);
    delivery->BindTo(owner);
    all.deliveries.push_back(std::move(delivery));
    work->courier = all.CourierFor(work->Request.Url, work->Answer.Error);
    work->courier ? work->courier->Take(work) : work->Finished();
    return call;
}

void Http::AnswerInside(std::string address, Answering answer) {
    auto& local = TheClient().local;
    if (!local) local = std::make_unique<LocalCourier>();
    local->Add(std::move(address), std::move(answer));
}

void Http::Step() {
    if (!client) return;
    for (auto& delivery : client->deliveries) delivery->call->Progress = delivery->call->Shared->Progress;
    if (client->finished == 0) return;
    std::vector<std::unique_ptr<Delivery>> ready;
    for (auto& delivery : client->deliveries)
        if (delivery->call->Shared->done) ready.push_back(std::move(delivery));
    std::erase(client->deliveries, nullptr);
    client->finished -= int(ready.size());
    for (auto& delivery : ready) {
        HttpCall& call = *delivery->call;
        const bool wanted = delivery->BoundTo();
        call.Answer = std::move(call.Shared->Answer);
        call.IsDone = true;
        if (wanted && delivery->done) Guarded("answer", [&] { delivery->done(call.Answer); });
    }
}

bool Http::Flush(float seconds) {
    const auto end = std::chrono::steady_clock::now() +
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

}  // namespace Engine
