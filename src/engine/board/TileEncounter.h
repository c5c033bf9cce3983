#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/creatures/TileEncounterStates.h"

namespace Veskaran::QuorvelEngine {

// The steps that a creature goes through on a tile: when it moves, is pushed, spawns, or starts or ends its
// turn. Every peer runs the same step from the same event; a step goes on with one of the three
// continuations, at once or when a player, a view or another encounter is done.
class TileEncounter {
public:
    using CompleteAction = std::function<void(TileEncounterType type, TileEncounterResult result)>;

    struct Message {
        struct Start
            : Common::IMessage<Start, void(TileEncounter* tileEncounter, TransactionPtr transaction)> {};
        struct ContinueWhenReady : Common::IMessage<ContinueWhenReady, void(TileEncounter* tileEncounter,
                                                                            TransactionPtr transaction)> {};
        struct End : Common::IMessage<End, void(TileEncounter* tileEncounter, TransactionPtr transaction)> {};
    };

    // The creature takes part from now on. The tile may be null.
    TileEncounter(QuorvelEngine::InstanceId instanceId, QuorvelEngine::BaseCreature* creature, Tile* tile,
                  TileEncounterType encounterType, CreatureMoveType creatureMoveType, bool turnInterrupted);

    QuorvelEngine::InstanceId InstanceId() const { return _instanceId; }
    QuorvelEngine::BaseCreature* BaseCreature() const { return _baseCreature; }
    // Null for a copy that a computer player plans with.
    QuorvelEngine::Creature* Creature() const;
    TileEncounterType EncounterType() const { return _encounterType; }
    TileEncounterResult Result() const { return _result; }
    Pos StartPos() const { return _startPos; }
    Pos EndPos() const { return _endPos; }
    // A won combat is about to push the defender away.
    bool PreparingToMove() const { return _preparingToMove; }

    void StartEncounter(CompleteAction onComplete);
    // For a copy: all steps at once, without events, messages or marks. None when a step never went on.
    TileEncounterResult SimStartEncounter();

    // The three continuations. Every peer calls them; the authority's events decide.
    void ContinueEncounterIfAuthority();
    void SucceedEncounterIfAuthority();
    void FailEncounterIfAuthority();
    void ContinueUnlessDead();

    // The encounter's events, as they are processed.
    void OnContinueTileEncounter(TileEncounterState encounterState, Pos tilePos, CreatureMoveType moveType,
                                 TransactionPtr networkEventProcessedTransaction);
    void EndTileEncounter(TileEncounterResult result, TransactionPtr onCompleteTransaction);
    void AbortEncounter();
    void OnAbortEncounter(TransactionPtr onCompleteTransaction);

    // The ends of steps that take time. The encounter goes on from here.
    void ProcessCombatCompleted(CombatResult* combatResult);
    void ProcessChildEncounterCompleted(TileEncounterType encounterType, TileEncounterResult encounterResult);
    void OnPlayerTakePerilEffectOffTurnComplete(CardEffectResult result);

    // The steps still to run, the next one first.
    const TileEncounterStates::List& RemainingEncounterStates() const { return _encounterStateList; }
    void InsertEncounterState(TileEncounterState state) { InsertEncounterStates({state}); }
    // In front, in their order.
    void InsertEncounterStates(const std::vector<TileEncounterState>& states);
    void RemoveEncounterState(TileEncounterState state);
    void ClearRemainingEncounterStates() { _encounterStateList.clear(); }

    // The tile's mark of a running encounter moves along.
    void ChangeTargetTile(const Tile* tile);
    void ChangeCreatureMoveType(CreatureMoveType moveType) { _creatureMoveType = moveType; }
    void SetTileActiveTileEncounter(bool active);

    // None for a teleport.
    int ActionPointsSpent() const;

    std::string ToString() const;

private:
    friend class TileEncounterStep;

    TileEncounterStates::List InitialEncounterStates() const;
    void ResumeTurnTimer() const;
    void AnnounceEnd(const TransactionPtr& onCompleteTransaction);
    void SimContinueEncounter();
    void OnEndTileEncounter(TileEncounterResult result);

    QuorvelEngine::InstanceId _instanceId;
    QuorvelEngine::BaseCreature* _baseCreature;
    TileEncounterType _encounterType;
    bool _isTileMarked = false;  // the tile knows of the encounter
    CreatureMoveType _creatureMoveType;
    bool _turnInterrupted;
    TileEncounterResult _result = TileEncounterResult::None;
    TileEncounterStates::List _encounterStateList;
    Pos _startPos;
    Pos _endPos = Pos::InvalidPos;
    int _actionPointCost = 0;
    // The creature that a spawning one has pushed off its tile.
    QuorvelEngine::InstanceId _postSpawnActionTargetCreatureInstanceId;
    bool _preparingToMove = false;
    bool _pausedTurnTimer = false;
    bool _hadCombatOrPeril = false;
    bool _isSimStepDue = false;
    CompleteAction _onComplete;
};

}  // namespace Veskaran::QuorvelEngine
