#pragma once

#include "common/core/Platform.h"

namespace Veskaran::QuorvelVantle {

class MetaGame;

// Gives the hub its components: first those that differ by edition, then those of all. They are added by the
// names of their classes.
void AddMetaGameServices(MetaGame& hub, Common::PlatformType platform);

}  // namespace Veskaran::QuorvelVantle
