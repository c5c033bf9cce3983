#include "common/saving/ValueWriter.h"

#include <algorithm>
#include <charconv>
#include <cstring>

#include "common/saving/StoredNames.h"
#include "common/util/ListExtensions.h"

namespace Veskaran::Common {
namespace {

template <class Signed, class Unsigned>
int64_t IntegerOf(const void* value, bool isSigned) {
    return isSigned ? int64_t(*static_cast<const Signed*>(value))
                    : int64_t(*static_cast<const Unsigned*>(value));
}

// The index as a name, in a buffer of its own.
class IndexName {
public:
    explicit IndexName(size_t index) : _end(std::to_chars(_digits, _digits + sizeof _digits, index).ptr) {}
    operator std::string_view() const { return {_digits, size_t(_end - _digits)}; }

private:
    char _digits[20];
    const char* _end;
};

}  // namespace

int64_t ReadInteger(const ValueType& type, const void* value) {
    switch (type.Size) {
        case 1: return IntegerOf<int8_t, uint8_t>(value, type.IsSigned);
        case 2: return IntegerOf<int16_t, uint16_t>(value, type.IsSigned);
        case 4: return IntegerOf<int32_t, uint32_t>(value, type.IsSigned);
        default: return IntegerOf<int64_t, uint64_t>(value, type.IsSigned);
    }
}

bool StoreInteger(int64_t number, const ValueType& type, void* target) {
    if (const int bits = type.Size * 8; bits < 64) {
        const int64_t lowest = type.IsSigned ? -(int64_t(1) << (bits - 1)) : 0;
        const int64_t highest = (int64_t(1) << (type.IsSigned ? bits - 1 : bits)) - 1;
        if (number < lowest || number > highest) return false;
    }
    std::memcpy(target, &number, type.Size);  // little-endian machines only, as everywhere
    return true;
}

void ValueWriter::WriteMembers(const MemberList& members, std::string_view className) {
    for (const MemberList::Member& member : members)
        if (!IsLeftOut(className, *member.Name)) Write(*member.Name, *member.Type, member.Address);
}

bool ValueWriter::IsLeftOut(std::string_view className, std::string_view name) const {
    return std::ranges::any_of(_leftOut, [&](std::string_view entry) {
        return entry == name ||
               (entry.size() == className.size() + 1 + name.size() && entry.starts_with(className) &&
                entry[className.size()] == '.' && entry.ends_with(name));
    });
}

void ValueWriter::Write(std::string_view name, const ValueType& type, const void* value) {
    switch (type.Kind) {
        case ValueKind::Boolean: return _sink.Boolean(name, *static_cast<const bool*>(value));
        case ValueKind::Integer:
            return _sink.Integer(name, ReadInteger(type, value),
                                 type.Size == 8 || (type.Size == 4 && !type.IsSigned));
        case ValueKind::Real:
            return _sink.Real(name, type.Size == 4 ? *static_cast<const float*>(value)
                                                   : *static_cast<const double*>(value));
        case ValueKind::Text: return _sink.Text(name, type.Text->Get(value));
        case ValueKind::Enumeration: return WriteEnumeration(name, type, value);
        case ValueKind::Record: {
            MemberList& members = EnterLevel();
            type.Class().ListMembers(const_cast<void*>(value), members);
            _sink.BeginDocument(name);
            WriteMembers(members);
            --_level;
            return _sink.EndDocument();
        }
        case ValueKind::Object: return WriteObject(name, type, type.Object->Get(value));
        case ValueKind::Optional:
            if (type.Container->Count(value) > 0)
                return Write(name, type.Container->Element(), type.Container->At(value, 0));
            return WriteMissing(name);
        case ValueKind::List: return WriteList(name, type, value);
        case ValueKind::Map: return WriteMap(name, type, value);
    }
}

MemberList& ValueWriter::EnterLevel() {
    if (_level == _membersByLevel.size()) _membersByLevel.emplace_back();
    MemberList& members = _membersByLevel[_level++];
    members.Clear();
    return members;
}

// In a list, whose names are digits, a missing value keeps its place.
void ValueWriter::WriteMissing(std::string_view name) {
    if (_style == Style::Saved || name.find_first_of("0123456789") == 0) _sink.Null(name);
}

void ValueWriter::WriteEnumeration(std::string_view name, const ValueType& type, const void* value) {
    const int64_t number = ReadInteger(type, value);
    const EnumInfo::Member* member = _style == Style::Readable ? type.Enumeration().Find(number) : nullptr;
    if (member)
        _sink.Text(name, member->Name);
    else
        _sink.Integer(name, number, type.Size == 8 || (type.Size == 4 && !type.IsSigned));
}

void ValueWriter::WriteObject(std::string_view name, const ValueType& type, SavedObject* object) {
    const bool isLoop = Contains(_beingWritten, object);
    if (!object || isLoop) return WriteMissing(name);
    _beingWritten.push_back(object);
    _sink.BeginDocument(name);
    if (&object->GetSavedClass() != &type.Class())
        _sink.Text(StoredNames::Type, object->GetSavedClass().Name);
    MemberList& members = EnterLevel();
    object->ListSavedMembers(members);
    WriteMembers(members, object->GetSavedClass().Name);
    --_level;
    _sink.EndDocument();
    _beingWritten.pop_back();
}

void ValueWriter::WriteList(std::string_view name, const ValueType& type, const void* list) {
    const ContainerAccess& access = *type.Container;
    const ValueType& element = access.Element();
    _sink.BeginList(name);
    for (size_t index = 0; index < access.Count(list); ++index)
        Write(IndexName(index), element, access.At(list, index));
    _sink.EndList();
}

void ValueWriter::WriteMap(std::string_view name, const ValueType& type, const void* map) {
    const ContainerAccess& access = *type.Container;
    _sink.BeginDocument(name);
    if (_style == Style::Readable && access.Key().Kind == ValueKind::Text) {
        for (size_t index = 0; index < access.Count(map); ++index)
            Write(access.Key().Text->Get(access.KeyAt(map, index)), access.Element(), access.At(map, index));
        return _sink.EndDocument();
    }
    _sink.BeginList(StoredNames::Entries);
    for (size_t index = 0; index < access.Count(map); ++index) {
        _sink.BeginDocument(IndexName(index));
        Write(StoredNames::Key, access.Key(), access.KeyAt(map, index));
        Write(StoredNames::Value, access.Element(), access.At(map, index));
        _sink.EndDocument();
    }
    _sink.EndList();
    _sink.EndDocument();
}

}  // namespace Veskaran::Common
