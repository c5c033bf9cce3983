#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "common/core/Enum.h"
#include "common/core/OrderedMap.h"

namespace Veskaran::Common {

class SavedClass;
class SavedObject;
struct ValueType;

enum class ValueKind { Boolean, Integer, Real, Text, Enumeration, Record, Object, Optional, List, Map };

// Access to the entries of an optional value, a list or a map, whatever its C++ type.
struct ContainerAccess {
    const ValueType& (*Element)();
    const ValueType& (*Key)() = nullptr;
    size_t (*Count)(const void* container);
    void (*Clear)(void* container);
    // Element number "index", appended when it is one past the last. Null when there is no room for it.
    void* (*Place)(void* container, size_t index) = nullptr;
    const void* (*At)(const void* container, size_t index) = nullptr;
    const void* (*KeyAt)(const void* container, size_t index) = nullptr;
    // Lets "read" fill a new entry; false when its key is there already.
    bool (*Insert)(void* container, void* context,
                   bool (*read)(void* context, void* key, void* value)) = nullptr;
};

// A link to an object that is saved with its own class.
struct ObjectAccess {
    SavedObject* (*Get)(const void* slot);
    // False when the object isn't of the slot's class.
    bool (*Set)(void* slot, SavedObject* object);
};

// A value that is stored as one text, whatever its C++ type.
struct TextAccess {
    std::string (*Get)(const void* value);
    // False when the text doesn't suit the value.
    bool (*Set)(void* value, std::string_view text);
};

// The facts that every reader and writer needs about a value's C++ type. There is one object for each type.
struct ValueType {
    ValueKind Kind;
    uint8_t Size = 0;       // of numbers and enumerations, in bytes
    bool IsSigned = false;  // of integers and enumerations
    std::string (*Name)();
    const EnumInfo& (*Enumeration)() = nullptr;
    const SavedClass& (*Class)() = nullptr;  // of records; of objects the declared class
    const ContainerAccess* Container = nullptr;
    const ObjectAccess* Object = nullptr;
    const TextAccess* Text = nullptr;  // of every text
    // A new value of the type, by itself.
    std::shared_ptr<void> (*Create)() = nullptr;
};

// The one description of T.
template <class T>
const ValueType& TypeOf();

// One stored member of an object: its place and its type. Whoever only reads it may make one of a constant.
struct MemberValue {
    template <class T>
    requires(!std::is_same_v<std::remove_const_t<T>, MemberValue>) MemberValue(T& value)
        : Address(const_cast<std::remove_const_t<T>*>(&value)), Type(&TypeOf<std::remove_const_t<T>>()) {}
    // Stored in another way than its own type would be.
    MemberValue(const void* address, const ValueType& type)
        : Address(const_cast<void*>(address)), Type(&type) {}

    void* Address;
    const ValueType* Type;
};

namespace Detail {

template <class T>
struct ContainerOf;

template <class T, class A>
struct ContainerOf<std::vector<T, A>> {
    using Self = std::vector<T, A>;
    static constexpr ValueKind Kind = ValueKind::List;
    static constexpr ContainerAccess Access{
        .Element = &TypeOf<T>,
        .Count = [](const void* list) { return static_cast<const Self*>(list)->size(); },
        .Clear = [](void* list) { static_cast<Self*>(list)->clear(); },
        .Place = [](void* list, size_t index) -> void* {
            Self& self = *static_cast<Self*>(list);
            if (index == self.size()) self.emplace_back();
            return index < self.size() ? &self[index] : nullptr;
        },
        .At = [](const void* list, size_t index) -> const void* {
            return &(*static_cast<const Self*>(list))[index];
        }};
};

template <class T, size_t N>
struct ContainerOf<std::array<T, N>> {
    using Self = std::array<T, N>;
    static constexpr ValueKind Kind = ValueKind::List;
    static constexpr ContainerAccess Access{.Element = &TypeOf<T>,
                                            .Count = [](const void*) { return N; },
                                            .Clear = [](void* list) { *static_cast<Self*>(list) = Self{}; },
                                            .Place = [](void* list, size_t index) -> void* {
                                                return index < N ? &(*static_cast<Self*>(list))[index]
                                                                 : nullptr;
                                            },
                                            .At = [](const void* list, size_t index) -> const void* {
                                                return &(*static_cast<const Self*>(list))[index];
                                            }};
};

template <class T>
struct ContainerOf<std::optional<T>> {
    using Self = std::optional<T>;
    static constexpr ValueKind Kind = ValueKind::Optional;
    static constexpr ContainerAccess Access{
        .Element = &TypeOf<T>,
        .Count = [](const void* value) { return size_t(static_cast<const Self*>(value)->has_value()); },
        .Clear = [](void* value) { static_cast<Self*>(value)->reset(); },
        .Place = [](void* value, size_t) -> void* { return &static_cast<Self*>(value)->emplace(); },
        .At = [](const void* value, size_t) -> const void* { return &**static_cast<const Self*>(value); }};
};

template <class Self>
struct MapAccess {
    using K = typename Self::key_type;
    using V = typename Self::mapped_type;
    static constexpr ValueKind Kind = ValueKind::Map;

