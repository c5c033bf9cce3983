/*
 * Lists the fields of TileInfo that are saved, which are all six.
 */
#include "engine/board/TileInfo.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(TileInfo, InstanceId, TileType, Pos, PrologueBlocked, PrologueAIBlocked,
              PresetNameStringTableKey)

}  // namespace Veskaran::QuorvelEngine
