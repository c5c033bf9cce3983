#pragma once

#include "common/saving/Saved.h"
#include "vantle/math/Color.h"

// Lets colours be members of authored records, where they are written "#RRGGBB" or "#RRGGBBAA".
template <>
struct Veskaran::Common::Detail::ForeignRecord<Vantle::Color> {
    static const SavedClass& StaticSavedClass();
};
