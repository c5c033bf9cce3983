#include "common/saving/Compact.h"

#include <bit>
#include <cstring>
#include "common/saving/StoredEnums.h"
#include "common/saving/ValueWriter.h"
#include "common/text/Format.h"
#include "common/util/ListExtensions.h"

namespace Veskaran::Common {

namespace {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

constexpr int MaxCompactDepth = 32;

// What stands before an object.
enum ObjectMark : uint32_t { NoObject, OfDeclaredClass, OfNamedClass };

}  // namespace

void CompactWriter::Packed(uint32_t number) {
    for (; number >= 0x80; number >>= 7) _bytes.push_back(char(number | 0x80));
    _bytes.push_back(char(number));
}

void CompactWriter::Text(std::string_view text) {
    Packed(uint32_t(text.size()));
    _bytes.append(text);
}

void CompactWriter::Write(const ValueType& type, const void* value) {
    switch (type.Kind) {
        case ValueKind::Boolean:
        case ValueKind::Integer:
        case ValueKind::Real:
        case ValueKind::Enumeration: return Bytes(value, type.Size);
        case ValueKind::Text: return Text(type.Text->Get(value));
        case ValueKind::Record: {
            MemberList members;
            type.Class().ListMembers(const_cast<void*>(value), members);
            for (const MemberList::Member& member : members) Write(*member.Type, member.Address);
            return;
        }
        case ValueKind::Object: return WriteObject(type, type.Object->Get(value));
        case ValueKind::Optional:
        case ValueKind::List:
        case ValueKind::Map: return WriteContainer(type, value);
    }
}

// A member that leads back to an object being written travels as no object.
void CompactWriter::WriteObject(const ValueType& type, SavedObject* object) {
    if (!object || Contains(_beingWritten, object)) return Packed(NoObject);
    const bool isDeclared = &object->GetSavedClass() == &type.Class();
    Packed(isDeclared ? OfDeclaredClass : OfNamedClass);
    if (!isDeclared) Text(object->GetSavedClass().Name);
    MemberList members;
    object->ListSavedMembers(members);
    _beingWritten.push_back(object);
    for (const MemberList::Member& member : members) Write(*member.Type, member.Address);
    _beingWritten.pop_back();
}

void CompactWriter::WriteContainer(const ValueType& type, const void* container) {
    const ContainerAccess& access = *type.Container;
    const size_t count = access.Count(container);
    Packed(uint32_t(type.Kind == ValueKind::Optional ? count : count + 1));
    for (size_t index = 0; index < count; ++index) {
        if (type.Kind == ValueKind::Map) Write(access.Key(), access.KeyAt(container, index));
        Write(access.Element(), access.At(container, index));
    }
}

bool CompactReader::Fail(std::string reason) {
    if (_error.empty()) _error = std::move(reason);
    _rest = {};
    return false;
}

bool CompactReader::End() { return _rest.empty() ? _error.empty() : Fail("bytes are left over"); }

bool CompactReader::Bytes(void* bytes, size_t count) {
    if (count > _rest.size()) return Fail("the bytes end early");
    std::memcpy(bytes, _rest.data(), count);
    _rest.remove_prefix(count);
    return true;
}

bool CompactReader::Packed(uint32_t& number) {
    number = 0;
    for (int shift = 0; shift < 32; shift += 7) {
        uint8_t byte = 0;
        if (!Bytes(&byte, 1)) return false;
        if (shift == 28 && byte > 0x0f) break;
        number |= uint32_t(byte & 0x7f) << shift;
        if (byte < 0x80) return true;
    }
    return Fail("a number has more than 32 bits");
}

bool CompactReader::Text(std::string_view& text) {
    uint32_t length = 0;
    if (!Packed(length)) return false;
    if (length > _rest.size()) return Fail("the bytes end early");
    text = _rest.substr(0, length);
    _rest.remove_prefix(length);
    return true;
}

bool CompactReader::Read(const ValueType& type, void* value) {
    switch (type.Kind) {
        case ValueKind::Boolean: {
            uint8_t byte = 0;
            if (!Bytes(&byte, 1)) return false;
            *static_cast<bool*>(value) = byte != 0;
            return byte <= 1 || Fail("a bool is neither 0 nor 1");
        }
        case ValueKind::Integer:
        case ValueKind::Real: return Bytes(value, type.Size);
        case ValueKind::Enumeration:
            return Bytes(value, type.Size) &&
                   (IsValueOf(type.Enumeration(), ReadInteger(type, value)) ||
                    Fail(Format("{0} has no {1}", type.Name(), ReadInteger(type, value))));
        case ValueKind::Text: {
            std::string_view text;
            return Text(text) && (type.Text->Set(value, text) || Fail("a text can't become " + type.Name()));
        }
        case ValueKind::Record: {
            MemberList members;
            type.Class().ListMembers(value, members);
            return ReadMembers(members);
        }
        case ValueKind::Object: return ReadObject(type, value);
        case ValueKind::Optional:
        case ValueKind::List:
        case ValueKind::Map: return ReadContainer(type, value);
    }
    return false;
}

bool CompactReader::ReadMembers(const MemberList& members) {
    if (++_depth > MaxCompactDepth) return Fail("values are nested too deeply");
    for (const MemberList::Member& member : members)
        if (!Read(*member.Type, member.Address)) return false;
    --_depth;
    return true;
}

bool CompactReader::ReadObject(const ValueType& type, void* slot) {
    uint32_t mark = 0;
    if (!Packed(mark)) return false;
    if (mark == NoObject) return type.Object->Set(slot, nullptr);
    std::string_view name;
    if (mark > OfNamedClass || !_region || (mark == OfNamedClass && !Text(name)))
        return Fail("a damaged object");
    const SavedClass* savedClass = mark == OfNamedClass ? SavedClass::Find(name) : &type.Class();
    SavedObject* object = savedClass && savedClass->Create ? savedClass->Create() : nullptr;
    if (!object) return Fail("no such class can be made for a " + type.Name());
    _region->Adopt(object);
    if (!type.Object->Set(slot, object))
        return Fail(Format("a {0} can't stand for a {1}", savedClass->Name, type.Name()));
    MemberList members;
    object->ListSavedMembers(members);
    return ReadMembers(members);
}

bool CompactReader::ReadContainer(const ValueType& type, void* container) {
    const ContainerAccess& access = *type.Container;
    uint32_t count = 0;
    if (!Packed(count)) return false;
    if (type.Kind != ValueKind::Optional && count > 0) --count;
    if (count > _rest.size() || (type.Kind == ValueKind::Optional && count > 1))
        return Fail("more elements than there is room for");
    access.Clear(container);
    for (size_t index = 0; index < count; ++index) {
        if (type.Kind == ValueKind::Map) {
            if (!ReadEntry(access, container)) return false;
            continue;
        }
        void* place = access.Place(container, index);
        if (!place) return Fail("more elements than there is room for");
        if (!Read(access.Element(), place)) return false;
    }
    return true;
}

bool CompactReader::ReadEntry(const ContainerAccess& access, void* map) {
    struct Context {
        CompactReader& Reader;
        const ContainerAccess& Access;
    } context{*this, access};
    const bool isNew = access.Insert(map, &context, [](void* raw, void* key, void* value) {
        Context& self = *static_cast<Context*>(raw);
        return self.Reader.Read(self.Access.Key(), key) && self.Reader.Read(self.Access.Element(), value);
    });
    return isNew ? _error.empty() : Fail("a key stands twice in a map");
}

}  // namespace Veskaran::Common
