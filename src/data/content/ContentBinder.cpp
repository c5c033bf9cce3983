#include "data/content/ContentBinder.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <utility>

#include "common/saving/ValueWriter.h"
#include "common/text/TextHash.h"
#include "data/GameDatabaseAssetId.h"
#include "data/content/ShortForms.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::MemberList;
using Common::MemberValue;
using Common::SavedClass;
using Common::ValueKind;
using Common::ValueType;

std::map<const SavedClass*, ContentBinder::Form>& Forms() {
    static std::map<const SavedClass*, ContentBinder::Form> forms{
        {&Common::TypeOf<Vantle::Color>().Class(), &ReadColor},
        {&Common::TypeOf<Vantle::Vector2>().Class(), &ReadVector2},
        {&Common::TypeOf<Vantle::Vector3>().Class(), &ReadVector3},
        {&Common::TypeOf<Vantle::Vector4>().Class(), &ReadFourNumbers},
        {&Common::TypeOf<Vantle::Rect>().Class(), &ReadFourNumbers},
        {&Common::TypeOf<Vantle::Quaternion>().Class(), &ReadRotation}};
    return forms;
}

std::map<std::string, ContentBinder::NumberRange, std::less<>>& Ranges() {
    static std::map<std::string, ContentBinder::NumberRange, std::less<>> ranges;
    return ranges;
}

ContentBinder::NumberRange RangeOf(std::string_view member) {
    const auto range = Ranges().find(member);
    return range == Ranges().end() ? ContentBinder::NumberRange() : range->second;
}

// A private member "_range" is written "Range".
bool IsNameOf(const std::string& member, std::string_view written) {
    if (member[0] != '_') return member == written;
    return !written.empty() && member.size() == written.size() + 1 && std::toupper(member[1]) == written[0] &&
           std::string_view(member).substr(2) == written.substr(1);
}

}  // namespace

void ContentBinder::RegisterForm(const SavedClass& savedClass, Form form) { Forms()[&savedClass] = form; }

void ContentBinder::RegisterRange(std::string_view member, NumberRange range) {
    Ranges()[std::string(member)] = range;
}

void ContentBinder::ReadMembers(const ContentNode& object, const MemberList& members) {
    if (!object.IsObject()) return Report(object, "an object is missing");
    for (size_t index = 0; index < object.Values.size(); ++index)
        ReadMember(object.Names[index], object.Values[index], members);
    CheckBounds(object, members);
}

void ContentBinder::ReadMember(std::string_view name, const ContentNode& node, const MemberList& members) {
    const auto member =
        std::find_if(members.begin(), members.end(),
                     [&](const MemberList::Member& candidate) { return IsNameOf(*candidate.Name, name); });
    if (member == members.end()) return Report(node, "unknown name {0}", name);
    const NumberRange outer = std::exchange(_range, RangeOf(*member->Name));
    Read(node, {member->Address, *member->Type});
    _range = outer;
}

void ContentBinder::CheckBounds(const ContentNode& object, const MemberList& members) {
    for (const MemberList::Member& lower : members) {
        const size_t min = lower.Name->find("Min");
        if (min == std::string::npos || lower.Type->Kind != ValueKind::Integer) continue;
        const MemberList::Member* upper = members.Find(std::string(*lower.Name).replace(min, 3, "Max"));
        if (!upper || upper->Type != lower.Type) continue;
        const int64_t lowest = Common::ReadInteger(*lower.Type, lower.Address);
        const int64_t highest = Common::ReadInteger(*upper->Type, upper->Address);
        if (lowest <= highest) continue;
        Report(object, "{0} is {1}, and {2} only {3}", *lower.Name, lowest, *upper->Name, highest);
        Common::StoreInteger(lowest, *upper->Type, upper->Address);
    }
}

void ContentBinder::Read(const ContentNode& node, MemberValue value) {
    const ValueType& type = *value.Type;
    void* target = value.Address;
    switch (type.Kind) {
        case ValueKind::Boolean:
            if (node.Type != ContentNode::Kind::Boolean) return Report(node, "true or false is missing");
            *static_cast<bool*>(target) = node.Text == "true";
            return;
        case ValueKind::Text:
            if (!node.IsText()) return Report(node, "a text is missing");
            *static_cast<std::string*>(target) = node.Text;
            return;
        case ValueKind::Integer:
        case ValueKind::Real: return ReadNumber(node, type, target);
        case ValueKind::Enumeration: return ReadEnumeration(node, type, target);
        case ValueKind::Record: return ReadRecord(node, type, target);
        case ValueKind::Optional:
            return Read(node, {type.Container->Place(target, 0), type.Container->Element()});
        case ValueKind::List: return ReadList(node, type, target);
        case ValueKind::Map: return ReadMap(node, type, target);
        case ValueKind::Object: return Report(node, "{0} can't be authored", type.Name());
    }
}

