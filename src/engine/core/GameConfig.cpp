#include "engine/core/GameConfig.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(RandomMapConfig, Map, Probability)

}  // namespace Veskaran::QuorvelEngine
