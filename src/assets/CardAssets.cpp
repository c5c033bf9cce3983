#include "assets/CardAssets.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(CardAsset, GameDatabaseAsset, _name, Description, TargetText, _flavorText, _flavorTextAuthor,
                 ToolTipBodyText, _statusFeedPlayedToCreature, _statusFeedPlayedToTile,
                 _statusFeedRecurringEffect)
SAVED_MEMBERS_OF(PalacePerilCardAsset, CardAsset)

std::vector<GameDatabaseAsset::ContentPart> CardAsset::ContentParts() {
    std::vector<ContentPart> parts = GameDatabaseAsset::ContentParts();
    parts.push_back({"_CARDDATA", Common::MembersOf(_definition)});
    return parts;
}

void CardAsset::OnContentRead() {
    _definition.AssetIdString = AssetIdString();
    _cardData = std::make_unique<Card>(std::move(_definition));
}

}  // namespace Veskaran::QuorvelEngine
