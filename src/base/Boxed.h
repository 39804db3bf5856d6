#pragma once

#include <concepts>
#include <utility>

// A member that lies in memory of its own and is there for as long as its owner, whose copies have copies of it. Whoever includes
// the owner need not know the member's type; only the owner's constructors, destructor and assignments have to, so they stand in
// a .cpp.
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
