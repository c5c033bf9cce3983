#include "common/saving/Digest.h"

#include <cstring>

#include "common/saving/ValueWriter.h"

namespace Veskaran::Common {
namespace {

class DigestSink : public ValueSink {
public:
    uint64_t Value() const { return _hash; }

    void BeginDocument(std::string_view) override { Add('{'); }
    void EndDocument() override { Add('}'); }
    void BeginList(std::string_view) override { Add('['); }
    void EndList() override { Add(']'); }
    void Null(std::string_view) override { Add('0'); }
    void Boolean(std::string_view, bool value) override { Add(value); }
    void Integer(std::string_view, int64_t value, bool) override { Add(uint64_t(value)); }
    void Real(std::string_view, double value) override {
        uint64_t bits;
        std::memcpy(&bits, &value, sizeof bits);
        Add(bits);
    }
    void Text(std::string_view, std::string_view value) override {
        Add(value.size());
        for (const char letter : value) Add(uint8_t(letter));
    }

private:
    void Add(uint64_t value) {
        _hash = (_hash ^ value) * 0x9E3779B97F4A7C15u;
        _hash ^= _hash >> 32;
    }

    uint64_t _hash = 0x243F6A8885A308D3u;
};

}  // namespace

uint64_t DigestOf(const MemberList& members, std::span<const std::string_view> leftOut) {
    DigestSink sink;
    ValueWriter writer(sink);
    writer.LeaveOut(leftOut);
    writer.WriteMembers(members);
    return sink.Value();
}

uint64_t DigestOf(MemberValue value) { return DigestOf(MembersOf(value)); }

}  // namespace Veskaran::Common
