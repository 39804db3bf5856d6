#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>

#include "base/Owner.h"

// What to do when something has come to its end. Takes callables that want the values and callables that don't.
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

// A call that is left out once something no longer holds.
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

// The call, but only while the owner lives: for everything that a window or building lets itself be told later. What closes or
// opens a window takes StillOpen (game/ui/BaseWindow.h).
//
//     SlotUtils::Collect(slot, Alive(this, [this] { Redraw(); }));
template <class F>
CallWhile<Ref<Owner>, F> Alive(Owner* owner, F call) {
    return {owner, std::move(call)};
}

// Why a request or an action failed. Code is the server's, or 0: no usable reply, 1: no connection, 2: not run because something
// earlier in its pack failed.
struct OpError {
    std::string Msg;
    std::int32_t Code = 0;
    std::string Data;
};

// The error is null when the game itself refused.
using Failure = Callback<const OpError*>;
