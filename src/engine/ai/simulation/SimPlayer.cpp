/*
 * Runs a player's side of a simulation: the hand, the worth of its cards, the answers to questions
 * of the rules, and moves onto tiles. Scores of cards are learned over time and feed both the
 * order of burning and the score of a plan. A move is tried on a level of the change stack, and
 * for plain tiles its result is kept and applied again to others of the same kind. The state
 * functions at the end let the stack undo a level or repeat its change elsewhere.
 */
#include "engine/ai/simulation/SimPlayer.h"

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/EngineDataLookups.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/TileStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(CardValues, BestCardPlayScore, CardStaleness)

namespace {

constexpr float StalenessPerTurn = 0.5f;

}  // namespace

SimPlayer::SimPlayer(NewAIPlayer& aiPlayerOwner, const Player& player, QuorvelEngine::TurnState turnState)
    : SimChangeStack(GetNewAIConfig(player.Creature()->AssetId())),
      _aiPlayerOwner(aiPlayerOwner),
      _simHero(aiPlayerOwner, *this, *player.Hero(), turnState, AIConfig()) {
    AddChild(SimCreature());
    UpdateSimState();
}

Player& SimPlayer::RealPlayer() const { return *_simHero.RealHero().Player(); }

const PlayerInfo& SimPlayer::Info() const { return RealPlayer().Info(); }

// The worth of the player's cards.

float SimPlayer::GetScoreForCard(const Card* card) const {
    // A card whose best score is 4 is worth 2.5 after three turns in the hand, at 0.5 per turn.
    return _cardValues.BestCardPlayScore.Get(card->InstanceId()) -
           _cardValues.CardStaleness.Get(card->InstanceId());
}

void SimPlayer::SetBestCardPlayScore(const Card* card, float score) {
    float& best = _cardValues.BestCardPlayScore[card->InstanceId()];
    // A new best raises the worth but leaves the staleness as it is.
    best = std::max(best, score);
}

void SimPlayer::IncreaseCardStaleness() {
    // Only cards in the hand age; one that has left it keeps the staleness it had.
    for (const Card* card : _cards) _cardValues.CardStaleness[card->InstanceId()] += StalenessPerTurn;
}

std::vector<Card*> SimPlayer::CardsByScore() const {
    std::vector<Card*> cards = _cards;
    Common::SortBy(cards, [this](const Card* card) { return GetScoreForCard(card); });
    return cards;
}

// Cards that come.

void SimPlayer::AddTemporaryCardAsAuthority(GameDatabaseAssetId cardAssetId, CardSource cardSource,
                                            CardDisplayState displayState) {
    // An id without a card asset adds nothing.
    if (const auto* card = EngineDataManager::Instance()->GetAsset<Card>(cardAssetId))
        AddCard(SimCreature().Objects().New<Card>(*card, true), cardSource, displayState);
}

void SimPlayer::BrewCard(const std::vector<const Card*>& brewableCards,
                         const std::vector<DiceSymbol>& brewedSymbols, TransactionPtr) {
    for (const Card* card : brewableCards)
        if (const auto matches = std::ranges::count(brewedSymbols, card->Symbol()))
            AddEstimatedCardScoreForCard(card, float(matches) / float(brewedSymbols.size()));
}

void SimPlayer::ForceEquipCardSync(Card* card, int forceEquipSlotIndex, bool, ForceEquipCardSource source) {
    EquipForcedCard(card, SimCreature().PrecalculateCardEffects(card, BaseGame::Instance()->GameplayRandom()),
                    forceEquipSlotIndex, source);
}

// Moving.

void SimPlayer::ConfirmMovementOntoPalace(Tile*, ConfirmationAction processConfirmationAction) {
    processConfirmationAction(true);
}

void SimPlayer::ConfirmMovementOntoTileWithEntryCost(Tile*, const StatusEffectTileEntryCost* entryCost,
                                                     ConfirmationAction processConfirmationAction) {
    // Agrees just when the copy can pay, so a plan doesn't enter a tile that is beyond its means.
    processConfirmationAction(entryCost->CanAfford(SimCreature()));
}

