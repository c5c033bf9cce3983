/*
 * Derives both text keys of a guide page from its prefix once the content is read.
 */
#include "assets/GameGuidePageAsset.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(GameGuidePageAsset, GameDatabaseAsset, AppendBuffAssets)

void GameGuidePageAsset::OnContentRead() {
    TitleText = StringTablePrefix() + "_TITLETEXT";
    BodyText = StringTablePrefix() + "_BODYTEXT";
}

}  // namespace Veskaran::QuorvelEngine
