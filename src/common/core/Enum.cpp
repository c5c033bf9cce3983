#include "common/core/Enum.h"

#include <algorithm>
#include <cctype>

#include "common/text/LetterCase.h"

namespace Veskaran::Common {
namespace {

// Reads the values of a declaration such as "None = -1, Night, All = Night | 1 << 3".
class EnumDeclarationReader {
public:
    EnumDeclarationReader(std::string_view text, std::vector<EnumInfo::Member>& members)
        : _text(text), _members(members) {}

    void Read() {
        int64_t next = 0;
        while (SkipBlanks(), _at < _text.size()) {
            std::string name = ReadName();
            if (TakeIf('=')) next = ReadUnion();
            _members.push_back({std::move(name), next++});
            TakeIf(',');
        }
    }

private:
    int64_t ReadUnion() {
        int64_t value = ReadShift();
        while (TakeIf('|')) value |= ReadShift();
        return value;
    }

    int64_t ReadShift() {
        int64_t value = ReadTerm();
        while (TakeIf('<')) {
            TakeIf('<');
            value <<= ReadTerm();
        }
        return value;
    }

    int64_t ReadTerm() {
        if (TakeIf('(')) {
            int64_t value = ReadUnion();
            TakeIf(')');
            return value;
        }
        if (TakeIf('-')) return -ReadTerm();
        if (std::isdigit(Peek())) {
            size_t length = 0;
            const uint64_t value = std::stoull(std::string(_text.substr(_at)), &length, 0);
            _at += length;
            while (std::isalpha(Peek())) ++_at;  // the suffix, as in 1u
            return int64_t(value);
        }
        const std::string name = ReadName();
        for (const EnumInfo::Member& member : _members)
            if (member.Name == name) return member.Value;
        return 0;
    }

    std::string ReadName() {
        SkipBlanks();
        const size_t start = _at;
        while (_at < _text.size() && (std::isalnum(Peek()) || Peek() == '_')) ++_at;
        if (_at == start) ++_at;
        return std::string(_text.substr(start, _at - start));
    }

    bool TakeIf(char wanted) {
        SkipBlanks();
        if (_at >= _text.size() || _text[_at] != wanted) return false;
        ++_at;
        SkipBlanks();
        return true;
    }

    unsigned char Peek() const { return _at < _text.size() ? _text[_at] : 0; }
    void SkipBlanks() {
        while (std::isspace(Peek())) ++_at;
    }

    std::string_view _text;
    std::vector<EnumInfo::Member>& _members;
    size_t _at = 0;
};

}  // namespace

EnumInfo::EnumInfo(std::string_view typeName, std::string_view declaration) : _typeName(typeName) {
    EnumDeclarationReader(declaration, _members).Read();
}

const EnumInfo::Member* EnumInfo::Find(int64_t value) const {
    for (const Member& member : _members)
        if (member.Value == value) return &member;
    return nullptr;
}

const EnumInfo::Member* EnumInfo::Find(std::string_view name) const {
    for (const Member& member : _members)
        if (member.Name == name) return &member;
    return nullptr;
}

const EnumInfo::Member* EnumInfo::FindIgnoringCase(std::string_view name) const {
    for (const Member& member : _members)
        if (EqualsIgnoreCase(member.Name, name)) return &member;
    return nullptr;
}

std::vector<EnumInfo::Member> EnumInfo::MembersInValueOrder() const {
    std::vector<Member> members = _members;
    std::stable_sort(members.begin(), members.end(),
                     [](const Member& a, const Member& b) { return uint64_t(a.Value) < uint64_t(b.Value); });
    return members;
}

std::string EnumInfo::NameOf(int64_t value) const {
    const Member* member = Find(value);
    return member ? member->Name : std::to_string(value);
}

}  // namespace Veskaran::Common