// The first empty tile of a type stands for all others.
SimChangeResult SimPlayer::SimulateTileEncounter(Tile* tile, TileEncounterType encounterType) {
    QuorvelEngine::SimCreature& creature = SimCreature();
    // An occupant, a peril or an entry cost belongs to this one tile and not to its type, so the
    // encounter is run in full and its result isn't kept.
    if (tile->IsOccupied() || tile->HasPeril() || tile->TileStatusEffectManager()->GetEntryCost(&creature)) {
        StartSimChange(SimChangeSourceType::TileEncounter);
        return RunTileEncounter(tile, encounterType);
    }
    const KindOfMove kind(tile->Type(), encounterType == TileEncounterType::PassiveMove);
    if (!_tileCachedSimResults.Contains(kind)) {
        // The kept result is used again when the stats may differ, so it shouldn't be cut to the
        // room they have now. Declared before the level, this object outlives it, and the level
        // ends while it is still in force.
        const SimCreatureStats::Unclamped unclamped(creature.SimCreatureStats());
        const SimLevel level(*this, SimChangeSourceType::CacheTileEncounter);
        // The result is taken by value before the level ends, so it survives the return to the
        // earlier state.
        _tileCachedSimResults.Add(kind, RunTileEncounter(tile, encounterType));
    }
    const SimChangeResult& kept = *_tileCachedSimResults.Find(kind);
    // The copy moves first, so that its stats are added up where the effects of the new tile count.
    StartSimChange(SimChangeSourceType::TileEncounter);
    creature.BeginMove(tile->MapPos(), CreatureMoveType::Move, SimpleTransaction::Create());
    // The tile entered now is passed on, since the kept result may come from another tile of its
    // kind.
    ApplySimChangeToCurrentChange(kept, tile);
    return kept;
}

SimChangeResult SimPlayer::RunTileEncounter(Tile* tile, TileEncounterType encounterType) {
    const TileEncounterResult outcome = TileEncounterManager::SimulateTileEncounter(
        &SimCreature(), tile, encounterType, CreatureMoveType::Move);
    // Read after the encounter has run, so that it holds what the encounter changed; the outcome
    // is then added to it.
    SimChangeResult result = GetSimChange();
    result.TileEncounterResult = outcome;
    return result;
}

// Levels of the simulation.

void SimPlayer::CopyLiveState() { _cards = RealPlayer().Cards(); }

void SimPlayer::SaveState(SimPlayerState& state) const {
    // The card values and the kept tile results aren't part of the state, so what was learned on a
    // level stays when the level is undone.
    state.Cards = _cards;
    state.EstimatedCardScore = _estimatedCardScore;
    state.ForcedToEndTurn = _forcedToEndTurn;
}

void SimPlayer::RestoreState(const SimPlayerState& state) {
    _cards = state.Cards;
    _estimatedCardScore = state.EstimatedCardScore;
    _forcedToEndTurn = state.ForcedToEndTurn;
}

SimPlayerChange SimPlayer::ChangeSince(const SimPlayerState& state) const {
    // A hand of A and B that becomes B and C gives C as added and A as removed.
    return {Without(_cards, state.Cards), Without(state.Cards, _cards),
            _estimatedCardScore - state.EstimatedCardScore};
}

void SimPlayer::Redo(const SimPlayerChange& change, Tile*) {
    // These cards go straight into the hand, without passing through AddCard.
    _cards.insert(_cards.end(), change.CardsAdded.begin(), change.CardsAdded.end());
    for (Card* card : change.CardsRemoved) RemoveCard(card);
    _estimatedCardScore += change.EstimatedCardScoreChange;
}

void SimPlayer::FillOwnScore(SimScore& score) const {
    score.StartCategory(SimScoreCategory::Cards);
    // Each card held counts with its worth, so a plan that spends one has to gain more than that
    // elsewhere.
    for (const Card* card : _cards) score.AddScore(GetScoreForCard(card), "{0}", card);
    score.AddScore(_estimatedCardScore, "Estimated Cards");
    score.EndCategory(SimScoreCategory::Cards);
}

}  // namespace Veskaran::QuorvelEngine
