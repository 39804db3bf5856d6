#pragma once

#include <concepts>
#include <utility>

// A member in separately allocated memory, never null, that is copied together with its owner. Its type can stay incomplete in
// the owner's header. Only the owner's constructors, destructor and assignments need the complete type, so define those in a
// .cpp.
template <class T>
class Boxed {
 public:
    Boxed() : _value(new T()) {}
    Boxed(const Boxed& other) : _value(new T(*other._value)) {}
    Boxed(Boxed&& other) : Boxed() { std::swap(_value, other._value); }
    Boxed& operator=(Boxed other) {
        std::swap(_value, other._value);
        return *this;
    }
    template <std::same_as<T> U>
    Boxed& operator=(U value) {
        *_value = std::move(value);
        return *this;
    }
    ~Boxed() { delete _value; }

    T& operator*() { return *_value; }
    const T& operator*() const { return *_value; }
    T* operator->() { return _value; }
    const T* operator->() const { return _value; }

 private:
    T* _value;
};
