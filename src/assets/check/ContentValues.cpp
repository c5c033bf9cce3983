#include "assets/check/ContentValues.h"

#include <cstring>

#include "data/GameDatabaseAsset.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Common::MemberList;
using Common::ValueKind;
using Common::ValueType;

void VisitValue(const std::string& member, const ValueType& type, const void* value,
                const ContentVisitor& visit) {
    visit(member, type, value);
    if (type.Kind == ValueKind::Record) {
        for (const MemberList::Member& inner : Common::MembersOf({value, type}))
            VisitValue(*inner.Name, *inner.Type, inner.Address, visit);
    } else if (type.Container) {
        for (size_t index = 0; index < type.Container->Count(value); ++index) {
            if (type.Container->KeyAt)
                VisitValue(member, type.Container->Key(), type.Container->KeyAt(value, index), visit);
            VisitValue(member, type.Container->Element(), type.Container->At(value, index), visit);
        }
    }
}

bool AreMembersUnset(const MemberList& members, const MemberList& unset) {
    auto unsetMember = unset.begin();
    for (const MemberList::Member& member : members)
        if (!IsUnset(*member.Type, member.Address, (unsetMember++)->Address)) return false;
    return true;
}

}  // namespace

void VisitContent(GameDatabaseAsset& asset, const ContentVisitor& visit) {
    for (const GameDatabaseAsset::ContentPart& part : asset.ContentParts())
        for (const MemberList::Member& member : part.Members)
            VisitValue(*member.Name, *member.Type, member.Address, visit);
}

bool IsUnset(const ValueType& type, const void* value, const void* unset) {
    if (type.Container) return type.Container->Count(value) == type.Container->Count(unset);
    if (type.Kind == ValueKind::Text) return type.Text->Get(value).empty();
    if (type.Kind == ValueKind::Record)
        return AreMembersUnset(Common::MembersOf({value, type}), Common::MembersOf({unset, type}));
    return std::memcmp(value, unset, type.Size) == 0;
}

}  // namespace Veskaran::QuorvelEngine
