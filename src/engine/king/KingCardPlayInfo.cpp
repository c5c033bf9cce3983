/*
 * Writes a planned card play as text, as in the King's warning about a play that he can no longer
 * execute, and names all its fields for saving.
 */
#include "engine/king/KingCardPlayInfo.h"

#include "common/text/Format.h"

namespace Veskaran::QuorvelEngine {

std::string KingCardPlayInfo::ToString() const {
    return Common::Format(
        "[KingCardPlayInfo: TemporaryCardAssetId:{0}, TargetPos:{1}, AllowPlayOnCreature:{2}, "
        "RequirePlayOnCreature:{3}, RequirePeril:{4}]",
        TemporaryCardAssetId, TargetPos, AllowPlayOnCreature, RequirePlayOnCreature, RequirePeril);
}

SAVED_MEMBERS(KingCardPlayInfo, TemporaryCardAssetId, TargetPos, AllowPlayOnCreature, RequirePlayOnCreature,
              RequirePeril)

}  // namespace Veskaran::QuorvelEngine
