#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>
#include "common/saving/Saved.h"

namespace Veskaran::Common {

class WireTypes;

// The members of a record in the order in which they travel: by name.
std::vector<MemberList::Member> FieldsOf(MemberValue record);

// Writes the compact form in which values travel: no names, numbers little-endian in their own width, lengths
// seven bits to a byte. With a table of types, whatever may be absent (a text, a list, a map, an optional
// value) follows its type's number. Links to objects don't travel.
class CompactWriter {
public:
    explicit CompactWriter(const WireTypes* types = nullptr) : _types(types) {}

    void Bytes(const void* bytes, size_t count) { _bytes.append(static_cast<const char*>(bytes), count); }
    void Packed(uint64_t number);
    void Text(std::string_view text);
    // Writes a value whose type the reader knows.
    void Value(MemberValue value);
    // Writes a value of any type, after its type's number.
    void TypedValue(MemberValue value);
    // Begins a list of so many typed values. It needs the table of types.
    void BeginParameters(size_t count);

    std::string Take() { return std::move(_bytes); }

private:
    void WriteBody(const ValueType& type, void* value);
    void WriteContainer(const ValueType& type, void* container);

    const WireTypes* _types;
    std::string _bytes;
};

// Reads that form, into new values, from bytes that nobody vouches for. After the first failure every read
// fails.
class CompactReader {
public:
    explicit CompactReader(std::string_view bytes, const WireTypes* types = nullptr)
        : _types(types), _rest(bytes) {}

    bool Bytes(void* bytes, size_t count);
    bool Packed(uint64_t& number);
    bool Packed(uint32_t& number);
    // A packed number that must be this one.
    bool Expect(uint32_t expected);
    bool Text(std::string_view& text);
    bool Value(MemberValue value);
    bool TypedValue(MemberValue value);
    bool BeginParameters(size_t count);
    size_t BytesLeft() const { return _rest.size(); }
    std::string_view TakeRest() { return std::exchange(_rest, {}); }
    // Fails when bytes are left over.
    bool End();

    // Both keep the first reason, and return false.
    bool Fail(std::string reason);
    bool FailType() { return Fail("a part of the wrong type or count"); }
    const std::string& Error() const { return _error; }

private:
    bool ReadBody(const ValueType& type, void* value);
    bool ReadRecord(MemberValue record);
    bool ReadContainer(const ValueType& type, void* container);
    bool ReadEntry(const ContainerAccess& access, void* map);

    const WireTypes* _types;
    std::string_view _rest;
    std::string _error;
    int _depth = 0;
};

}  // namespace Veskaran::Common
