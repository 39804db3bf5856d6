#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>

#include "base/Owner.h"

// A function to call when something has ended; may be empty. Takes callables with the values as parameters, or without any.
template <class... Values>
class Callback {
 public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class F>
        requires(!std::same_as<std::remove_cvref_t<F>, Callback> && (std::invocable<F&, Values...> || std::invocable<F&>))
    Callback(F call) {
        if constexpr (std::invocable<F&, Values...>)
            _call = std::move(call);
        else
            _call = [call = std::move(call)](Values...) mutable { call(); };
    }

    explicit operator bool() const { return bool(_call); }
    void operator()(Values... values) const {
        if (_call) _call(values...);
    }

 private:
    std::function<void(Values...)> _call;
};

// A callable that does nothing once `holds` is false.
template <class While, class F>
struct CallWhile {
    While holds;
    F call;

    template <class... V>
        requires(std::invocable<F&, V...> || std::invocable<F&>)
    void operator()(V&&... values) {
        if (!holds) return;
        if constexpr (std::invocable<F&, V...>)
            call(std::forward<V>(values)...);
        else
            call();
    }
};

// Wraps a callback so that it is dropped once its owner is gone. Use it for every callback that a window or a building hands
// out. A callback that closes or opens a window uses StillOpen instead (game/ui/BaseWindow.h).
//
//     SlotUtils::Collect(slot, Alive(this, [this] { Redraw(); }));
template <class F>
CallWhile<Ref<Owner>, F> Alive(Owner* owner, F call) {
    return {owner, std::move(call)};
}

// Why a request or an action failed. Code is the server's error code, or 0: no usable reply, 1: no connection, 2: not run
// because an earlier request of its pack failed.
struct OpError {
    std::string Msg;
    std::int32_t Code = 0;
    std::string Data;
};

// The error is null when the game itself refused, without asking the server.
using Failure = Callback<const OpError*>;
