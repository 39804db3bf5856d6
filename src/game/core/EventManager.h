#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <queue>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/TypeName.h"
#include "game/core/Singleton.h"

// An event is a plain struct that says what happened. All events are in game/core/events/.
template <class E>
concept ZelEvent = std::is_class_v<E> && std::is_aggregate_v<E>;

inline constexpr struct WhileShownTag {
} WhileShown;

// Passes events between the parts of the game. A listener is an object and one of its methods. It is called for exactly this
// class of event, in the order of registration, before TriggerEvent returns. It is removed when its object is destroyed.
//
//     EventManager::AddListener<&PanelSlots::OnProduce>(this);
//     EventManager::AddListener<E_RegionBuy, &NPCManager::Refresh>(this);    // a method without parameters
//     EventManager::TriggerEvent(E_ProduceSlot{building, product, slot});
class EventManager final : public Singleton<EventManager> {
    using Call = void (*)(void* object, const void* event);

    template <class M>
    struct MethodOf;
    template <class T, class E>
    struct MethodOf<void (T::*)(const E&)> {
        using Event = E;
    };
    template <auto Method>
    using EventOf = typename MethodOf<decltype(Method)>::Event;

 public:
    // Adding the same object and method again changes nothing.
    template <auto Method, std::derived_from<Owner> T>
    static void AddListener(T* object) {
        Add<EventOf<Method>>(object, &Pass<Method, T>, false);
    }
    template <ZelEvent E, auto Method, std::derived_from<Owner> T>
    static void AddListener(T* object) {
        Add<E>(object, &PassNothing<E, Method, T>, false);
    }
    // With WhileShown the method is called only while the component is active. So the component can add the listener each time
    // it is shown, and never has to remove it.
    template <auto Method, std::derived_from<Owner> T>
    static void AddListener(T* component, WhileShownTag) {
        Add<EventOf<Method>>(component, &WhenShown<&Pass<Method, T>, T>, false);
    }
    template <ZelEvent E, auto Method, std::derived_from<Owner> T>
    static void AddListener(T* component, WhileShownTag) {
        Add<E>(component, &WhenShown<&PassNothing<E, Method, T>, T>, false);
    }
    // Called for the next event only.
    template <auto Method, std::derived_from<Owner> T>
    static void AddListenerOnce(T* object) {
        Add<EventOf<Method>>(object, &Pass<Method, T>, true);
    }
    template <auto Method, std::derived_from<Owner> T>
    static void RemoveListener(T* object) {
        if (auto* bus = Instance()) bus->Remove(Id<EventOf<Method>>(), object, &Pass<Method, T>);
    }
    template <ZelEvent E, auto Method, std::derived_from<Owner> T>
    static void RemoveListener(T* object) {
        if (auto* bus = Instance()) bus->Remove(Id<E>(), object, &PassNothing<E, Method, T>);
    }
    template <auto Method, std::derived_from<Owner> T>
    static bool HasListener(T* object) {
        auto* bus = Instance();
        return bus && bus->Find(Id<EventOf<Method>>(), object, &Pass<Method, T>);
    }
    // Called when the game restarts. Whatever outlives a restart adds its listeners again at every start.
    static void RemoveAll();

    // When a listener throws, the error is logged and the listeners after it are not called. The caller goes on.
    template <ZelEvent E>
    static void TriggerEvent(const E& event) {
        if (auto* bus = Instance()) bus->Deliver(Id<E>(), &event, LogName<E>());
    }
    // Delivers the event in the next frame. Returns false, and drops the event, when nobody listens now.
    template <ZelEvent E>
    static bool QueueEvent(E event) {
        auto* bus = Instance();
        if (!bus || !bus->HasListeners(Id<E>())) return false;
        bus->_queue.push([bus, event = std::move(event)] { bus->Deliver(Id<E>(), &event, LogName<E>()); });
        return true;
    }

    void Init() {}

    bool LimitQueueProcesing = false;  // true: stop for this frame once QueueProcessTime is used up
    float QueueProcessTime = 0;        // seconds

    EventManager();
    ~EventManager() override;
    void Update() override;

 private:
    struct Listener;
    struct Entry {
        void* object;  // null once it was destroyed during a delivery
        Call call;
        std::shared_ptr<Listener> listener;
    };
    // The listeners of one event. A list that is being delivered is never changed, except that the entries of destroyed objects
    // are cleared. All other changes go to a copy.
    struct List {
        int users = 1;
        bool hasOnce = false;
        std::vector<Entry> entries;
    };
    struct Delivery;

    template <auto Method, class T>
    static void Pass(void* object, const void* event) {
        (static_cast<T*>(object)->*Method)(*static_cast<const EventOf<Method>*>(event));
    }
    template <class E, auto Method, class T>
    static void PassNothing(void* object, const void*) {
        (static_cast<T*>(object)->*Method)();
    }
    template <Call Passes, class T>
    static void WhenShown(void* component, const void* event) {
        if (static_cast<T*>(component)->IsActiveAndEnabled()) Passes(component, event);
    }
    template <ZelEvent E, class T>
    static void Add(T* object, Call call, bool once) {
        if (auto* bus = Instance()) bus->Add(Id<E>(), object, *object, call, once);
    }

    static int NextId();
    template <class E>
    static int Id() {
        static const int id = NextId();
        return id;
    }
    template <class E>
    static constexpr std::string_view LogName() {
        if constexpr (requires { E::LogOnTriggered; })
            return TypeName<E>();
        else
            return {};
    }

    void Add(int event, void* object, Owner& owner, Call call, bool once);
    void Remove(int event, void* object, Call call);
    void Remove(const Listener& listener);
    void Forget(const Listener& listener);
    const Listener* Find(int event, void* object, Call call) const;
    bool HasListeners(int event) const { return std::size_t(event) < _lists.size() && _lists[std::size_t(event)]; }
    void Deliver(int event, const void* data, std::string_view logName);
    List& Changeable(int event);
    static void Drop(List* list);
    void ReleaseOnDestroy() override;

    std::vector<List*> _lists;  // by event id; null without listeners
    Delivery* _running = nullptr;
    std::queue<std::function<void()>> _queue;
};

extern template class Singleton<EventManager>;
