#pragma once

#include "common/saving/Saved.h"
#include "stage/render/models/ModelClip.h"

namespace Vantle {

// A vector over time that a file may hold, written like an AnimationCurve: [[0, 0, 0], [0, 5, 0]] or
// {"0": 1, "0.3": 1.4, "1": 1}.
struct VectorCurve : ModelCurve {
    static const Veskaran::Common::SavedClass& StaticSavedClass() {
        static const Veskaran::Common::SavedClass savedClass{"VectorCurve",
                                                             [](void*, Veskaran::Common::MemberList&) {}};
        return savedClass;
    }
};

}  // namespace Vantle
