#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <string>

#include "common/saving/Saved.h"

namespace Veskaran::QuorvelEngine {

// A 32-bit number that names one kind of thing; 0 stands for none. Ids of different kinds never mix.
template <class Self>
class Id {
public:
    constexpr Id() = default;
    constexpr explicit Id(int32_t id) : _id(id) {}
    constexpr explicit operator int32_t() const { return _id; }

    constexpr bool operator==(const Id&) const = default;
    constexpr auto operator<=>(const Id&) const = default;
    constexpr bool operator==(int32_t id) const { return _id == id; }

    std::string ToString() const { return std::to_string(_id); }

protected:
    int32_t _id = 0;
};

// Names an object of a match on every peer, in events, saves and log lines.
struct InstanceId : Id<InstanceId> {
    using Id::Id;
    static const InstanceId Invalid;
    SAVED_RECORD(InstanceId)
};

// Names who takes a turn: 1 to 4 are players by their seat, every greater value a creature by its instance
// id.
struct TurnTakerId : Id<TurnTakerId> {
    using Id::Id;
    static const TurnTakerId Invalid;
    SAVED_RECORD(TurnTakerId)
};

inline constexpr InstanceId InstanceId::Invalid{};
inline constexpr TurnTakerId TurnTakerId::Invalid{};

// Invalid for null.
template <class T>
InstanceId IdOf(const T* object) {
    return object ? object->InstanceId() : InstanceId::Invalid;
}

}  // namespace Veskaran::QuorvelEngine

template <>
struct std::hash<Veskaran::QuorvelEngine::InstanceId> {
    size_t operator()(Veskaran::QuorvelEngine::InstanceId id) const { return size_t(int32_t(id)); }
};
