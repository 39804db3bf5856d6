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
// A request whose answer has not been given to its callback yet. If the owner is destroyed, the request is cancelled.
struct Delivery final : Bond {
    std::shared_ptr<HttpCall> call;
    std::function<void(const HttpAnswer&)> done;
    void OwnerGone() override {
        call->Half->Cancelled = true;
        if (call->Half->courier) call->Half->courier->LookForCancelled();
    }
};

// Lets the functions of AnswerInside answer, on a thread of its own.
class Inside final : public Courier {
 public:
    Inside() : _thread([this] { Run(); }) {}
    ~Inside() override {
        {
            std::lock_guard guard(_lock);
            _ending = true;
        }
        _rung.notify_one();
        _thread.join();
    }
    void Add(std::string address, Http::Answering answer) {
        std::lock_guard guard(_lock);
        _answering[std::move(address)] = std::move(answer);
    }
    bool Knows(const std::string& url) {
        std::lock_guard guard(_lock);
        return bool(For(url));
    }
    void Take(std::shared_ptr<HttpExchange> exchange) override {
        {
            std::lock_guard guard(_lock);
            _waiting.push_back(std::move(exchange));
        }
        _rung.notify_one();
    }

 private:
    Http::Answering For(const std::string& url) const {
        for (auto& [address, answer] : _answering)
            if (url.starts_with(address)) return answer;
        return {};
    }
    void Run() {
        for (std::unique_lock guard(_lock);;) {
            _rung.wait(guard, [this] { return _ending || !_waiting.empty(); });
            if (_ending) return;
            const auto exchange = std::move(_waiting.front());
            _waiting.pop_front();
            const Http::Answering answer = For(exchange->Request.Url);
            guard.unlock();
            exchange->Answer.Error = "the function that answers inside this program failed";
            Guarded("answer inside", [&] { exchange->Answer = answer(exchange->Request); });
            exchange->Finished();
            guard.lock();
        }
    }

    std::mutex _lock;
    std::condition_variable _rung;
    std::map<std::string, Http::Answering> _answering;
    std::deque<std::shared_ptr<HttpExchange>> _waiting;
    bool _ending = false;
    std::thread _thread;  // must be the last member: it uses the others as soon as it starts
};

struct Post {
    std::vector<std::unique_ptr<Delivery>> deliveries;  // main thread only
    std::mutex lock;
    std::condition_variable arrived;
    std::atomic<int> finished = 0;
    std::unique_ptr<Inside> inside;
    std::unique_ptr<Courier> outside;  // null until the first request that needs the network

    Courier* For(const std::string& url, std::string& error);
    void Finish(HttpCall::Work& work);
};
std::unique_ptr<Post> post;

Post& The() {
    if (!post) post = std::make_unique<Post>();
    return *post;
}

// The library for network access is large, and many players never need it. So it is loaded with the first request that does.
Courier* Post::For(const std::string& url, std::string& error) {
    if (inside && inside->Knows(url)) return inside.get();
    if (outside) return outside.get();
    void* library = dlopen(BuildFolder("/libforeign.so").c_str(), RTLD_NOW);
    void* open = library ? dlsym(library, "OpenCourier") : nullptr;
    if (!open) {
        const char* reason = dlerror();
        error = std::string("the library for network access cannot be loaded: ") + (reason ? reason : "a function is missing");
        return nullptr;
    }
    outside.reset(reinterpret_cast<Courier* (*)()>(open)());
    return outside.get();
}

void Post::Finish(HttpCall::Work& work) {
    {
        std::lock_guard guard(lock);
        if (work.Answer.Ok()) work.Progress = 1;
        work.done = true;
        ++finished;
        arrived.notify_all();
    }
    work.busy.reset();  // after the above: a stepped clock may run on from here
}
}  // namespace

std::shared_ptr<HttpCall> Http::Send(Owner& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done) {
    Post& all = The();
    const auto work = std::make_shared<HttpCall::Work>();
    work->Request = std::move(request);
    work->Finished = [&all, work = work.get()] { all.Finish(*work); };

    auto delivery = std::make_unique<Delivery>();
    auto call = std::make_shared<HttpCall>();
    call->Half = work;
    delivery->call = call;
    delivery->done = std::move(done);
    delivery->BindTo(owner);
    all.deliveries.push_back(std::move(delivery));
    work->courier = all.For(work->Request.Url, work->Answer.Error);
    work->courier ? work->courier->Take(work) : work->Finished();
    return call;
}

void Http::AnswerInside(std::string address, Answering answer) {
    auto& inside = The().inside;
    if (!inside) inside = std::make_unique<Inside>();
    inside->Add(std::move(address), std::move(answer));
}

void Http::Step() {
    if (!post) return;
    for (auto& delivery : post->deliveries) delivery->call->Progress = delivery->call->Half->Progress;
    if (post->finished == 0) return;
    std::vector<std::unique_ptr<Delivery>> ready;
    for (auto& delivery : post->deliveries)
        if (delivery->call->Half->done) ready.push_back(std::move(delivery));
    std::erase(post->deliveries, nullptr);
    post->finished -= int(ready.size());
    for (auto& delivery : ready) {
        HttpCall& call = *delivery->call;
        const bool wanted = delivery->BoundTo();
        call.Answer = std::move(call.Half->Answer);
        call.IsDone = true;
        if (wanted && delivery->done) Guarded("answer", [&] { delivery->done(call.Answer); });
    }
}

bool Http::Flush(float seconds) {
    const auto end = std::chrono::steady_clock::now() +
                     std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<float>(seconds));
    while (InFlight() > 0) {
        {
            std::unique_lock guard(post->lock);
            if (!post->arrived.wait_until(guard, end, [] { return post->finished > 0; })) return false;
        }
        Step();
    }
    return true;
}

int Http::InFlight() { return post ? int(post->deliveries.size()) : 0; }
void Http::Close() { post.reset(); }

}  // namespace Engine
