#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Veskaran::Common {

// The names and values of an enumeration, read once from the text of its declaration.
class EnumInfo {
public:
    struct Member {
        std::string Name;
        int64_t Value;
    };

    EnumInfo(std::string_view typeName, std::string_view declaration);

    const std::string& TypeName() const { return _typeName; }
    // In the order of declaration.
    const std::vector<Member>& Members() const { return _members; }

    // Upwards from 0, then the negative ones.
    std::vector<Member> MembersInValueOrder() const;

    const Member* Find(int64_t value) const;
    const Member* Find(std::string_view name) const;
    const Member* FindIgnoringCase(std::string_view name) const;
    // The member's name, or the number in decimal digits where no member has it.
    std::string NameOf(int64_t value) const;

private:
    std::string _typeName;
    std::vector<Member> _members;
};

}  // namespace Veskaran::Common

// Declares an enumeration whose names are known at run time: ENUM(PhaseType, int, None = -1, Night, Day,
// Both). Values may be numbers, shifts and earlier members joined by "|".
#define ENUM(Type, Underlying, ...)               \
    enum class Type : Underlying { __VA_ARGS__ }; \
    inline QUORVEL_ENUM_INFO(Type, #__VA_ARGS__)

// ENUM for a type inside a class.
#define INNER_ENUM(Type, Underlying, ...)         \
    enum class Type : Underlying { __VA_ARGS__ }; \
    friend QUORVEL_ENUM_INFO(Type, #__VA_ARGS__)

#define QUORVEL_ENUM_INFO(Type, declaration)                                \
    const ::Veskaran::Common::EnumInfo& EnumInfoOf(Type) {                  \
        static const ::Veskaran::Common::EnumInfo info{#Type, declaration}; \
        return info;                                                        \
    }

// Lets the members of an enumeration be combined as bits.
#define ENUM_FLAGS(Type)                                                                                  \
    [[maybe_unused]] constexpr Type operator|(Type a, Type b) {                                           \
        return Type(std::underlying_type_t<Type>(a) | std::underlying_type_t<Type>(b));                   \
    }                                                                                                     \
    [[maybe_unused]] constexpr Type operator&(Type a, Type b) {                                           \
        return Type(std::underlying_type_t<Type>(a) & std::underlying_type_t<Type>(b));                   \
    }                                                                                                     \
    [[maybe_unused]] constexpr Type operator~(Type a) { return Type(~std::underlying_type_t<Type>(a)); }  \
    [[maybe_unused]] constexpr Type& operator|=(Type& a, Type b) { return a = a | b; }                    \
    [[maybe_unused]] constexpr Type& operator&=(Type& a, Type b) { return a = a & b; }                    \
    [[maybe_unused]] constexpr bool HasAny(Type value, Type flags) { return (value & flags) != Type(0); } \
    [[maybe_unused]] constexpr bool HasAll(Type value, Type flags) { return (value & flags) == flags; }

namespace Veskaran {

template <class T>
concept NamedEnum = std::is_enum_v<T> && requires(T value) {
    EnumInfoOf(value);
};

template <NamedEnum T>
const Common::EnumInfo& InfoOf() {
    return EnumInfoOf(T{});
}

template <NamedEnum T>
std::string NameOf(T value) {
    return EnumInfoOf(value).NameOf(int64_t(value));
}

// The member with exactly this name.
template <NamedEnum T>
std::optional<T> Parse(std::string_view name) {
    const Common::EnumInfo::Member* member = InfoOf<T>().Find(name);
    return member ? std::optional<T>(T(member->Value)) : std::nullopt;
}

// The member with this name in capital or small letters.
template <NamedEnum T>
std::optional<T> ParseIgnoringCase(std::string_view name) {
    const Common::EnumInfo::Member* member = InfoOf<T>().FindIgnoringCase(name);
    return member ? std::optional<T>(T(member->Value)) : std::nullopt;
}

// Every member: upwards from 0, then the negative ones.
template <NamedEnum T>
std::vector<T> GetValues() {
    std::vector<T> values;
    for (const Common::EnumInfo::Member& member : InfoOf<T>().MembersInValueOrder())
        values.push_back(T(member.Value));
    return values;
}

// The number of members, those with the same value each counted.
template <NamedEnum T>
int Count() {
    return int(InfoOf<T>().Members().size());
}

// Whether a number that came from outside names a member.
template <NamedEnum T>
bool IsMember(T value) {
    return InfoOf<T>().Find(int64_t(value)) != nullptr;
}

}  // namespace Veskaran
