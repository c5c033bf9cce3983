#include "common/saving/ValueText.h"

#include "common/saving/ValueWriter.h"
#include "common/text/Format.h"

namespace Veskaran::Common {

std::string ValueText(const ValueType& type, const void* value) {
    switch (type.Kind) {
        case ValueKind::Boolean: return Format("{0}", *static_cast<const bool*>(value));
        case ValueKind::Integer: return std::to_string(ReadInteger(type, value));
        case ValueKind::Enumeration: return type.Enumeration().NameOf(ReadInteger(type, value));
        case ValueKind::Text: return type.Text->Get(value);
        case ValueKind::Real:
            return type.Size == 4 ? Format("{0}", *static_cast<const float*>(value))
                                  : Format("{0}", *static_cast<const double*>(value));
        case ValueKind::Record: {
            const MemberList members = MembersOf({value, type});
            return members.Count() == 1 ? ValueText(*members.begin()->Type, members.begin()->Address)
                                        : type.Name();
        }
        default: return type.Name();
    }
}

}  // namespace Veskaran::Common
