#pragma once

#include <string>

#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/board/Pos.h"

namespace Veskaran::QuorvelEngine {

// One card that the King means to play: a card that nobody holds, made for this play alone.
struct KingCardPlayInfo {
    GameDatabaseAssetId TemporaryCardAssetId;  // none: nothing is played
    Pos TargetPos;
    bool AllowPlayOnCreature = false;
    bool RequirePlayOnCreature = false;
    bool RequirePeril = false;  // only while the target tile holds a peril

    std::string ToString() const;

    SAVED_RECORD(KingCardPlayInfo)
};

}  // namespace Veskaran::QuorvelEngine
