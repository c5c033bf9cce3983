#include "assets/CardAssets.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(CardAsset, GameDatabaseAsset, _name, Description, TargetText, _flavorText, _flavorTextAuthor,
                 ToolTipBodyText, _statusFeedPlayedToCreature, _statusFeedPlayedToTile,
                 _statusFeedRecurringEffect)
SAVED_MEMBERS_OF(PalacePerilCardAsset, CardAsset)

namespace {

bool IsWorn(const CardDefinition& card) {
    return card.Type == CardType::Follower || Card::IsCardTypeEquippableItem(card.Type);
}

CardAction UsualAction(const CardDefinition& card) {
    if (card.Type == CardType::Follower) return CardAction::Follower;
    if (IsWorn(card)) return CardAction::Equip;
    return card.PerilSymbols.empty() ? CardAction::Instant : CardAction::Peril;
}

// Worn cards are for their hero and work until he takes them off; perils lie anywhere in the open. Other
// cards aim at what they name.
void AddUsualTarget(CardDefinition& card) {
    if (IsWorn(card)) card.CreatureTarget = CardCreatureTarget::Self;
    if (card.Action == CardAction::Peril && card.TileTarget == TileTypeFlags(0))
        card.TileTarget = TileTypeFlags::AnyWorldTile;
    if (card.TargetType != CardTargetType::None) return;
    if (card.CreatureTarget != CardCreatureTarget(0))
        card.TargetType = CardTargetType::Creature;
    else
        card.TargetType = card.Action == CardAction::Peril ? CardTargetType::EmptyTile : CardTargetType::Tile;
}

void AddUsualExpiry(CardDefinition& card) {
    for (CardEffect& effect : card.Effects)
        if (effect.StatusEffectConfig && effect.StatusEffectConfig->ExpiryConditions.empty())
            effect.StatusEffectConfig->ExpiryConditions = {{StatusEffectExpiryType::Unequip}};
}

}  // namespace

std::vector<GameDatabaseAsset::ContentPart> CardAsset::ContentParts() {
    std::vector<ContentPart> parts = GameDatabaseAsset::ContentParts();
    parts.push_back({"_CARDDATA", Common::MembersOf(_definition)});
    return parts;
}

void CardAsset::OnContentRead() {
    _definition.AssetIdString = AssetIdString();
    if (_definition.Action == CardAction::None) _definition.Action = UsualAction(_definition);
    AddUsualTarget(_definition);
    if (IsWorn(_definition)) AddUsualExpiry(_definition);
    _cardData = std::make_unique<Card>(_definition);
}

}  // namespace Veskaran::QuorvelEngine
