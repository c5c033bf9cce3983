/*
 * Turns an authored card into the rules object that the game plays with, and answers questions
 * about its art, rarity and use. After reading, the gaps in the definition are filled with what is
 * usual for the card's type, and only then is the Card built from it. Art is chosen by skin index,
 * where any index without a skin means the card's own art. The count of a card and the preferred
 * skin live in the player's profile under keys made from the card.
 */
#include "assets/CardAssets.h"

#include <algorithm>

#include "assets/PlayerProfile.h"
#include "common/text/Format.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"

namespace Veskaran::QuorvelEngine {

// In the player's profile.
constexpr const char* CardAddCountFormatKey = "ADD_CARD_COUNT_{0}";
// Holds an index into Skins, or -1 for the card's own art.
constexpr const char* CardPreferredSkinIndexFormatKey = "CARD_PREFERRED_SKIN_INDEX_{0}";

SAVED_MEMBERS(CardArt, FlavorText, FlavorTextAuthor, IsAnimated, AnimationConfig, ArtistAssetId,
              ArtistSameAsAnimator, AnimatorAssetId)
SAVED_MEMBERS_OF(CardSkinConfig, CardArt, Availability, InventoryItemAssetId, IsUnlockableWithInventoryItem)
SAVED_MEMBERS_OF(CardAsset, GameDatabaseAsset, _name, Description, TargetText, ToolTipBodyText,
                 _statusFeedPlayedToCreature, _statusFeedPlayedToTile, _statusFeedRecurringEffect,
                 EffectConfig, EnableInCardGallery, _saveGameKey, Skins)
SAVED_MEMBERS_OF(PalacePerilCardAsset, CardAsset, CustomPerilFlag)
SAVED_MEMBERS_OF(CardTypeAsset, GameDatabaseAsset, _name, CardBackSpriteName, ReshuffleGraphicSpriteName,
                 _statusFeedReceivedMessage, TintColor)
SAVED_MEMBERS_OF(ArtistAsset, GameDatabaseAsset, Name, SignatureTextureName)

namespace {

bool IsWorn(const CardDefinition& card) {
    return card.Type == CardType::Follower || Card::IsCardTypeEquippableItem(card.Type);
}

// The follower must be tested first: IsWorn is true for followers too, so they would otherwise get
// Equip. Of the cards that aren't worn, those with peril symbols become perils.
CardAction UsualAction(const CardDefinition& card) {
    if (card.Type == CardType::Follower) return CardAction::Follower;
    if (IsWorn(card)) return CardAction::Equip;
    return card.PerilSymbols.empty() ? CardAction::Instant : CardAction::Peril;
}

// Worn cards are for their hero and work until he takes them off; perils lie anywhere in the open. Other
// cards aim at what they name.
void AddUsualTarget(CardDefinition& card) {
    // Replaces even an authored creature target, unlike the defaults below, which only fill gaps.
    if (IsWorn(card)) card.CreatureTarget = CardCreatureTarget::Self;
    if (card.Action == CardAction::Peril && card.TileTarget == TileTypeFlags(0))
        card.TileTarget = TileTypeFlags::AnyWorldTile;
    // An authored target type stays, but the tiles of a peril are filled in above all the same. A
    // peril that names neither tiles nor creatures ends with AnyWorldTile and EmptyTile.
    if (card.TargetType != CardTargetType::None) return;
    if (card.CreatureTarget != CardCreatureTarget(0))
        card.TargetType = CardTargetType::Creature;
    else
        card.TargetType = card.Action == CardAction::Peril ? CardTargetType::EmptyTile : CardTargetType::Tile;
}

// Authored conditions stay, and effects without a status effect are passed over. The rest end when
// the card is taken off.
void AddUsualExpiry(CardDefinition& card) {
    for (CardEffect& effect : card.Effects)
        if (effect.StatusEffectConfig && effect.StatusEffectConfig->ExpiryConditions.empty())
            effect.StatusEffectConfig->ExpiryConditions = {{StatusEffectExpiryType::Unequip}};
}

}  // namespace

// The parts of a card's authored file.

std::vector<GameDatabaseAsset::ContentPart> CardAsset::ContentParts() {
    // The base class's parts come first; the art and the definition follow, each filled from the
    // authored file into its own member. OnContentRead relies on both.
    std::vector<ContentPart> parts = GameDatabaseAsset::ContentParts();
    parts.push_back({"", Common::MembersOf(_art)});
    parts.push_back({"_CARDDATA", Common::MembersOf(_definition)});
    return parts;
}

// The order matters. AddUsualTarget reads the action, so that is settled before it, and the Card
// is built last so that it sees the completed definition.
void CardAsset::OnContentRead() {
    _definition.AssetIdString = AssetIdString();
    if (_art.AnimationConfig.AtlasName.empty()) _art.AnimationConfig.AtlasName = "cards/" + AssetName();
    _definition.SkinCount = int(Skins.size());
    if (_definition.Action == CardAction::None) _definition.Action = UsualAction(_definition);
    AddUsualTarget(_definition);
    if (IsWorn(_definition)) AddUsualExpiry(_definition);
    _cardData = std::make_unique<Card>(_definition);
}

// Needs the Card that OnContentRead builds, so it must not be called before the content is read.
CardRarity CardAsset::Rarity() const {
    const CardType type = _cardData->Type();
    if (type == CardType::Follower || type == CardType::Treasure || type == CardType::KingTreasure)
        return CardRarity::Unique;
    // The fewer copies in the deck, the rarer: 1 gives 0, Unique; 2 Rare; 3 Uncommon; 4 or more
    // Common. A count of 0 is raised to 1 and is Unique as well. This relies on the order of the
    // values in CardRarity.
    return CardRarity(std::clamp(_cardData->DeckCount(), 1, 4) - 1);
}

// Skins.

const CardSkinConfig* CardAsset::FindSkin(int skinIndex) const {
    // The sign is tested before the cast, since -1 would become a huge unsigned number. The
    // pointer is valid only while Skins is unchanged.
    return skinIndex >= 0 && size_t(skinIndex) < Skins.size() ? &Skins[size_t(skinIndex)] : nullptr;
}

// Returns a reference to the skin's art or the card's, without a copy; it lives no longer than
// this asset.
const CardArt& CardAsset::Art(int skinIndex) const {
    const CardSkinConfig* skin = FindSkin(skinIndex);
    return skin ? *skin : _art;
}

const BuildAvailability& CardAsset::GetSkinBuildAvailability(int skinIndex) const {
    const CardSkinConfig* skin = FindSkin(skinIndex);
    return skin ? skin->Availability : Availability;
}

bool CardAsset::HasAvailableSkinsToLocalPlayer() const {
    return std::ranges::any_of(Skins, &CardSkinConfig::IsAvailableToLocalPlayer);
}

// What the player's profile remembers of a card.

std::string CardAsset::SaveGameKey(std::string_view format) const {
    // An authored key goes before the id, so a card can keep its entries when its id changes. With
    // the key "Wolf" the count lies under "ADD_CARD_COUNT_Wolf".
    return Common::Format(format, _saveGameKey.empty() ? AssetIdString() : _saveGameKey);
}

int CardAsset::GetAddToHandCount() const {
    return EnableInCardGallery ? PlayerProfile::Current().GetInt(SaveGameKey(CardAddCountFormatKey), 0) : 0;
}

// The sign tells whether the card is revealed in the gallery, the size how often it was added. An
// unrevealed card goes 0, -1, -2; once revealed it goes on from 2 to 3. Cards outside the gallery
// are never counted.
void CardAsset::IncrementAddToHandCount() const {
    const int count = GetAddToHandCount();
    if (EnableInCardGallery)
        PlayerProfile::Current().SetInt(SaveGameKey(CardAddCountFormatKey),
                                        count > 0 ? count + 1 : count - 1);
}

// Flips the sign and keeps the count: -3 becomes 3. A count of 0 stays, so revealing a card that
// was never added has no effect, and its next addition gives -1.
void CardAsset::RevealCardInGallery() const {
    if (const int count = GetAddToHandCount(); count < 0)
        PlayerProfile::Current().SetInt(SaveGameKey(CardAddCountFormatKey), -count);
}

// A stored index is checked again here, because the card may have fewer skins than when it was
// saved.
int CardAsset::GetPreferredSkinIndexForLocalPlayer() const {
    const int preferred = PlayerProfile::Current().GetInt(SaveGameKey(CardPreferredSkinIndexFormatKey), -1);
    return FindSkin(preferred) ? preferred : -1;
}

// An index without a skin is stored as -1, which clears the preference.
void CardAsset::SetPreferredSkinIndexForLocalPlayer(int skinIndex) const {
    PlayerProfile::Current().SetInt(SaveGameKey(CardPreferredSkinIndexFormatKey),
                                    FindSkin(skinIndex) ? skinIndex : -1);
}

CardType CardTypeAsset::Type() const { return Parse<CardType>(AssetName()).value_or(CardType::Invalid); }

}  // namespace Veskaran::QuorvelEngine
