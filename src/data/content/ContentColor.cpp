/*
 * Lists a colour's four channels as members named r, g, b and a, each tied to the channel inside
 * the value given, so that writing to a member changes that colour.
 */
#include "data/content/ContentColor.h"

namespace Veskaran::Common::Detail {

const SavedClass& ForeignRecord<Vantle::Color>::StaticSavedClass() {
    static const SavedClass savedClass{"Color", [](void* value, MemberList& members) {
                                           auto& [r, g, b, a] = *static_cast<Vantle::Color*>(value);
                                           static const MemberNames names("r, g, b, a");
                                           members.Add(names, {r, g, b, a});
                                       }};
    return savedClass;
}

}  // namespace Veskaran::Common::Detail
