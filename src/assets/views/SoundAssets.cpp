/*
 * Lists the saved members of spoken lines and videos, and builds the key for the subtitle of one
 * take.
 */
#include "assets/views/SoundAssets.h"

#include "common/text/Format.h"
#include "common/text/LetterCase.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(VOAsset, GameDatabaseAsset, AudioEvent, VariantCount, UsePrologueAdvisor, SubtitleSprite,
                 SubtitleSpriteAtlas)
SAVED_MEMBERS_OF(VideoAsset, GameDatabaseAsset, _name, _description, VideoFilePath, VideoURL, AudioEvent,
                 SubtitleDelay, SubtitleDuration, _subtitle)

std::string VOAsset::SubtitleKey(int take) const {
    // Take 2 of the id intro_a gives SUBTITLE_VO_INTRO_A_2; take isn't compared with VariantCount.
    return Common::Format("SUBTITLE_VO_{0}_{1}", Common::ToUpper(AssetIdString()), take);
}

}  // namespace Veskaran::QuorvelEngine
