#pragma once

#include <memory>
#include <tuple>

#include "common/logging/LogTag.h"
#include "common/weak/EventRegister.h"
#include "common/weak/WeakActionList.h"

namespace Veskaran::Common {

// An announcement by one object or class, as a field of it, to subscribers that may end at any time:
//     WeakEvent<NetworkPlayer*> PlayerJoined;
//     PlayerJoined.Register(_register, this, &LobbyPanel::OnPlayerJoined);    until the register is cleared
//     PlayerJoined.Add(this, &LobbyPanel::OnPlayerJoined);                    for a subscriber that is
//     Trackable PlayerJoined.Raise(player);
template <class... T>
class WeakEvent {
public:
    using Callback = Common::Callback<void(T...)>;

    constexpr WeakEvent() = default;
    WeakEvent(const WeakEvent&) = delete;
    WeakEvent& operator=(const WeakEvent&) = delete;

    template <class Subscriber, class Method>
    void Add(Subscriber* subscriber, Method method) {
        List().Add(Callback(subscriber, method), subscriber->Life());
    }
    template <class Subscriber, class Method>
    void Register(EventRegister& eventRegister, Subscriber* subscriber, Method method) {
        List().Add(Callback(subscriber, method), eventRegister.Life());
    }
    // Every subscription of this method.
    template <class Subscriber, class Method>
    void Remove(Subscriber* subscriber, Method method) {
        if (_list) _list->Remove(Callback(subscriber, method));
    }

    // All subscribers who are alive have been called when this returns.
    void Raise(T... arguments, [[maybe_unused]] LogTag logTag = LogTag::None) const {
        // A subscriber may clear the event or end its owner.
        const std::shared_ptr<WeakActionList> list = _list;
        if (!list) return;
        std::tuple<T&...> all(arguments...);
        list->Raise(
            [](const RawCallback& action, void* packed) {
                std::apply(static_cast<const Callback&>(action), *static_cast<std::tuple<T&...>*>(packed));
            },
            &all);
    }

    void Clear() {
        if (_list) _list->Clear();
        _list.reset();
    }

    // Whether anybody has subscribed since the event was made or cleared.
    explicit operator bool() const { return _list != nullptr; }

private:
    WeakActionList& List() {
        if (!_list) _list = std::make_shared<WeakActionList>();
        return *_list;
    }

    std::shared_ptr<WeakActionList> _list;
};

}  // namespace Veskaran::Common
