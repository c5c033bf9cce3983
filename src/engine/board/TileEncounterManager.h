#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/Forward.h"
#include "engine/board/TileEncounter.h"

namespace Veskaran::QuorvelEngine {

class IGameFlowTransaction;

// Starts, continues and ends the tile encounters of the match as their events are processed. Several may be
// active at once: one that pushes another creature waits until that creature's own encounter is over.
class TileEncounterManager {
public:
    void Init();

    void StartTileEncounter(InstanceId instanceId, Creature* creature, Tile* tile,
                            TileEncounterType encounterType, CreatureMoveType moveType, bool turnInterrupted,
                            TileEncounter::CompleteAction onComplete);

    // For a copy: the encounter is over when this returns, and nobody hears of it.
    static TileEncounterResult SimulateTileEncounter(BaseCreature* creature, Tile* tile,
                                                     TileEncounterType encounterType,
                                                     CreatureMoveType moveType);

    const std::vector<TileEncounter*>& ActiveTileEncounterList() const { return _activeTileEncounterList; }
    // Kept so that late events about them are recognised.
    const std::vector<TileEncounter*>& AbortedTileEncounterList() const { return _abortedTileEncounterList; }
    TileEncounter* GetActiveTileEncounter(InstanceId tileEncounterInstanceId) const;
    TileEncounter* GetAbortedTileEncounter(InstanceId tileEncounterInstanceId) const;

    // Begins the first encounter of the current turn, unless it has begun under a former authority.
    void BeginTurnAsAuthority() const;

    // A fight, a peril, a quest or an exploration goes on when another flow has taken its place as the
    // match's active one, or cleared that place. So each is kept here, to be found when all have to end.
    void KeepFlow(const std::shared_ptr<IGameFlowTransaction>& flow);
    void AbortKeptFlows(const TransactionPtr& abortCompleteTransaction);

private:
    struct PendingTurnEncounter {
        QuorvelEngine::InstanceId InstanceId;
        TileEncounterType Type;  // StartTurn or EndTurn
        bool TurnInterrupted;
    };

    void BeginTurnEncounterWhenReady();
    void StartMove(InstanceId instanceId, Creature* creature, Pos pos, TileEncounterType encounterType,
                   CreatureMoveType moveType, TileEncounter::CompleteAction onComplete);
    // Without a place to flee to, the creature is routed.
    void StartFlight(InstanceId instanceId, Creature* creature, Pos fleeingFrom, Pos fleeingTo,
                     TileEncounterType moveEncounterType, TileEncounter::CompleteAction onComplete);
    // Null, with the event complete, for an encounter that is over.
    TileEncounter* GetActiveOrComplete(InstanceId tileEncounterInstanceId,
                                       const TransactionPtr& transaction) const;

    void OnStartTileEncounterStartTurn(InstanceId tileEncounterInstanceId);
    void OnStartTileEncounterEndTurn(InstanceId tileEncounterInstanceId, bool turnInterrupted);
    void OnStartTileEncounterAction(InstanceId tileEncounterInstanceId, Pos moveToPos,
                                    InstanceId creatureInstanceId);
    void OnStartTileEncounterAttackDuringSpawn(InstanceId tileEncounterInstanceId,
                                               InstanceId creatureInstanceId, Pos moveToPos,
                                               InstanceId controllingTileEncounterInstanceId);
    void OnStartTileEncounterPushback(InstanceId tileEncounterInstanceId, InstanceId creatureInstanceId,
                                      Pos moveToPos, CreatureMoveType moveType,
                                      InstanceId controllingTileEncounterInstanceId);
    void OnStartTileEncounterRouted(InstanceId tileEncounterInstanceId, InstanceId creatureInstanceId,
                                    Pos moveTowardPos, InstanceId controllingTileEncounterInstanceId);
    void OnStartTileEncounterFlee(InstanceId tileEncounterInstanceId, InstanceId creatureInstanceId,
                                  Pos positionFleeingFrom, Pos positionFleeingTo, bool wasRouted,
                                  InstanceId controllingTileEncounterInstanceId);
    void OnStartTileEncounterFleeAction(InstanceId tileEncounterInstanceId, InstanceId creatureInstanceId,
                                        Pos positionFleeingFrom, Pos positionFleeingTo);
    void OnStartTileEncounterTeleport(InstanceId tileEncounterInstanceId, InstanceId creatureInstanceId,
                                      Pos moveToPos);
    void OnStartTileEncounterSpawn(InstanceId tileEncounterInstanceId, InstanceId creatureInstanceId);
    void OnStartTileEncounterSpawnOffTurn(InstanceId tileEncounterInstanceId, InstanceId creatureInstanceId,
                                          InstanceId controllingTileEncounterInstanceId);
    void OnContinueTileEncounter(InstanceId tileEncounterInstanceId, TileEncounterState encounterState,
                                 Pos encounterPos, CreatureMoveType moveType,
                                 TransactionPtr networkEventProcessedTransaction);
    void OnAbortTileEncounter(InstanceId tileEncounterInstanceId,
                              TransactionPtr networkEventProcessedTransaction);
    void OnEndTileEncounter(InstanceId tileEncounterInstanceId, TileEncounterResult result,
                            TransactionPtr networkEventProcessedTransaction);

    std::vector<TileEncounter*> _activeTileEncounterList;
    std::vector<TileEncounter*> _abortedTileEncounterList;
    std::vector<std::weak_ptr<IGameFlowTransaction>> _keptFlows;
    std::optional<PendingTurnEncounter> _pendingTurnEncounter;
};

}  // namespace Veskaran::QuorvelEngine
