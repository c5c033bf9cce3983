#pragma once

#include <cstddef>
#include <cstring>
#include <tuple>
#include <type_traits>
#include <utility>

namespace Veskaran::Common {

// The common part of all callbacks: an object, a method of it, and the code that calls them together.
// Two callbacks are equal when they call the same method on the same object, wherever they were made.
class RawCallback {
public:
    RawCallback() = default;

    explicit operator bool() const { return _thunk != nullptr; }
    bool operator==(const RawCallback& other) const {
        return _object == other._object && _thunk == other._thunk &&
               std::memcmp(_method, other._method, sizeof _method) == 0;
    }
    const void* Object() const { return _object; }

protected:
    using Thunk = void (*)();

    void* _object = nullptr;
    alignas(void*) std::byte _method[2 * sizeof(void*)] = {};
    Thunk _thunk = nullptr;
};

template <class Signature>
class Callback;

// A method bound to its object, a free function, or a lambda that takes no more along than that object. It
// neither owns nor watches the object. Methods and lambdas may leave out the last parameters.
template <class... P>
class Callback<void(P...)> : public RawCallback {
public:
    Callback() = default;

    template <class T, class Base, class... Q>
    Callback(T* object, void (Base::*method)(Q...)) {
        Bind<Base>(static_cast<Base*>(object), method);
    }
    template <class T, class Base, class... Q>
    Callback(const T* object, void (Base::*method)(Q...) const) {
        Bind<const Base>(const_cast<Base*>(static_cast<const Base*>(object)), method);
    }
    template <class T, class Lambda>
    requires std::is_class_v<Lambda> Callback(T* object, Lambda lambda) {
        static_assert(sizeof lambda <= sizeof _method && std::is_trivially_copyable_v<Lambda>);
        _object = object;
        std::memcpy(_method, &lambda, sizeof lambda);
        _thunk = Thunk(+[](const Callback& self, P... arguments) {
            Call(reinterpret_cast<const Lambda*>(self._method), &Lambda::operator(),
                 {std::forward<P>(arguments)...});
        });
    }
    Callback(void (*function)(P...)) {
        std::memcpy(_method, &function, sizeof function);
        _thunk = Thunk(+[](const Callback& self, P... arguments) {
            void (*target)(P...);
            std::memcpy(&target, self._method, sizeof target);
            target(std::forward<P>(arguments)...);
        });
    }

    // The callable is copied first, so a callback may remove itself while it runs.
    void operator()(P... arguments) const {
        const Callback self = *this;
        reinterpret_cast<void (*)(const Callback&, P...)>(self._thunk)(self, std::forward<P>(arguments)...);
    }

private:
    template <class Target, class Method>
    void Bind(void* object, Method method) {
        static_assert(sizeof method <= sizeof _method);
        _object = object;
        std::memcpy(_method, &method, sizeof method);
        _thunk = Thunk(+[](const Callback& self, P... arguments) {
            Method target;
            std::memcpy(&target, self._method, sizeof target);
            Call(static_cast<Target*>(self._object), target, {std::forward<P>(arguments)...});
        });
    }

    template <class Target, class Owner, class... Q>
    static void Call(Target* target, void (Owner::*method)(Q...), std::tuple<P&&...> arguments) {
        CallWith(target, method, std::move(arguments), std::index_sequence_for<Q...>());
    }
    template <class Target, class Owner, class... Q>
    static void Call(Target* target, void (Owner::*method)(Q...) const, std::tuple<P&&...> arguments) {
        CallWith(target, method, std::move(arguments), std::index_sequence_for<Q...>());
    }
    template <class Target, class Method, size_t... Taken>
    static void CallWith(Target* target, Method method, [[maybe_unused]] std::tuple<P&&...> arguments,
                         std::index_sequence<Taken...>) {
        (target->*method)(std::get<Taken>(std::move(arguments))...);
    }
};

}  // namespace Veskaran::Common
