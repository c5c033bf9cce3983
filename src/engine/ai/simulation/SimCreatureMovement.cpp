// How a copy changes tile, and what it does to tiles and their owners.

#include "common/logging/Log.h"
#include "engine/ai/simulation/SimCreature.h"
#include "engine/ai/simulation/SimPlayer.h"
#include "engine/board/TileEncounterManager.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/TileStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

// Adjacency is measured from where the copy stands now, so a path has to be checked step by step
// as the copy moves. A tile without an entry cost is open to it, otherwise the copy must be able
// to pay.
bool SimCreature::CheckMoveTo(Tile* tile) const {
    if (!tile->IsAdjacentTo(MapPos())) {
        Log::Error("Creature.CheckMoveTo: Illegal move: MapPos {0} is not adjacent to destination {1}",
                   MapPos(), tile);
        return false;
    }
    const StatusEffectTileEntryCost* entryCost = tile->TileStatusEffectManager()->GetEntryCost(this);
    return !entryCost || entryCost->CanAfford(*this);
}

// There is no animation to wait for, so the move ends within the same call, and EndMove completes
// the transaction. Callers find the move done when this returns.
void SimCreature::BeginMove(Pos newPos, CreatureMoveType moveType, TransactionPtr moveCompleteTransaction) {
    BaseCreature::BeginMove(newPos, moveType, moveCompleteTransaction);
    EndMove(moveCompleteTransaction);
}

void SimCreature::EndMove(TransactionPtr moveCompleteTransaction) {
    BaseCreature::EndMove(moveCompleteTransaction);
    moveCompleteTransaction->AcceptAndComplete();
}

// No tile is swapped for a copy. The transaction is still completed, so that whatever waits for it
// can go on.
void SimCreature::SwapTile(Creature*, QuorvelEngine::InstanceId,
                           TransactionPtr networkEventProcessedTransaction) {
    networkEventProcessedTransaction->AcceptAndComplete();
}

// Being pushed. The copy stays where it is, and each destination counts by its share.

bool SimCreature::PushbackSync(std::vector<Pos> pushbackPositions, Pos preferredPos, CreatureMoveType,
                               TileEncounter* parentTileEncounter, bool) {
    // With no destination left the copy is routed, and false tells the caller that no push took
    // place.
    const std::vector<Pos> destinations = GetBestMatchRetreatPositions(pushbackPositions, preferredPos);
    if (destinations.empty()) {
        Rout(pushbackPositions, parentTileEncounter);
        return false;
    }
    TileEncounterResult result = TileEncounterResult::Failure;
    // Each destination is tried in turn and weighs the same: with four of them, each counts for
    // 0.25. A single one that doesn't fail is enough to make the whole push a success.
    for (const Pos pos : destinations) {
        Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos);
        if (AddForcedMovementScoreForTile(tile, 1 / float(destinations.size())) !=
            TileEncounterResult::Failure)
            result = TileEncounterResult::Success;
    }
    if (parentTileEncounter)
        parentTileEncounter->ProcessChildEncounterCompleted(parentTileEncounter->EncounterType(), result);
    return true;
}

// To a creature that no player controls, one tile is as good as another.
TileEncounterResult SimCreature::AddForcedMovementScoreForTile(Tile* tile, float chance) {
    // Success here also means that no score is estimated for such a creature.
    if (!_simHero) return TileEncounterResult::Success;
    SimPlayer& player = _simHero->SimPlayer();
    // The worth of a tile is the difference in score across its encounter. If the score goes from
    // 10 to 6 at a chance of 0.25, the estimate is -1.
    const float before = GetScore();
    _isEstimatingForcedMovement = true;
    const TileEncounterResult result =
        player.SimulateTileEncounter(tile, TileEncounterType::PassiveMove).TileEncounterResult;
    _isEstimatingForcedMovement = false;
    // Must be read before the revert, which takes the encounter back. The estimate is added after
    // the revert, so that it isn't undone along with it.
    const float after = GetScore();
    player.RevertCurrentSimChange();
    AddEstimatedForcedMovementScore(after - before, chance);
    return result;
}

// Each entry is already weighted by its chance. Those that come to zero are left out, so the list
// may be shorter than the number of destinations.
void SimCreature::AddEstimatedForcedMovementScore(float score, float chance) {
    if (score * chance != 0) _estimatedForcedMovementScorePerTile.push_back(score * chance);
}

// The encounter is simulated on the tile where the copy stands, and the positions play no part. A
// parent encounter, if there is one, is told of a failure.
void SimCreature::Rout(const std::vector<Pos>&, TileEncounter* parentTileEncounter) {
    TileEncounterManager::SimulateTileEncounter(this, GetTile(), TileEncounterType::Routed,
                                                DefaultMoveType());
    if (parentTileEncounter)
        parentTileEncounter->ProcessChildEncounterCompleted(parentTileEncounter->EncounterType(),
                                                            TileEncounterResult::Failure);
}

// Only the network transaction is completed here. The position and the first transaction are
// ignored.
void SimCreature::Routed(Pos, TransactionPtr, TransactionPtr networkTransaction) {
    networkTransaction->AcceptAndComplete();
}

// Tiles and neighbours.

void SimCreature::ApplyTileEnterEffects(Tile* tile, int actionPointsSpent,
                                        TransactionPtr completeTransaction) {
    BaseCreature::ApplyTileEnterEffects(tile, actionPointsSpent, completeTransaction);
    completeTransaction->AcceptAndComplete();
}

// The statuses come from this copy's own effects but land on the neighbour that
// EstimateOpponentChange passes in, not on the creature given as the argument.
void SimCreature::AddSpecialStatusesToAdjacentCreature(Creature* creature) {
    EstimateOpponentChange(creature, [this](SimCreature& neighbour) {
        _statusEffects->AddSpecialStatusesToCreature(&neighbour);
    });
}

// A settlement without an owner costs nobody anything. Otherwise the loss is one settlement, taken
// from the count of the owner's hero as EstimateOpponentChange supplies it.
void SimCreature::TerroriseSettlement(Tile* tile, SettlementOwnerChangeSource, TransactionPtr) {
    if (const Hero* owner = tile->SettlementOwner())
        EstimateOpponentChange(owner->Creature(),
                               [](SimCreature& loser) { loser.BaseHero()->ChangeSettlementCount(-1); });
}

// Fortifications elsewhere don't concern this copy, so only its own tile leads to an update.
void SimCreature::OnFortificationChanged(const Tile* tile) {
    if (tile->MapPos() == MapPos()) _specialStatusManager->SettlementFortifiedChanged();
}

}  // namespace Veskaran::QuorvelEngine
