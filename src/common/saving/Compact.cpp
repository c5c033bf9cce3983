#include "common/saving/Compact.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>
#include "common/saving/StoredEnums.h"
#include "common/saving/ValueWriter.h"
#include "common/saving/WireTypes.h"
#include "common/text/Format.h"

namespace Veskaran::Common {

namespace {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

constexpr int MaxCompactDepth = 32;

bool MayBeAbsent(const ValueType& type) { return type.Kind == ValueKind::Text || type.Container; }

// A record of nothing but numbers (a place, an id, a vector) counts as a value like them.
bool IsCompound(MemberValue value) {
    if (value.Type->Kind != ValueKind::Record) return false;
    for (const MemberList::Member& member : MembersOf(value))
        if (member.Type->Kind == ValueKind::Record || MayBeAbsent(*member.Type)) return true;
    return false;
}

// Without a table, only an optional value says whether it is there.
bool IsTyped(MemberValue value, const WireTypes* types) {
    return types ? MayBeAbsent(*value.Type) || IsCompound(value) : value.Type->Kind == ValueKind::Optional;
}
uint32_t NumberOf(const ValueType& type, const WireTypes* types) { return types ? types->IdOf(type) : 1; }

}  // namespace

std::vector<MemberList::Member> FieldsOf(MemberValue record) {
    const MemberList members = MembersOf(record);
    std::vector fields(members.begin(), members.end());
    std::ranges::stable_sort(fields, {}, [](const auto& field) { return std::string_view(*field.Name); });
    return fields;
}

void CompactWriter::Packed(uint64_t number) {
    for (; number >= 0x80; number >>= 7) _bytes.push_back(char(number | 0x80));
    _bytes.push_back(char(number));
}

void CompactWriter::Text(std::string_view text) {
    Packed(text.size());
    _bytes.append(text);
}

void CompactWriter::Value(MemberValue value) {
    IsTyped(value, _types) ? TypedValue(value) : WriteBody(*value.Type, value.Address);
}

void CompactWriter::TypedValue(MemberValue value) {
    if (value.Type->Kind == ValueKind::Optional) {
        const ContainerAccess& access = *value.Type->Container;
        if (access.Count(value.Address) == 0) return Packed(WireTypes::NoValue);
        value = {access.At(value.Address, 0), access.Element()};
    }
    Packed(NumberOf(*value.Type, _types));
    WriteBody(*value.Type, value.Address);
}

void CompactWriter::BeginParameters(size_t count) {
    Packed(_types->IdOf(WireType::Parameters().Name));
    Packed(count + 1);
}

void CompactWriter::WriteBody(const ValueType& type, void* value) {
    switch (type.Kind) {
        case ValueKind::Boolean:
        case ValueKind::Integer:
        case ValueKind::Real:
        case ValueKind::Enumeration: return Bytes(value, type.Size);
        case ValueKind::Text: return Text(type.Text->Get(value));
        case ValueKind::Record:
            for (const MemberList::Member& field : FieldsOf({value, type}))
                Value({field.Address, *field.Type});
            return;
        case ValueKind::List:
        case ValueKind::Map: return WriteContainer(type, value);
        default: throw std::logic_error("No serializer for " + type.Name());
    }
}

void CompactWriter::WriteContainer(const ValueType& type, void* container) {
    const ContainerAccess& access = *type.Container;
    const size_t count = access.Count(container);
    Packed(count + 1);
    for (size_t index = 0; index < count; ++index) {
        if (type.Kind == ValueKind::Map) Value({access.KeyAt(container, index), access.Key()});
        Value({access.At(container, index), access.Element()});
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

bool CompactReader::Packed(uint64_t& number) {
    number = 0;
    for (int shift = 0; shift < 64; shift += 7) {
        uint8_t byte = 0;
        if (!Bytes(&byte, 1)) return false;
        if (shift == 63 && byte > 1) break;
        number |= uint64_t(byte & 0x7f) << shift;
        if (byte < 0x80) return true;
    }
    return Fail("a number has more than 64 bits");
}

bool CompactReader::Packed(uint32_t& number) {
    uint64_t wide = 0;
    if (!Packed(wide)) return false;
    number = uint32_t(wide);
    return number == wide || Fail("a number has more than 32 bits");
}

bool CompactReader::Expect(uint32_t expected) {
    uint32_t number = 0;
    return Packed(number) && (number == expected || FailType());
}

bool CompactReader::Text(std::string_view& text) {
    uint32_t length = 0;
    if (!Packed(length)) return false;
    if (length > _rest.size()) return Fail("the bytes end early");
    text = _rest.substr(0, length);
    _rest.remove_prefix(length);
    return true;
}

bool CompactReader::Value(MemberValue value) {
    return IsTyped(value, _types) ? TypedValue(value) : ReadBody(*value.Type, value.Address);
}

bool CompactReader::TypedValue(MemberValue value) {
    uint32_t number = 0;
    if (!Packed(number)) return false;
    const ContainerAccess* access = value.Type->Container;
    if (access) access->Clear(value.Address);
    if (number == WireTypes::NoValue) return MayBeAbsent(*value.Type) || FailType();
    if (value.Type->Kind == ValueKind::Optional) value = {access->Place(value.Address, 0), access->Element()};
    return number == NumberOf(*value.Type, _types) ? ReadBody(*value.Type, value.Address) : FailType();
}

bool CompactReader::BeginParameters(size_t count) {
    return Expect(_types->IdOf(WireType::Parameters().Name)) && Expect(uint32_t(count + 1));
}

bool CompactReader::ReadBody(const ValueType& type, void* value) {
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
        case ValueKind::Record: return ReadRecord({value, type});
        case ValueKind::List:
        case ValueKind::Map: return ReadContainer(type, value);
        default: return Fail("No serializer for " + type.Name());
    }
}

bool CompactReader::ReadRecord(MemberValue record) {
    if (++_depth > MaxCompactDepth) return Fail("values are nested too deeply");
    for (const MemberList::Member& field : FieldsOf(record))
        if (!Value({field.Address, *field.Type})) return false;
    --_depth;
    return true;
}

bool CompactReader::ReadContainer(const ValueType& type, void* container) {
    const ContainerAccess& access = *type.Container;
    uint32_t count = 0;
    if (!Packed(count)) return false;
    if (count > 0) --count;
    if (count > _rest.size()) return Fail("more elements than there is room for");
    access.Clear(container);
    for (size_t index = 0; index < count; ++index) {
        if (type.Kind == ValueKind::Map) {
            if (!ReadEntry(access, container)) return false;
            continue;
        }
        void* place = access.Place(container, index);
        if (!place) return Fail("more elements than there is room for");
        if (!Value({place, access.Element()})) return false;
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
        return self.Reader.Value({key, self.Access.Key()}) &&
               self.Reader.Value({value, self.Access.Element()});
    });
    return isNew ? _error.empty() : Fail("a key stands twice in a map");
}

}  // namespace Veskaran::Common
