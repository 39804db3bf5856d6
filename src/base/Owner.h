#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

class Owner;

// Something that runs on behalf of an owner and ends when the owner is destroyed: a routine, a tween, a delayed call, a
// listener.
class Bond {
 public:
    Bond() = default;
    Bond(const Bond&) = delete;
    Bond& operator=(const Bond&) = delete;
    virtual ~Bond() { Unbind(); }

    void BindTo(Owner& owner);
    void Unbind();
    Owner* BoundTo() const { return _owner; }

 protected:
    // Called when the owner is being destroyed. The bond is already unbound and must not run again.
    virtual void OwnerGone() = 0;

 private:
    friend class Owner;
    Owner* _owner = nullptr;
    Bond *_next = nullptr, *_previous = nullptr;
};

// A reference-counted flag that tells a Ref whether its target still exists.
struct Life {
    bool alive = true;
    int holders = 1;

    void Hold() { ++holders; }
    void Drop() {
        if (--holders == 0) delete this;
    }
};

// The base class of all objects that can be the target of a Ref and can own bonds. Main thread only.
class Owner {
 public:
    Owner() = default;
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;
    virtual ~Owner() {
        EndBonds();
        if (!_life) return;
        _life->alive = false;
        _life->Drop();
    }

    // Ends everything that runs for this owner. A class whose routines use its members must call this first in its destructor.
    // For components and objects the engine does it.
    void EndBonds() {
        while (Bond* bond = _bonds) {
            bond->Unbind();
            bond->OwnerGone();
        }
    }

 private:
    friend class Bond;
    template <class T>
    friend class Ref;
    // Created on first use, because most objects are never the target of a Ref.
    Life* Mark() const { return _life ? _life : _life = new Life; }

    mutable Life* _life = nullptr;
    Bond* _bonds = nullptr;
};

inline void Bond::BindTo(Owner& owner) {
    Unbind();
    _owner = &owner;
    _next = owner._bonds;
    if (_next) _next->_previous = this;
    owner._bonds = this;
}

inline void Bond::Unbind() {
    if (!_owner) return;
    (_previous ? _previous->_next : _owner->_bonds) = _next;
    if (_next) _next->_previous = _previous;
    _owner = nullptr;
    _next = _previous = nullptr;
}

// A weak pointer to an Owner. It becomes null when the owner is destroyed.
template <class T>
class Ref {
 public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target) { Take(target ? static_cast<const Owner*>(target)->Mark() : nullptr); }
    Ref(T& target) : Ref(&target) {}
    Ref(const Ref& other) : _target(other._target) { Take(other._life); }
    Ref(Ref&& other) noexcept : _target(other._target), _life(std::exchange(other._life, nullptr)) {}
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : Ref(other.Get()) {}
    ~Ref() {
        if (_life) _life->Drop();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(_target, other._target);
        std::swap(_life, other._life);
        return *this;
    }

    T* Get() const { return _life && _life->alive ? _target : nullptr; }
    explicit operator bool() const { return _life && _life->alive; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
    void Take(Life* life) {
        _life = life;
        if (life) life->Hold();
    }

    T* _target = nullptr;
    Life* _life = nullptr;
};
