#pragma once

#include <concepts>
#include <functional>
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
        if constexpr (std::invocable<F&, Values...>) _call = std::move(call);
        else _call = [call = std::move(call)](Values...) mutable { call(); };
    }

    explicit operator bool() const { return bool(_call); }
    void operator()(Values... values) const {
        if (_call) _call(values...);
    }

 private:
    std::function<void(Values...)> _call;
};

// The call, but only while the owner lives: for everything that a window or building lets itself be told later.
//
//     SlotUtils::Collect(slot, Alive(this, [this] { Redraw(); }));
template <std::derived_from<Owner> T, class F>
auto Alive(T* owner, F call) {
    return [owner = Ref<T>(owner), call = std::move(call)]<class... V>(V&&... values) mutable
        requires(std::invocable<F&, V...> || std::invocable<F&>)
    {
        if (!owner) return;
        if constexpr (std::invocable<F&, V...>) call(std::forward<V>(values)...);
        else call();
    };
}
