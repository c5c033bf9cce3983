/*
 * Flattens typed members into the list of simple values that an event sends. Set looks at the kind
 * of a value: simple kinds are stored under the given name, while optionals, records and maps lead
 * back into Set for what they contain. Include gives members their outgoing names on the way.
 * Members turns the list back into a record, from which both storing and ToJson work.
 */
#include "services/analytics/Parameters.h"

#include "common/saving/JsonText.h"
#include "common/saving/ValueWriter.h"
#include "common/text/Text.h"
#include "services/playfab/UtcTime.h"

namespace Veskaran::Analytics {

using Common::ValueKind;

namespace {

// The members whose parameters are called otherwise. One without a name is only stored.
const Common::OrderedMap<std::string, std::string> ParameterNames{{"Duration", "$duration"},
                                                                  {"mixpanel_app_version", "$app_version"},
                                                                  {"mixpanel_app_release", "$app_release"},
                                                                  {"SessionTurn", ""}};

}  // namespace

QUORVEL_SAVED_CLASS(Parameters)
void Parameters::ListSavedMembers(Common::MemberList& members) { members.Add(Members()); }

void Parameters::Set(const std::string& name, Common::MemberValue value) {
    const Common::ValueType& type = *value.Type;
    const void* address = value.Address;
    // Describes one contained value by its address and element type, so that Set can treat it like
    // a value of its own.
    const auto element = [&](size_t index) {
        return Common::MemberValue(type.Container->At(address, index), type.Container->Element());
    };
    switch (type.Kind) {
        case ValueKind::Boolean: _values[name] = *static_cast<const bool*>(address); return;
        case ValueKind::Integer: {
            const int64_t number = Common::ReadInteger(type, address);
            // Only eight-byte integers stay int64_t. The difference matters later, because
            // AnalyticsProviderMixpanelOfficial converts just that type.
            _values[name] = type.Size == 8 ? Value(number) : Value(int32_t(number));
            return;
        }
        case ValueKind::Real:
            _values[name] = type.Size == 8 ? Value(*static_cast<const double*>(address))
                                           : Value(*static_cast<const float*>(address));
            return;
        case ValueKind::Text:
            // A UtcTime is of the text kind too. Only its type description tells it from plain
            // text, whose capital T must be kept.
            if (&type != &Common::TypeOf<VantleCommon::UtcTime>())
                return SetText(name, type.Text->Get(address));
            // "2031-01-01T12:00:00Z" becomes "2031-01-01 12:00:00Z".
            return SetText(name, Common::Replace(type.Text->Get(address), "T", " "));
        case ValueKind::Enumeration:
            return SetText(name, type.Enumeration().NameOf(Common::ReadInteger(type, address)));
        case ValueKind::Optional:
            // An optional int that holds 5 comes back into Set under the same name and is stored
            // as a plain 5.
            if (type.Container->Count(address) > 0) Set(name, element(0));
            return;
        // The record's own name is dropped here, so members of two records that share a name
        // overwrite each other.
        case ValueKind::Record: return Include(Common::MembersOf(value));
        case ValueKind::Map:
            // Each key becomes a parameter name as it stands, without passing through
            // ParameterNames.
            for (size_t index = 0; index < type.Container->Count(address); ++index)
                Set(type.Container->Key().Text->Get(type.Container->KeyAt(address, index)), element(index));
            return;
        case ValueKind::Object:
        case ValueKind::List: throw std::invalid_argument("The parameter " + name + " isn't flat");
    }
}

void Parameters::SetText(const std::string& name, std::string text) {
    // An empty text doesn't clear an earlier value of that name; the earlier one stays.
    if (!text.empty()) _values[name] = std::move(text);
}

void Parameters::Include(const Common::MemberList& members) {
    for (const Common::MemberList::Member& member : members) {
        // "Duration" goes out as "$duration", while a name that isn't in the table, such as
        // "GameId", is kept.
        const std::string name = ParameterNames.Get(*member.Name, *member.Name);
        if (!name.empty()) Set(name, {member.Address, *member.Type});
    }
}

void Parameters::Include(const Parameters& others) {
    // These names were settled when the other list was filled, so they aren't translated again.
    for (const auto& [name, value] : others) _values[name] = value;
}

std::string Parameters::Text(const std::string& name) const {
    const Value* value = Find(name);
    return value ? std::visit([](const auto& typed) { return Common::Format("{0}", typed); }, *value) : "";
}

Common::MemberList Parameters::Members() const {
    Common::MemberList members;
    for (const auto& [name, value] : _values)
        members.Add(name, std::visit([](const auto& typed) { return Common::MemberValue(typed); }, value));
    return members;
}

std::string Parameters::ToJson() const { return Common::ToJson(Members()); }

}  // namespace Veskaran::Analytics