    static auto EntryAt(const void* map, size_t index) {
        return std::next(static_cast<const Self*>(map)->begin(), ptrdiff_t(index));
    }
    static bool Insert(void* map, void* context, bool (*read)(void*, void*, void*)) {
        K key{};
        V value{};
        if (!read(context, &key, &value)) return true;
        Self& self = *static_cast<Self*>(map);
        if constexpr (requires { self.emplace(key, value); })
            return self.emplace(std::move(key), std::move(value)).second;
        else
            return self.Add(key, std::move(value));
    }

    static constexpr ContainerAccess Access{
        .Element = &TypeOf<V>,
        .Key = &TypeOf<K>,
        .Count =
            [](const void* map) {
                return size_t(std::distance(static_cast<const Self*>(map)->begin(),
                                            static_cast<const Self*>(map)->end()));
            },
        .Clear = [](void* map) { *static_cast<Self*>(map) = Self(); },
        .At = [](const void* map, size_t index) -> const void* { return &EntryAt(map, index)->second; },
        .KeyAt = [](const void* map, size_t index) -> const void* { return &EntryAt(map, index)->first; },
        .Insert = &Insert};
};

template <class K, class V, class C, class A>
struct ContainerOf<std::map<K, V, C, A>> : MapAccess<std::map<K, V, C, A>> {};
template <class K, class V>
struct ContainerOf<OrderedMap<K, V>> : MapAccess<OrderedMap<K, V>> {};

// Describes a record that can't list its members itself, in a specialisation.
template <class T>
struct ForeignRecord {};

template <class T>
struct LinkTo {
    static constexpr ObjectAccess Access{
        .Get = [](const void* slot) -> SavedObject* { return *static_cast<T* const*>(slot); },
        .Set =
            [](void* slot, SavedObject* object) {
                T* target = dynamic_cast<T*>(object);
                *static_cast<T**>(slot) = target;
                return target != nullptr || object == nullptr;
            }};
};

inline constexpr TextAccess StringAccess{
    .Get = [](const void* text) { return *static_cast<const std::string*>(text); },
    .Set =
        [](void* text, std::string_view value) {
            *static_cast<std::string*>(text) = value;
            return true;
        }};

std::string NameOfContainer(ValueKind kind, const ContainerAccess& access);
std::string NameOfClass(const SavedClass& savedClass);

template <class T>
std::shared_ptr<void> CreateValue() {
    return std::make_shared<T>();
}

template <class T>
constexpr ValueType DescribeType() {
    ValueType type{};
    type.Create = &CreateValue<T>;
    type.Size = sizeof(T) <= 8 ? uint8_t(sizeof(T)) : 0;
    if constexpr (std::is_same_v<T, bool>) {
        type.Kind = ValueKind::Boolean;
        type.Name = [] { return std::string("bool"); };
    } else if constexpr (std::is_enum_v<T>) {
        type.Kind = ValueKind::Enumeration;
        type.IsSigned = std::is_signed_v<std::underlying_type_t<T>>;
        type.Name = [] { return InfoOf<T>().TypeName(); };
        type.Enumeration = &InfoOf<T>;
    } else if constexpr (std::is_integral_v<T>) {
        type.Kind = ValueKind::Integer;
        type.IsSigned = std::is_signed_v<T>;
        type.Name = [] { return (std::is_signed_v<T> ? "int" : "uint") + std::to_string(sizeof(T) * 8); };
    } else if constexpr (std::is_floating_point_v<T>) {
        type.Kind = ValueKind::Real;
        type.Name = [] { return std::string(sizeof(T) == 4 ? "float" : "double"); };
    } else if constexpr (std::is_same_v<T, std::string>) {
        type.Kind = ValueKind::Text;
        type.Name = [] { return std::string("string"); };
        type.Text = &StringAccess;
    } else if constexpr (std::is_pointer_v<T>) {
        using Target = std::remove_pointer_t<T>;
        type.Kind = ValueKind::Object;
        type.Name = [] { return NameOfClass(Target::StaticSavedClass()); };
        type.Class = &Target::StaticSavedClass;
        type.Object = &LinkTo<Target>::Access;
    } else if constexpr (requires { T::StaticSavedClass(); }) {
        type.Kind = ValueKind::Record;
        type.Name = [] { return NameOfClass(T::StaticSavedClass()); };
        type.Class = &T::StaticSavedClass;
    } else if constexpr (requires { ForeignRecord<T>::StaticSavedClass(); }) {
        type.Kind = ValueKind::Record;
        type.Name = [] { return NameOfClass(ForeignRecord<T>::StaticSavedClass()); };
        type.Class = &ForeignRecord<T>::StaticSavedClass;
    } else {
        type.Kind = ContainerOf<T>::Kind;
        type.Name = [] { return NameOfContainer(ContainerOf<T>::Kind, ContainerOf<T>::Access); };
        type.Container = &ContainerOf<T>::Access;
    }
    return type;
}

}  // namespace Detail

template <class T>
const ValueType& TypeOf() {
    static constexpr ValueType type = Detail::DescribeType<T>();
    return type;
}

}  // namespace Veskaran::Common
