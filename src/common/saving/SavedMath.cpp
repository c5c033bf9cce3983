#include "common/saving/SavedMath.h"

namespace Veskaran::Common::Detail {

#define FOREIGN_MEMBERS(Type, ...)                                                                       \
    const SavedClass& ForeignRecord<Vantle::Type>::StaticSavedClass() {                                  \
        static const SavedClass savedClass{#Type, [](void* value, MemberList& members) {                 \
                                               auto& [__VA_ARGS__] = *static_cast<Vantle::Type*>(value); \
                                               static const MemberNames names(#__VA_ARGS__);             \
                                               members.Add(names, {__VA_ARGS__});                        \
                                           }};                                                           \
        return savedClass;                                                                               \
    }

FOREIGN_MEMBERS(Vector2, x, y)
FOREIGN_MEMBERS(Vector3, x, y, z)
FOREIGN_MEMBERS(Vector4, x, y, z, w)
FOREIGN_MEMBERS(Rect, x, y, width, height)
FOREIGN_MEMBERS(Quaternion, x, y, z, w)

#undef FOREIGN_MEMBERS

}  // namespace Veskaran::Common::Detail
