#include "common/saving/WireTypes.h"

#include <algorithm>
#include <stdexcept>
#include "common/saving/Compact.h"
#include "common/text/TextHash.h"

namespace Veskaran::Common {

WireType WireType::Of(const ValueType& type) {
    if (type.Kind == ValueKind::Object) throw std::logic_error("No serializer for " + type.Name());
    if (type.Kind == ValueKind::Optional) return Of(type.Container->Element());
    WireType described{type.Name()};
    if (type.Kind == ValueKind::Map) described.Needs.push_back(Of(type.Container->Key()));
    if (type.Container) described.Needs.push_back(Of(type.Container->Element()));
    if (type.Kind != ValueKind::Record) return described;
    const std::shared_ptr<void> sample = type.Create();
    for (const MemberList::Member& field : FieldsOf({sample.get(), type}))
        described.Needs.push_back(Of(*field.Type));
    return described;
}

// The last of the sorted list is numbered first, and what a type needs comes before the rest of the list.
WireTypes::WireTypes(std::vector<WireType> list) {
    std::ranges::stable_sort(list, {}, &WireType::Name);
    list.erase(std::ranges::unique(list, {}, &WireType::Name).begin(), list.end());
    std::vector<std::string> shortNames;
    std::vector<const WireType*> stack;
    for (const WireType& type : list) {
        shortNames.push_back(type.Name.substr(type.Name.rfind(':') + 1));
        stack.push_back(&type);
    }
    _hashCode = GetTypeListHashCode(shortNames);
    while (!stack.empty()) {
        const WireType& type = *stack.back();
        stack.pop_back();
        if (type.IsAbstract || !_ids.emplace(type.Name, FirstId + _names.size()).second) continue;
        _names.push_back(type.Name);
        for (const WireType& needed : type.Needs) stack.push_back(&needed);
    }
}

int32_t WireTypes::GetTypeListHashCode(std::span<const std::string> shortNames) {
    uint32_t hash = 19;
    for (const std::string& name : shortNames) hash = hash * 31 + uint32_t(TextHash(name));
    return int32_t(hash);
}

uint32_t WireTypes::IdOf(std::string_view name) const {
    const auto found = _ids.find(name);
    if (found == _ids.end()) throw std::logic_error("Missing type id for type: " + std::string(name));
    return found->second;
}

std::string_view WireTypes::NameOf(uint32_t id) const {
    return id - FirstId < _names.size() ? _names[id - FirstId] : std::string_view();
}

}  // namespace Veskaran::Common
