#pragma once

#include "common/core/Platform.h"
#include "vantle/scene/SceneObject.h"

namespace Veskaran::QuorvelVantle {

// Gives the hub's object its components: first those that differ by edition, then those of all. They are
// added by the names of their classes.
void AddMetaGameServices(Vantle::SceneObject& hub, Common::PlatformType platform);

}  // namespace Veskaran::QuorvelVantle
