#pragma once

#include <vector>

#include "assets/Forward.h"
#include "stage/Forward.h"

namespace Vantle {
class SceneObject;
}
namespace Veskaran::QuorvelVantle {

// Applies what a skin changes of a figure besides its coat: materials, things that are fixed to it, and
// weapons. Returns the objects that were added, which are the caller's to destroy when the skin changes.
std::vector<Vantle::SceneObject*> ApplyToModel(const QuorvelEngine::CreatureSkinAsset& skin,
                                               Vantle::SceneObject& figure);

// The animators of the added things, without the figure's own.
std::vector<Vantle::Animator*> BoltOnAnimators(const Vantle::SceneObject& figure);

}  // namespace Veskaran::QuorvelVantle
