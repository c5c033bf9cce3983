/*
 * Works out which picture and tooltip stand for a buff. A buff links by id to a special status or
 * a loadout item, and its type decides which link is followed. The look of that thing is fetched
 * anew at each call, and the buff's own sprites go before it. Statuses fill in their missing
 * tooltip and sprite from their name when they are read.
 */
#include "assets/BuffAssets.h"

#include "assets/LoadoutItemAsset.h"
#include "common/text/LetterCase.h"
#include "data/GameDatabase.h"
#include "engine/cards/CardType.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(ToolTipAsset, GameDatabaseAsset, Prefab, HeadingText, BodyText)
SAVED_MEMBERS_OF(SpecialStatusAsset, GameDatabaseAsset, _name, ToolTip, Sprite, SpriteAtlas)
SAVED_MEMBERS_OF(BuffAsset, GameDatabaseAsset, BuffType, SpecialStatus, LoadoutItem, CardType, BountyLevel,
                 ToolTipTextDelegate, ToolTip, BuffBarOverrideSprite, BuffBarOverrideSpriteAtlas,
                 PortraitSprite, PortraitSpriteAtlas)

std::string ToolTipAsset::AssetIdString() const { return Common::ToLower(AssetName()); }

// The name is lowered for the tooltip because ToolTipAsset makes its ids lower case. The sprite's
// path keeps the case: "Stealth" gives "bufficonstealth" but "statuses/Stealth".
void SpecialStatusAsset::OnContentRead() {
    if (ToolTip == GameDatabaseAssetId::Invalid)
        ToolTip = GameDatabaseAssetId("bufficon" + Common::ToLower(AssetName()));
    if (Sprite.empty()) Sprite = "statuses/" + AssetName();
    Data.Type = Parse<SpecialStatusType>(AssetName()).value_or(SpecialStatusType::None);
}

const SpecialStatusAsset* BuffAsset::GetSpecialStatusAsset() const {
    return GameDatabase::Lookup<SpecialStatusAsset>(SpecialStatus);
}

// A link that leads nowhere gives an empty look instead of a failure. For the two linked types the
// buff's own ToolTip isn't consulted; for all others it is the only part that is filled.
BuffAsset::Look BuffAsset::LinkedLook() const {
    const auto lookOf = [](const auto* asset) {
        return asset ? Look{asset->ToolTip, asset->Sprite, asset->SpriteAtlas} : Look();
    };
    switch (BuffType) {
        case QuorvelEngine::BuffType::LoadoutItem:
            return lookOf(GameDatabase::Lookup<LoadoutItemAsset>(LoadoutItem));
        case QuorvelEngine::BuffType::SpecialStatus: return lookOf(GetSpecialStatusAsset());
        default: return {ToolTip, "", ""};
    }
}

const ToolTipAsset* BuffAsset::ToolTipAsset() const {
    return GameDatabase::Lookup<QuorvelEngine::ToolTipAsset>(LinkedLook().ToolTip);
}

std::string BuffAsset::BuffSprite() const {
    return BuffBarOverrideSprite.empty() ? LinkedLook().Sprite : BuffBarOverrideSprite;
}

// Decided apart from the sprite: a buff that overrides only its sprite still gets the atlas of the
// linked thing.
std::string BuffAsset::BuffSpriteAtlas() const {
    return BuffBarOverrideSpriteAtlas.empty() ? LinkedLook().SpriteAtlas : BuffBarOverrideSpriteAtlas;
}

}  // namespace Veskaran::QuorvelEngine
