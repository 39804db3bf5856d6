#include "game/core/EventManager.h"

#include "engine/Time.h"
#include "game/core/DebugX.h"

struct EventManager::Listener final : Bond {
    Listener(EventManager& bus, int event, void* object, Call call, bool once)
        : bus(bus), event(event), object(object), call(call), once(once) {}
    void OwnerGone() override {
        object = nullptr;   // a delivery under way may still hold this listener
        bus.Remove(*this);
    }

    EventManager& bus;
    const int event;
    void* object;
    const Call call;
    const bool once;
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
        auto* copy = new List{1, list->hasOnce, list->listeners};
        Drop(list);
        list = copy;
    }
    return *list;
}

const EventManager::Listener* EventManager::Find(int event, void* object, Call call) const {
    if (HasListeners(event))
        for (auto& listener : _lists[std::size_t(event)]->listeners)
            if (listener->object == object && listener->call == call) return listener.get();
    return nullptr;
}

void EventManager::Add(int event, void* object, Owner& owner, Call call, bool once) {
    if (Find(event, object, call)) return;
    auto listener = std::make_shared<Listener>(*this, event, object, call, once);
    listener->BindTo(owner);
    List& list = Changeable(event);
    list.hasOnce |= once;
    list.listeners.push_back(std::move(listener));
}

void EventManager::Remove(int event, void* object, Call call) {
    if (auto* listener = Find(event, object, call)) Remove(*listener);
}

void EventManager::Remove(const Listener& listener) {
    const int event = listener.event;
    if (!HasListeners(event)) return;
    List& list = Changeable(event);
    std::erase_if(list.listeners, [&](auto& one) { return one.get() == &listener; });
    if (list.listeners.empty()) Drop(std::exchange(_lists[std::size_t(event)], nullptr));
}

void EventManager::RemoveAll() {
    if (auto* bus = Instance())
        for (List*& list : bus->_lists)
            if (list) Drop(std::exchange(list, nullptr));
}

void EventManager::Deliver(int event, const void* data, std::string_view logName) {
    if (!HasListeners(event)) return;
    List* list = _lists[std::size_t(event)];
    ++list->users;
    try {
        for (auto& listener : list->listeners)
            if (listener->object) listener->call(listener->object, data);
    } catch (const std::exception& error) {
        DebugX::LogError(error.what(), error);
    }
    Drop(list);
    if (!logName.empty()) DebugX::Log("Event " + std::string(logName) + " triggered.");

    // Also a one-shot listener that was added during the delivery goes: it waited for this event.
    if (!HasListeners(event) || !_lists[std::size_t(event)]->hasOnce) return;
    List& left = Changeable(event);
    std::erase_if(left.listeners, [](auto& one) { return one->once; });
    left.hasOnce = false;
    if (left.listeners.empty()) Drop(std::exchange(_lists[std::size_t(event)], nullptr));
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
