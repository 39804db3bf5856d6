/*
 * Measures two paths of the core: handing an event to its listeners, against plain virtual calls,
 * and sending a player's action until its callback runs, against a bare POST. The second needs
 * OtherServer to be running and Options to point at it before the first operation is sent.
 */
#include <memory>
#include <vector>

#include "Figure.h"
#include "OtherServer.h"
#include "engine/Http.h"
#include "engine/Options.h"
#include "game/core/EventManager.h"
#include "game/core/Global.h"
#include "game/net/Operation.h"
#include "game/net/RequestManager.h"
#include "records/requests/Production.h"

namespace {

struct Rain {
    int drops;
};

struct Listener : Owner {
    void Hear(const Rain& rain) { heard += rain.drops; }
    virtual void HearDirectly(const Rain& rain) { heard += rain.drops; }
    int heard = 0;
};
// So that the compiler cannot know which one is called.
struct Other final : Listener {
    void HearDirectly(const Rain&) override { ++heard; }
};

double EventRatio() {
    std::vector<std::unique_ptr<Listener>> listeners;
    for (int i = 0; i < 50; ++i) {
        // Indices 9, 19, 29, 39 and 49 become Other, so five of the fifty calls go to a different
        // override.
        if (i % 10 == 9)
            listeners.push_back(std::make_unique<Other>());
        else
            listeners.push_back(std::make_unique<Listener>());
        // The listeners live on the heap, so the registered addresses stay good while the vector
        // grows.
        EventManager::AddListener<&Listener::Hear>(listeners.back().get());
    }
    return Ratio([] { EventManager::TriggerEvent(Rain{1}); },
                 [&] {
                     for (auto& listener : listeners) listener->HearDirectly(Rain{1});
                 });
}

Figure events{"an event to 50 listeners / as many virtual calls", 1.25, EventRatio};

// What a tap costs that the server has to hear of, from the request's record to the callback.
double ActionRatio() {
    OtherServer server;
    Options::Current().Server = server.url.substr(0, server.url.size() - 4);  // without "/api"
    const int sink = AddLogSink([](LogLevel, std::string_view) {});
    const double ratio = PostRatio(server.url, std::string(150, 'x'), [] {
        bool answered = false;
        SendOperation(Requests::SlotsProduce{.Sid = 17, .Pid = "wheat"}, [&] { answered = true; });
        // The callback writes to a local variable, so the answer has to arrive before this lambda
        // returns. If it has not, the throw makes the figure fail instead of timing half an
        // action.
        RequestManager::Instance()->Flush(5);
        if (!answered) throw std::runtime_error("an action was not answered");
    });
    RemoveLogSink(sink);
    return ratio;
}

Figure action{"an action sent and answered, processor time / bare library request", 1.25, ActionRatio};

}  // namespace
