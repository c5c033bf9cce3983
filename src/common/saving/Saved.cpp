#include "common/saving/Saved.h"

#include <map>

#include "common/logging/Log.h"
#include "common/text/Text.h"

namespace Veskaran::Common {
namespace {

std::map<std::string_view, const SavedClass*>& RegisteredClasses() {
    static std::map<std::string_view, const SavedClass*> classes;
    return classes;
}

}  // namespace

MemberNames::MemberNames(std::string_view list) {
    for (const std::string_view name : Split(list, ','))
        if (!Trim(name).empty()) _names.emplace_back(Trim(name));
}

void MemberList::Add(const MemberNames& names, std::initializer_list<MemberValue> members) {
    size_t index = 0;
    auto place = _members.insert(_members.end(), members.size(), Member());
    for (const MemberValue& member : members) *place++ = {&names[index++], member.Address, member.Type};
}

const MemberList::Member* MemberList::Find(std::string_view name) const {
    for (const Member& member : _members)
        if (*member.Name == name) return &member;
    return nullptr;
}

MemberList MembersOf(MemberValue value) {
    MemberList members;
    if (value.Type->Kind == ValueKind::Record) value.Type->Class().ListMembers(value.Address, members);
    return members;
}

const SavedClass* SavedClass::Find(std::string_view name) {
    const auto found = RegisteredClasses().find(name);
    return found == RegisteredClasses().end() ? nullptr : found->second;
}

void SavedClass::Register(const SavedClass& savedClass) {
    const auto [entry, added] = RegisteredClasses().emplace(savedClass.Name, &savedClass);
    if (!added && entry->second != &savedClass)
        Log::Error("Two saved classes are named {0}", savedClass.Name);
}

std::string Detail::NameOfClass(const SavedClass& savedClass) { return std::string(savedClass.Name); }

std::string Detail::NameOfContainer(ValueKind kind, const ContainerAccess& access) {
    const std::string element = access.Element().Name();
    if (kind == ValueKind::Map) return access.Key().Name() + "->" + element;
    return element + (kind == ValueKind::List ? "[]" : "?");
}

}  // namespace Veskaran::Common
