#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>
#include "common/saving/ValueType.h"

namespace Veskaran::Common {

// A type that can travel between peers.
struct WireType {
    std::string Name;  // with its namespace and enclosing classes, where those tell it from others
    std::vector<WireType> Needs{};  // the types of its fields or elements, in their order
    bool IsAbstract = false;        // it counts for the hash, but gets no number

    // An optional value is of its element's type. Throws std::logic_error for links to objects.
    static WireType Of(const ValueType& type);
    // The type of the list in which a message's or an event's parameters travel.
    static WireType Parameters() { return {"Object[]"}; }
};

// The numbers by which types are named on the wire. Peers with the same list get the same ones, and the same
// hash.
class WireTypes {
public:
    static constexpr uint32_t NoValue = 0;

    // In any order; a type may stand in it several times.
    explicit WireTypes(std::vector<WireType> list);

    static int32_t GetTypeListHashCode(std::span<const std::string> shortNames);
    int32_t HashCode() const { return _hashCode; }

    // Both throw std::logic_error for a type that has none.
    uint32_t IdOf(std::string_view name) const;
    uint32_t IdOf(const ValueType& type) const { return IdOf(type.Name()); }
    // Empty for a number that names nothing.
    std::string_view NameOf(uint32_t id) const;

private:
    static constexpr uint32_t FirstId = 3;  // 1 and 2 are reserved

    int32_t _hashCode = 0;
    std::map<std::string, uint32_t, std::less<>> _ids;
    std::vector<std::string> _names;  // from the first number on
};

}  // namespace Veskaran::Common
