#include "game/core/EventManager.h"

#include "engine/Time.h"
#include "game/core/DebugX.h"

template class Singleton<EventManager>;

struct EventManager::Listener final : Bond {
    Listener(EventManager& bus, int event, bool once) : bus(bus), event(event), once(once) {}
    void OwnerGone() override { bus.Forget(*this); }

    EventManager& bus;
    const int event;
    const bool once;
};

// A list whose listeners are being called. They may raise further events, so deliveries can be nested.
struct EventManager::Delivery {
    Delivery(EventManager& bus, List* list) : bus(bus), list(list), outer(bus._running) {
        ++list->users;
        bus._running = this;
    }
    ~Delivery() {
        bus._running = outer;
        Drop(list);
    }
    EventManager& bus;
    List* list;
    Delivery* outer;
};

EventManager::EventManager() = default;
EventManager::~EventManager() = default;

int EventManager::NextId() {
    static int next = 0;
    return next++;
}

void EventManager::Drop(List* list) {
    if (--list->users == 0) delete list;
}

EventManager::List& EventManager::Changeable(int event) {
    if (std::size_t(event) >= _lists.size()) _lists.resize(std::size_t(event) + 1);
    List*& list = _lists[std::size_t(event)];
    if (!list) {
        list = new List;
    } else if (list->users > 1) {
        auto* copy = new List{1, list->hasOnce, list->entries};
        Drop(list);
        list = copy;
    }
    return *list;
}

const EventManager::Listener* EventManager::Find(int event, void* object, Call call) const {
    if (HasListeners(event))
        for (const Entry& entry : _lists[std::size_t(event)]->entries)
            if (entry.object == object && entry.call == call) return entry.listener.get();
    return nullptr;
}

void EventManager::Add(int event, void* object, Owner& owner, Call call, bool once) {
    if (Find(event, object, call)) return;
    auto listener = std::make_shared<Listener>(*this, event, once);
    listener->BindTo(owner);
    List& list = Changeable(event);
    list.hasOnce |= once;
    list.entries.push_back({object, call, std::move(listener)});
}

void EventManager::Remove(int event, void* object, Call call) {
    if (auto* listener = Find(event, object, call)) Remove(*listener);
}

void EventManager::Remove(const Listener& listener) {
    const int event = listener.event;
    if (!HasListeners(event)) return;
    List& list = Changeable(event);
    std::erase_if(list.entries, [&](auto& entry) { return entry.listener.get() == &listener; });
    if (list.entries.empty()) Drop(std::exchange(_lists[std::size_t(event)], nullptr));
}

void EventManager::Forget(const Listener& listener) {
    for (Delivery* delivery = _running; delivery; delivery = delivery->outer)
        for (Entry& entry : delivery->list->entries)
            if (entry.listener.get() == &listener) entry.object = nullptr;
    Remove(listener);
}

void EventManager::RemoveAll() {
    if (auto* bus = Instance())
        for (List*& list : bus->_lists)
            if (list) Drop(std::exchange(list, nullptr));
}

void EventManager::Deliver(int event, const void* data, std::string_view logName) {
    if (!HasListeners(event)) return;
    {
        const Delivery delivery(*this, _lists[std::size_t(event)]);
        try {
            for (const Entry& entry : delivery.list->entries)
                if (entry.object) entry.call(entry.object, data);
        } catch (const std::exception& error) {
            DebugX::LogError(error.what(), error);
        }
    }
    if (!logName.empty()) DebugX::Log("Event " + std::string(logName) + " triggered.");

    // Removes one-shot listeners, also those that were added during the delivery: they waited for this event, too.
    if (!HasListeners(event) || !_lists[std::size_t(event)]->hasOnce) return;
    List& left = Changeable(event);
    std::erase_if(left.entries, [](auto& entry) { return entry.listener->once; });
    left.hasOnce = false;
    if (left.entries.empty()) Drop(std::exchange(_lists[std::size_t(event)], nullptr));
}

void EventManager::Update() {
    double used = 0;
    while (!_queue.empty() && !(LimitQueueProcesing && used > QueueProcessTime)) {
        auto deliver = std::move(_queue.front());
        _queue.pop();
        deliver();
        if (LimitQueueProcesing) used += Time::Delta();
    }
}

void EventManager::ReleaseOnDestroy() {
    RemoveAll();
    _queue = {};
    Singleton::ReleaseOnDestroy();
}
