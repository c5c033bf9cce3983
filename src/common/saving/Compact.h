#pragma once

#include <string>
#include <string_view>
#include <vector>
#include "common/saving/Saved.h"

namespace Veskaran::Common {

// Writes the compact form in which values travel: no names, numbers little-endian in their own width, lengths
// seven bits to a byte, members in the order of their list.
class CompactWriter {
public:
    void Bytes(const void* bytes, size_t count) { _bytes.append(static_cast<const char*>(bytes), count); }
    void Packed(uint32_t number);
    void Text(std::string_view text);
    void Value(MemberValue value) { Write(*value.Type, value.Address); }

    std::string Take() { return std::move(_bytes); }

private:
    void Write(const ValueType& type, const void* value);
    void WriteObject(const ValueType& type, SavedObject* object);
    void WriteContainer(const ValueType& type, const void* container);

    std::string _bytes;
    std::vector<const SavedObject*> _beingWritten;
};

// Reads that form from bytes that nobody vouches for. After the first failure every read fails.
class CompactReader {
public:
    // New objects belong to the region; without one, objects are refused.
    explicit CompactReader(std::string_view bytes, ObjectRegion* region = nullptr)
        : _rest(bytes), _region(region) {}

    bool Bytes(void* bytes, size_t count);
    bool Packed(uint32_t& number);
    bool Text(std::string_view& text);
    bool Value(MemberValue value) { return Read(*value.Type, value.Address); }
    // Fails when bytes are left over.
    bool End();

    // Keeps the first reason, and returns false.
    bool Fail(std::string reason);
    const std::string& Error() const { return _error; }

private:
    bool Read(const ValueType& type, void* value);
    bool ReadMembers(const MemberList& members);
    bool ReadObject(const ValueType& type, void* slot);
    bool ReadContainer(const ValueType& type, void* container);
    bool ReadEntry(const ContainerAccess& access, void* map);

    std::string_view _rest;
    ObjectRegion* _region;
    std::string _error;
    int _depth = 0;
};

}  // namespace Veskaran::Common
