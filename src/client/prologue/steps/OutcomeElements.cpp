/*
 * Settles results before the engine reaches them, and gives out cards and quests. The preset steps
 * copy their fields to whoever holds them until they are needed: PresetRolls for dice, the explore
 * manager, the King and his declaration manager. They therefore belong ahead of the event they are
 * meant for. ResolveRiggedDieSequenceElement works the other way round: it needs a roll that is
 * already under way, finds the roller through RollingCreature and settles one of the dice.
 */
#include "client/prologue/steps/OutcomeElements.h"

#include "assets/RuleAssets.h"
#include "client/dice/DiceController.h"
#include "client/match/LocalHero.h"
#include "client/prologue/acts/PresetRolls.h"
#include "data/GameDatabase.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/quests/QuestManager.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

// Every data field of the structs in the header is listed here, so a field added there needs its
// name here as well.
SAVED_MEMBERS_OF(PresetCombatResultSequenceElement, SequenceElement, AttackerPresetSymbols,
                 DefenderPresetSymbols)
SAVED_MEMBERS_OF(PresetPerilResultSequenceElement, SequenceElement, PresetSymbols)
SAVED_MEMBERS_OF(PresetExploreOutcomeSequenceElement, SequenceElement, Outcome)
SAVED_MEMBERS_OF(PresetKingCardPlaySequenceElement, SequenceElement, CardToPlayIds, CardPlayPositions)
SAVED_MEMBERS_OF(PresetKingsDecsSequenceElement, SequenceElement, KingsDecIds)
SAVED_MEMBERS_OF(ResolveRiggedDieSequenceElement, SequenceElement, EncounterType, Combatant, Symbol)
SAVED_MEMBERS_OF(GivePlayerCardsSequenceElement, SequenceElement, CardIds)
SAVED_MEMBERS_OF(SpawnQuestSequenceElement, SequenceElement, HeroAssetId, QuestAsset, WaitForSpawnComplete)

namespace {

// Combat is asked first, and a peril challenge counts only while combat is in neither of the two
// states. For a peril the combatant plays no part, since the one player rolls. Null means that
// nobody is rolling, or that the combatant isn't a Creature and the cast fails.
const Creature* RollingCreature(CombatantType combatant) {
    const BaseGame& game = *BaseGame::Instance();
    const CombatState combat = game.Combat()->CombatState();
    if (combat == CombatState::CardBurning || combat == CombatState::DiceRolling)
        return dynamic_cast<const Creature*>(game.Combat()->GetCombatant(combatant));
    const PerilChallenge* peril = game.ActivePerilChallenge();
    const bool isRolling = peril && (peril->State() == PerilChallengeState::CardBurning ||
                                     peril->State() == PerilChallengeState::DiceRolling);
    return isRolling ? peril->Player()->Creature() : nullptr;
}

}  // namespace

void PresetCombatResultSequenceElement::Run() {
    // Without a PresetRolls in the world the step does nothing.
    if (auto* rolls = Vantle::World::Find<PresetRolls>())
        rolls->SetPresetRollResultSymbols(AttackerPresetSymbols, DefenderPresetSymbols);
}

void PresetPerilResultSequenceElement::Run() {
    if (auto* rolls = Vantle::World::Find<PresetRolls>()) rolls->SetPresetRollResultSymbols(PresetSymbols);
}

void PresetExploreOutcomeSequenceElement::Run() {
    BaseGame::Instance()->ExploreManager()->SetPresetOutcome(Outcome);
}

void PresetKingCardPlaySequenceElement::Run() {
    King::PresetCardPlays plays;
    // Cards and positions are paired by index, and the shorter list sets the count: three cards
    // with two positions make two plays.
    for (size_t i = 0; i < std::min(CardToPlayIds.size(), CardPlayPositions.size()); ++i)
        plays.Add(CardPlayPositions[i], CardToPlayIds[i]);
    BaseGame::Instance()->King()->SetPresetCardPlayDictionary(std::move(plays));
}

void PresetKingsDecsSequenceElement::Run() {
    BaseGame::Instance()->KingsDecManager()->SetPresetKingsDecTier(KingsDecIds);
}

Vantle::Routine ResolveRiggedDieSequenceElement::Process(CustomSequence&) {
    // Looked up once, at the start. If nobody is rolling by then, the step ends at once and
    // doesn't wait for a roll.
    const Creature* creature = RollingCreature(Combatant);
    while (creature && creature->CurrentDiceRollConfig() &&
           creature->CurrentDiceRollConfig()->UnresolvedCount() > 0) {
        // One reserved die is enough to end the step. While none can be reserved it tries again
        // every frame, until the roll is gone or has no unresolved dice left.
        const InstanceId die = DiceController::Instance()->ReserveRandomDieForRigging(creature);
        if (die != InstanceId::Invalid) {
            NetworkGameEvents::ResolveDie::SendPeer(creature->InstanceId(), die, false, Symbol);
            co_return;
        }
        co_await Vantle::NextFrame();
    }
}

void GivePlayerCardsSequenceElement::Run() {
    for (const AssetId id : CardIds)
        if (id != AssetId::Invalid)
            LocalHero::Player().AddTemporaryCardAsAuthority(id, CardSource::Prologue, CardDisplayState::Idle);
}

Vantle::Routine SpawnQuestSequenceElement::Process(CustomSequence&) {
    return Await([this](TransactionPtr presented) {
        const BaseGame& game = *BaseGame::Instance();
        const auto* quest = GameDatabase::Lookup<QuestInfoAsset>(QuestAsset);
        // Without a quest asset, or a tile at its spawn position, nothing is spawned.
        Tile* tile = quest ? game.TileManager()->GetTile(quest->Data.PrologueSpawnPos) : nullptr;
        Player* player = PlayerOfHero(HeroAssetId);
        if (tile)
            game.QuestManager()->SpawnQuest(player ? player : game.LocalPlayer(), QuestAsset, tile,
                                            presented);
    });
}

}  // namespace Veskaran::QuorvelVantle
