#pragma once

#include <string>

#include "common/saving/Saved.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

// From one of these for each place of the board, every peer builds the same tiles.
struct TileInfo {
    QuorvelEngine::InstanceId InstanceId;
    QuorvelEngine::TileType TileType = QuorvelEngine::TileType::None;
    QuorvelEngine::Pos Pos;
    // The scripted prologue keeps creatures, or only computer players, off the tile.
    bool PrologueBlocked = false;
    bool PrologueAIBlocked = false;
    std::string PresetNameStringTableKey{};

    SAVED_RECORD(TileInfo)
};

}  // namespace Veskaran::QuorvelEngine
