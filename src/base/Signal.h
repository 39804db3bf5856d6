#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Log.h"
#include "base/Owner.h"

// Something others want to hear of. A listener belongs to an owner and ends with it; what it throws is logged and stops
// nobody else. Listeners may come and go during a delivery: new ones hear the next one.
//
//     App::Focused.Listen(*this, [this](bool focused) { ... });
template <class... Arguments>
class Signal {
 public:
    using Call = std::function<void(Arguments...)>;
    std::string Name = "listener";  // what the log calls a listener that throws

    void Listen(Owner& owner, Call call) {
        auto made = std::make_shared<Listener>();
        made->call = std::move(call);
        made->BindTo(owner);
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
        if (--_depth == 0) std::erase_if(_listeners, [](auto& listener) { return !listener->BoundTo(); });
    }

 private:
    struct Listener final : Bond {
        Call call;
        void OwnerGone() override {}
    };
    std::vector<std::shared_ptr<Listener>> _listeners;
    int _depth = 0;
};
