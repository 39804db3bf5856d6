#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Log.h"
#include "base/Owner.h"

// An event with listeners. A listener belongs to an owner and is removed when the owner is destroyed. If it throws, the
// exception is logged and the other listeners are still called. Listeners can be added and removed during a call; new ones are
// called the next time.
//
//     App::Focused.Listen(*this, [this](bool focused) { ... });
template <class... Arguments>
class Signal {
 public:
    using Call = std::function<void(Arguments...)>;
    std::string Name = "listener";  // for the log when a listener throws

    void Listen(Owner& owner, Call call) {
        auto made = std::make_shared<Listener>();
        made->call = std::move(call);
        made->BindTo(owner);
        // Some signals are hardly ever raised, and would keep the listeners of all windows that have been open.
        if (_listeners.size() == _listeners.capacity()) RemoveUnbound();
        _listeners.push_back(std::move(made));
    }
    void Forget(const Owner& owner) {
        for (auto& listener : _listeners)
            if (listener->BoundTo() == &owner) listener->Unbind();
    }
    bool HasListeners() const {
        for (auto& listener : _listeners)
            if (listener->BoundTo()) return true;
        return false;
    }
    void operator()(Arguments... arguments) {
        ++_depth;
        for (std::size_t i = 0, count = _listeners.size(); i < count; ++i)
            if (std::shared_ptr<Listener> listener = _listeners[i]; listener->BoundTo())
                Guarded(Name, [&] { listener->call(arguments...); });
        --_depth;
        RemoveUnbound();
    }

 private:
    struct Listener final : Bond {
        Call call;
        void OwnerGone() override {}
    };
    void RemoveUnbound() {
        if (_depth == 0) std::erase_if(_listeners, [](auto& listener) { return !listener->BoundTo(); });
    }

    std::vector<std::shared_ptr<Listener>> _listeners;
    int _depth = 0;
};
