#pragma once

#include "common/saving/Saved.h"
#include "vantle/math/Quaternion.h"
#include "vantle/math/Rect.h"
#include "vantle/math/Vector4.h"

// Lets vectors and rotations be members of saved records.
namespace Veskaran::Common::Detail {

template <>
struct ForeignRecord<Vantle::Vector2> {
    static const SavedClass& StaticSavedClass();
};
template <>
struct ForeignRecord<Vantle::Vector3> {
    static const SavedClass& StaticSavedClass();
};
template <>
struct ForeignRecord<Vantle::Vector4> {
    static const SavedClass& StaticSavedClass();
};
template <>
struct ForeignRecord<Vantle::Rect> {
    static const SavedClass& StaticSavedClass();
};
template <>
struct ForeignRecord<Vantle::Quaternion> {
    static const SavedClass& StaticSavedClass();
};

}  // namespace Veskaran::Common::Detail
