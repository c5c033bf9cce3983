#include "net/rooms/NetworkSerializerTextJson.h"

#include "common/saving/JsonText.h"
#include "common/saving/ValueWriter.h"
#include "common/text/ParseNumber.h"

namespace Veskaran::VantleCommon {

using Common::ValueKind;

std::string NetworkSerializerTextJson::Serialize(Common::MemberValue value) {
    const Common::ValueType& type = *value.Type;
    switch (type.Kind) {
        case ValueKind::Text: return type.Text->Get(value.Address);
        case ValueKind::Boolean: return *static_cast<const bool*>(value.Address) ? "1" : "0";
        case ValueKind::Integer:
        case ValueKind::Enumeration: return std::to_string(Common::ReadInteger(type, value.Address));
        case ValueKind::Optional:
            if (type.Container->Count(value.Address) == 0) return {};
            return Serialize({type.Container->At(value.Address, 0), type.Container->Element()});
        default: return Common::ToJson(value);
    }
}

bool NetworkSerializerTextJson::Deserialize(std::string_view text, Common::MemberValue value,
                                            std::string& error) {
    if (value.Type->Kind == ValueKind::Text) return value.Type->Text->Set(value.Address, text);
    if (text.empty()) return false;
    if (value.Type->Kind != ValueKind::Boolean) {
        Common::ObjectRegion region;  // stays empty: properties hold no objects
        return Common::FromJson(text, value, region, error);
    }
    const std::optional<int> number = Common::ParseNumber<int>(text);
    if (!number) error = "not a number";
    *static_cast<bool*>(value.Address) = number.value_or(0) != 0;
    return number.has_value();
}

}  // namespace Veskaran::VantleCommon