void ContentBinder::ReadNumber(const ContentNode& node, const ValueType& type, void* target) {
    if (node.Type != ContentNode::Kind::Number) return Report(node, "a number is missing");
    const char* end = node.Text.data() + node.Text.size();
    double number = 0;
    std::from_chars(node.Text.data(), end, number);
    if (!_allowsAnyNumber && !(number >= _range.Lowest && number <= _range.Highest))
        return Report(node, "{0} isn't between {1} and {2}", node.Text, _range.Lowest, _range.Highest);
    if (type.Kind == ValueKind::Real && type.Size == 4) {
        *static_cast<float*>(target) = float(number);
    } else if (type.Kind == ValueKind::Real) {
        *static_cast<double*>(target) = number;
    } else {
        if (number != std::trunc(number) || !Common::StoreInteger(int64_t(number), type, target))
            return Report(node, "{0} is no {1}", node.Text, type.Name());
    }
}

void ContentBinder::ReadEnumeration(const ContentNode& node, const ValueType& type, void* target) {
    int64_t value = 0;
    if (node.IsText() && type.Enumeration().Members().empty()) {
        Common::StoreInteger(Common::TextHash(node.Text), type, target);
        return;
    }
    const auto add = [&](const ContentNode& name) {
        const Common::EnumInfo::Member* member = name.IsText() ? type.Enumeration().Find(name.Text) : nullptr;
        if (member)
            value |= member->Value;
        else
            Report(name, "{0} has no {1}", type.Name(), name.Text);
    };
    if (node.IsList())
        for (const ContentNode& name : node.Values) add(name);
    else
        add(node);
    Common::StoreInteger(value, type, target);
}

void ContentBinder::ReadRecord(const ContentNode& node, const ValueType& type, void* target) {
    const SavedClass& savedClass = type.Class();
    if (&savedClass == &GameDatabaseAssetId::StaticSavedClass()) {
        if (!node.IsText()) return Report(node, "the id of an asset is missing");
        *static_cast<GameDatabaseAssetId*>(target) = GameDatabaseAssetId(node.Text);
        if (!node.Text.empty()) _references.push_back({node.Text, PlaceOf(node)});
        return;
    }
    _classBeingRead = &savedClass;
    const auto form = Forms().find(&savedClass);
    if (form != Forms().end() && form->second(*this, node, target)) return;
    ReadMembers(node, Common::MembersOf({target, type}));
}

void ContentBinder::ReadList(const ContentNode& node, const ValueType& type, void* target) {
    type.Container->Clear(target);
    if (node.IsObject() && type.Container->Element().Kind == ValueKind::Record)
        return ReadPairs(node, type, target);
    if (!node.IsList()) return Report(node, "a list is missing");
    for (size_t index = 0; index < node.Values.size(); ++index) {
        void* place = type.Container->Place(target, index);
        if (!place) return Report(node, "more than {0} values", index);
        Read(node.Values[index], {place, type.Container->Element()});
    }
}

// Each name fills the first member of an element, each value the second.
void ContentBinder::ReadPairs(const ContentNode& node, const ValueType& type, void* target) {
    for (size_t index = 0; index < node.Values.size(); ++index) {
        const MemberList members =
            Common::MembersOf({type.Container->Place(target, index), type.Container->Element()});
        if (members.Count() != 2) return Report(node, "{0} isn't a pair", type.Container->Element().Name());
        ContentNode name;
        name.Type = ContentNode::Kind::Text;
        name.Line = node.Values[index].Line;
        name.Text = node.Names[index];
        Read(name, {members.begin()->Address, *members.begin()->Type});
        const auto second = std::next(members.begin());
        Read(node.Values[index], {second->Address, *second->Type});
    }
}

void ContentBinder::ReadMap(const ContentNode& node, const ValueType& type, void* target) {
    if (!node.IsObject()) return Report(node, "an object is missing");
    struct Entry {
        ContentBinder& Binder;
        const ValueType& Type;
        ContentNode Key;
        const ContentNode& Value;
    };
    type.Container->Clear(target);
    for (size_t index = 0; index < node.Values.size(); ++index) {
        Entry entry{*this, type, {}, node.Values[index]};
        entry.Key.Type = ContentNode::Kind::Text;
        entry.Key.Line = node.Values[index].Line;
        entry.Key.Text = node.Names[index];
        type.Container->Insert(target, &entry, [](void* context, void* key, void* value) {
            Entry& self = *static_cast<Entry*>(context);
            self.Binder.Read(self.Key, {key, self.Type.Container->Key()});
            self.Binder.Read(self.Value, {value, self.Type.Container->Element()});
            return true;
        });
    }
}

}  // namespace Veskaran::QuorvelEngine
