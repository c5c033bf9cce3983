#include "common/saving/SavedMath.h"

namespace Veskaran::Common::Detail {

const SavedClass& ForeignRecord<Vantle::Vector2>::StaticSavedClass() {
    static const SavedClass savedClass{"Vector2", [](void* value, MemberList& members) {
                                           auto& [x, y] = *static_cast<Vantle::Vector2*>(value);
                                           static const MemberNames names("x, y");
                                           members.Add(names, {x, y});
                                       }};
    return savedClass;
}

const SavedClass& ForeignRecord<Vantle::Vector3>::StaticSavedClass() {
    static const SavedClass savedClass{"Vector3", [](void* value, MemberList& members) {
                                           auto& [x, y, z] = *static_cast<Vantle::Vector3*>(value);
                                           static const MemberNames names("x, y, z");
                                           members.Add(names, {x, y, z});
                                       }};
    return savedClass;
}

const SavedClass& ForeignRecord<Vantle::Quaternion>::StaticSavedClass() {
    static const SavedClass savedClass{"Quaternion", [](void* value, MemberList& members) {
                                           auto& [x, y, z, w] = *static_cast<Vantle::Quaternion*>(value);
                                           static const MemberNames names("x, y, z, w");
                                           members.Add(names, {x, y, z, w});
                                       }};
    return savedClass;
}

}  // namespace Veskaran::Common::Detail
