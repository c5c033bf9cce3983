#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "common/core/ObjectRegion.h"
#include "common/saving/ValueType.h"

namespace Veskaran::Common {

// The names of a class's stored members, cut once from the text of their list.
class MemberNames {
public:
    explicit MemberNames(std::string_view list);
    const std::string& operator[](size_t index) const { return _names[index]; }
    size_t Count() const { return _names.size(); }

private:
    std::vector<std::string> _names;
};

// The stored members of one object, those of its base first.
class MemberList {
public:
    struct Member {
        const std::string* Name;
        void* Address;
        const ValueType* Type;
    };

    void Add(const MemberNames& names, std::initializer_list<MemberValue> members);
    // The name must outlive the list.
    void Add(const std::string& name, MemberValue member) {
        _members.push_back({&name, member.Address, member.Type});
    }
    void Add(const MemberList& others) {
        _members.insert(_members.end(), others._members.begin(), others._members.end());
    }
    void Clear() { _members.clear(); }
    const Member* Find(std::string_view name) const;

    auto begin() const { return _members.begin(); }
    auto end() const { return _members.end(); }
    size_t Count() const { return _members.size(); }

private:
    std::vector<Member> _members;
};

// The members of a record, or of an object through a reference to its own class.
MemberList MembersOf(MemberValue value);

// The base of every class whose objects are saved by their own class and may stand behind a pointer to a
// base.
class SavedObject {
public:
    virtual ~SavedObject() = default;
    virtual const SavedClass& GetSavedClass() const = 0;
    virtual void ListSavedMembers(MemberList& members) = 0;

protected:
    SavedObject() = default;
    SavedObject(const SavedObject&) = default;
    SavedObject& operator=(const SavedObject&) = default;
};

// The description of a class or record with stored members.
class SavedClass {
public:
    std::string_view Name;
    void (*ListMembers)(void* value, MemberList& members) = nullptr;  // of records; objects list their own
    SavedObject* (*Create)() = nullptr;  // null for records, giving null for abstract classes

    // The class that a document may name so, or null. Only registered classes can be created by name.
    static const SavedClass* Find(std::string_view name);
    static void Register(const SavedClass& savedClass);
};

template <class... T>
void RegisterSavedClasses() {
    (SavedClass::Register(T::StaticSavedClass()), ...);
}

}  // namespace Veskaran::Common

// Last line of a class derived from Common::SavedObject.
#define SAVED_CLASS(Class)                                                 \
public:                                                                    \
    static const ::Veskaran::Common::SavedClass& StaticSavedClass();       \
    const ::Veskaran::Common::SavedClass& GetSavedClass() const override { \
        return Class::StaticSavedClass();                                  \
    }                                                                      \
    void ListSavedMembers(::Veskaran::Common::MemberList& members) override;

// Last line of a plain record.
#define SAVED_RECORD(Class)                                          \
public:                                                              \
    static const ::Veskaran::Common::SavedClass& StaticSavedClass(); \
    void ListSavedMembers(::Veskaran::Common::MemberList& members);

// In the source file, the members that are stored, in the order in which they are written:
//     SAVED_MEMBERS_OF(Hero, Creature, _name, _prestige)     with the members of its base
//     SAVED_MEMBERS(StatChangeInfo, Stat, Value)             without a base
#define SAVED_MEMBERS_OF(Class, Base, ...)                                  \
    QUORVEL_SAVED_CLASS(Class)                                              \
    void Class::ListSavedMembers(::Veskaran::Common::MemberList& members) { \
        Base::ListSavedMembers(members);                                    \
        static const ::Veskaran::Common::MemberNames names(#__VA_ARGS__);   \
        members.Add(names, {__VA_ARGS__});                                  \
    }

#define SAVED_MEMBERS(Class, ...)                                           \
    QUORVEL_SAVED_CLASS(Class)                                              \
    void Class::ListSavedMembers(::Veskaran::Common::MemberList& members) { \
        static const ::Veskaran::Common::MemberNames names(#__VA_ARGS__);   \
        members.Add(names, {__VA_ARGS__});                                  \
    }

// The creating function stands inside a member, so that the argument-less constructor may be private.
#define QUORVEL_SAVED_CLASS(Class)                                                         \
    const ::Veskaran::Common::SavedClass& Class::StaticSavedClass() {                      \
        static const ::Veskaran::Common::SavedClass savedClass{                            \
            #Class,                                                                        \
            [](void* value, ::Veskaran::Common::MemberList& members) {                     \
                static_cast<Class*>(value)->ListSavedMembers(members);                     \
            },                                                                             \
            []<class T>(std::type_identity<T>) -> ::Veskaran::Common::SavedObject* (*)() { \
                if constexpr (std::is_base_of_v<::Veskaran::Common::SavedObject, T>)       \
                    return []() -> ::Veskaran::Common::SavedObject* {                      \
                        if constexpr (std::is_abstract_v<T>)                               \
                            return nullptr;                                                \
                        else                                                               \
                            return new T();                                                \
                    };                                                                     \
                else                                                                       \
                    return nullptr;                                                        \
            }(std::type_identity<Class>())};                                               \
        return savedClass;                                                                 \
    }
