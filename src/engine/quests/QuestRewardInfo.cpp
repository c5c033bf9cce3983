/*
 * Reserves the card that a quest reward will give, returns it to its deck when asked, and equips a
 * reward's loadout item. A reserved card is known by its instance id alone, and
 * InstanceId::Invalid means that there is none. Both ways of reserving work on the local player's
 * cards.
 */
#include "engine/quests/QuestRewardInfo.h"

#include "common/logging/Log.h"
#include "data/EngineDataManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/loadout/LoadoutItem.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Tries three sources in turn: a card still included, which is set aside now; one already set
// aside, which needs no further step; and last a temporary card made under a new id.
InstanceId ExcludeSpecificCard(GameDatabaseAssetId assetId) {
    if (assetId == GameDatabaseAssetId::Invalid) return InstanceId::Invalid;
    BaseGame* game = BaseGame::Instance();
    DeckManager* decks = game->DeckManager();
    const PlayerId playerId = game->LocalPlayerId();
    if (const Card* card = decks->PeekCard(assetId, CardLocation::Included, playerId)) {
        const InstanceId instanceId = card->InstanceId();
        decks->ExcludeCardAsAuthority(instanceId, playerId);
        return instanceId;
    }
    if (const Card* card = decks->PeekCard(assetId, CardLocation::Excluded, playerId))
        return card->InstanceId();
    const InstanceId instanceId = game->GenerateInstanceId();
    // The new id is returned only when the card was really made, so a caller never holds an id
    // without a card.
    if (decks->CreateTemporaryCardAsAuthority(assetId, instanceId, playerId)) return instanceId;
    Log::Warn(LogTag::Quest, "No card found when getting specific card for CardAssetId:{0}", assetId);
    return InstanceId::Invalid;
}

InstanceId ExcludeNextCard(CardType cardType) {
    BaseGame* game = BaseGame::Instance();
    const Card* card = game->DeckManager()->PeekNextCardFromDeck(cardType, game->LocalPlayerId());
    // Happens when the deck has no card of this type to give; the reward then goes without a card.
    if (!card) {
        Log::Warn(LogTag::Quest, "No card peeked when getting random card for deck type {0}", cardType);
        return InstanceId::Invalid;
    }
    const InstanceId instanceId = card->InstanceId();
    // Peeking leaves the card in the deck, so without this the next reward could be given the same
    // one.
    game->DeckManager()->ExcludeCardAsAuthority(instanceId, game->LocalPlayerId());
    return instanceId;
}

}  // namespace

InstanceId QuestRewardInfo::ChooseAndExcludeRewardCard() const {
    switch (Type) {
        case QuestRewardType::SpecificCard: return ExcludeSpecificCard(CardAssetId);
        case QuestRewardType::RandomCard: return ExcludeNextCard(CardType);
        default: return InstanceId::Invalid;
    }
}

void QuestRewardInfo::IncludeReservedCard(InstanceId cardInstanceId, PlayerId playerId) {
    // Lets callers pass on the result of ChooseAndExcludeRewardCard even for rewards that give no
    // card.
    if (cardInstanceId != InstanceId::Invalid)
        BaseGame::Instance()->DeckManager()->IncludeCardAsAuthority(cardInstanceId, playerId);
}

void QuestRewardInfo::ApplyLoadoutItemToCreature(Creature* creature) const {
    const auto* loadoutItem = EngineDataManager::Instance()->GetAsset<LoadoutItem>(LoadoutItemAssetId);
    if (!loadoutItem) return;
    creature->EquipLoadoutItem(loadoutItem);
    // Sent after equipping, so listeners find the item already on the creature. A reward without a
    // loadout item sends nothing.
    Message::ApplyLoadoutItem::Send(this, creature);
}

SAVED_MEMBERS(QuestRewardInfo, Type, CardType, StatType, StatValue, CardAssetId, LoadoutItemAssetId,
              RewardEffectConfig)

}  // namespace Veskaran::QuorvelEngine
