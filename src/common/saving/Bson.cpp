/*
 * Builds a BSON document in one growing string. A length comes first but is known last, so
 * BeginLength writes a zero and pushes its position on _open, and EndLength pops the position and
 * fills the length in. The constructor and Take do this for the outermost document, so each begin
 * in between needs its end.
 */
#include "common/saving/Bson.h"

#include <cstring>

#include "common/saving/BsonTypes.h"

namespace Veskaran::Common {

// Bytes go out in the machine's order, while BSON numbers are little-endian, so this relies on a
// little-endian machine.
template <class T>
void BsonSink::Append(T value) {
    char bytes[sizeof value];
    std::memcpy(bytes, &value, sizeof value);
    _bytes.append(bytes, sizeof value);
}

void BsonSink::Begin(char type, std::string_view name) {
    _bytes += type;
    _bytes += name;
    _bytes += '\0';
}

void BsonSink::BeginLength() {
    _open.push_back(_bytes.size());
    Append(int32_t(0));
}

void BsonSink::EndLength() {
    _bytes += '\0';
    // The length counts its own four bytes and the closing zero: an empty document has 5.
    const int32_t length = int32_t(_bytes.size() - _open.back());
    std::memcpy(_bytes.data() + _open.back(), &length, sizeof length);
    _open.pop_back();
}

std::string BsonSink::Take() {
    EndLength();
    return std::move(_bytes);
}

void BsonSink::BeginDocument(std::string_view name) {
    Begin(BsonType::Document, name);
    BeginLength();
}

void BsonSink::BeginList(std::string_view name) {
    Begin(BsonType::List, name);
    BeginLength();
}

void BsonSink::Null(std::string_view name) { Begin(BsonType::Null, name); }

void BsonSink::Boolean(std::string_view name, bool value) {
    Begin(BsonType::Boolean, name);
    _bytes += char(value);
}

// Without isWide the value is cut to 32 bits, so the caller must know that it fits.
void BsonSink::Integer(std::string_view name, int64_t value, bool isWide) {
    Begin(isWide ? BsonType::Integer64 : BsonType::Integer32, name);
    if (isWide)
        Append(value);
    else
        Append(int32_t(value));
}

void BsonSink::Real(std::string_view name, double value) {
    Begin(BsonType::Real, name);
    Append(value);
}

void BsonSink::Text(std::string_view name, std::string_view value) {
    Begin(BsonType::Text, name);
    // This length counts the closing zero but not itself: "abc" is written with 4.
    Append(int32_t(value.size() + 1));
    _bytes += value;
    _bytes += '\0';
}

std::string ToBson(const MemberList& members) {
    BsonSink sink;
    ValueWriter(sink).WriteMembers(members);
    return sink.Take();
}

std::string ToBson(MemberValue value) { return ToBson(MembersOf(value)); }

bool FromBson(std::string_view bytes, MemberValue value, ObjectRegion& region, std::string& error,
              MissingMember missing) {
    return FromBson(bytes, MembersOf(value), region, error, missing);
}

}  // namespace Veskaran::Common
