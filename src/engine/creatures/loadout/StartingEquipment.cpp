/*
 * Works out what a creature starts with, from the player's choices, the creature's and the game's
 * configs, the active gameplay modifiers and the prologue setup. The two getters only collect
 * items and card ids and change nothing. The third function acts on the match: the authority picks
 * cards from the player's deck, excludes them and sends them with their calculated effects to the
 * peers.
 */
#include "data/EngineDataManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/events/NetworkGameEvents.h"

// What creatures carry when they enter the match.
namespace Veskaran::QuorvelEngine {

using CreatureModifier = GameplayModifierCreatureConfigEngineData;
using AssetIds = std::vector<GameDatabaseAssetId>;

namespace {

void Append(AssetIds& ids, const AssetIds& more) { ids.insert(ids.end(), more.begin(), more.end()); }

// Null outside the prologue; the callers then add nothing.
const PrologueCreatureSetup* PrologueSetupOf(const Creature* creature) {
    const BaseGame* game = BaseGame::Instance();
    return game->IsPrologue() ? game->PrologueConfig()->GetCreatureSetup(creature->AssetId()) : nullptr;
}

GameDatabaseAssetId ClanBonusItemOf(const Hero* hero) {
    const EngineDataManager* data = EngineDataManager::Instance();
    const GameDatabaseAssetId ownBonus = hero->HeroConfig()->OverrideClanBonusLoadoutItemAssetId;
    // The hero's own bonus wins only if its id leads to a real loadout item. Otherwise the clan's
    // bonus is used, and Invalid stands for a clan that can't be found.
    if (data->GetAsset<LoadoutItem>(ownBonus)) return ownBonus;
    const auto* clan = data->GetAsset<ClanConfig>(hero->ClanAssetId());
    return clan ? clan->BonusLoadoutItemAssetId : GameDatabaseAssetId::Invalid;
}

}  // namespace

std::vector<const LoadoutItem*> CreatureManager::GetInitialLoadoutItemsForCreature(
    const Creature* creature) const {
    const BaseGame* game = BaseGame::Instance();
    AssetIds ids;
    if (const Hero* hero = creature->Hero()) {
        const PreGameConfig& chosen = hero->Player()->PreGameConfig();
        const GameDatabaseAssetId power = chosen.ChosenHeroPowerAssetId();
        const bool hasChosenPower = power != GameDatabaseAssetId::Invalid;
        // A chosen power replaces the one from the hero's config, so a hero never gets both from
        // this list. Slots without a choice may hold Invalid here.
        ids = {chosen.ChosenSignetId(), chosen.ChosenAmuletId(), ClanBonusItemOf(hero),
               hasChosenPower ? power : hero->HeroConfig()->HeroPowerLoadoutItem};
        Append(ids, game->Config()->AllHeroLoadoutItems);
    }
    if (creature->IsKing() && !game->IsPrologue()) ids.push_back(game->Config()->KingHeroPowerAssetId);
    Append(ids, creature->CreatureConfig()->StartingLoadoutItems);
    if (const PrologueCreatureSetup* setup = PrologueSetupOf(creature)) Append(ids, setup->LoadoutItems);

    std::vector<const LoadoutItem*> items;
    // Ids that lead to no loadout item drop out here, which is why the steps above add them
    // unchecked. The order is kept, and an id that was added twice gives its item twice.
    for (GameDatabaseAssetId id : ids)
        if (const auto* item = EngineDataManager::Instance()->GetAsset<LoadoutItem>(id))
            items.push_back(item);
    return items;
}

std::vector<GameDatabaseAssetId> CreatureManager::GetInitialEquippedTemporaryCardsForCreature(
    const Creature* creature) const {
    // This is a copy, so appending to it leaves the creature's config as it was.
    AssetIds ids = creature->CreatureConfig()->StartEquippedCards;
    for (const auto* modifier : BaseGame::Instance()->GetAllActiveGameplayModifiersOfType<CreatureModifier>())
        if (modifier->CreatureType == creature->Type()) Append(ids, modifier->StartEquippedCards);
    if (const PrologueCreatureSetup* setup = PrologueSetupOf(creature)) Append(ids, setup->EquippedCards);
    return ids;
}

void CreatureManager::ChooseAndExcludeRandomInitialEquippedDeckCardsForHero(Hero* hero) {
    BaseGame* game = BaseGame::Instance();
    const PlayerId playerId = hero->Player()->Info().Id;
    for (const auto* modifier : game->GetAllActiveGameplayModifiersOfType<CreatureModifier>())
        for (CardType cardType : modifier->RandomStartEquippedCards) {
            // This comes before the authority check, so that peers which don't pick a card expect
            // the message as well.
            NetworkGameEvents::CreatureEquipExcludedCard::Expect(hero->Creature()->InstanceId());
            if (!game->IsAuthority()) continue;
            const Card* card = game->DeckManager()->PeekNextCardFromDeck(cardType, playerId);
            if (!card) continue;
            // Only the authority gets this far. It calculates the effects once, with the gameplay
            // random source, and sends the results along with the card's id.
            game->DeckManager()->ExcludeCardAsAuthority(card->InstanceId(), playerId);
            const auto effects = hero->Creature()->PrecalculateCardEffects(card, game->GameplayRandom());
            NetworkGameEvents::CreatureEquipExcludedCard::SendPeer(hero->Creature()->InstanceId(),
                                                                   card->InstanceId(), effects);
        }
}

}  // namespace Veskaran::QuorvelEngine
