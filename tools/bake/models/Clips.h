#pragma once

#include "bake/models/Sculpture.h"
#include "stage/render/models/ModelClip.h"

namespace Bake::Models {

// The clips of the sets that a model's "clips" line names; a later set's take the place of an earlier one's.
// Bones that a key doesn't name keep the model's "stance".
std::vector<Vantle::ModelClip> ReadClips(const Library& library, const Library::Entry& model,
                                         const Sculpture& sculpture);

}  // namespace Bake::Models
