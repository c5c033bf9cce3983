#pragma once

#include "engine/cards/Validator.h"
#include "engine/core/ITurnTaker.h"
#include "engine/creatures/Creature.h"

namespace Veskaran::QuorvelEngine {

// A creature that no player controls. It takes turns as players do, through the same match events. The
// authority leads it through them; what it does, every peer works out.
class NPC : public Creature, public ITurnTaker {
public:
    struct Message {
        struct StartTurn : Common::IMessage<StartTurn, void(NPC* npc, GameFlowTransactionPtr transaction)> {};
        struct PrepareToTakeAction : Common::IMessage<PrepareToTakeAction, void(NPC* npc, int turnActionIndex,
                                                                                TransactionPtr transaction)> {
        };
        struct PrepareToEndTurn
            : Common::IMessage<PrepareToEndTurn, void(NPC* npc, TransactionPtr transaction)> {};
        // Nobody but a subscriber completes the transaction, which ends the spawn.
        struct Spawn
            : Common::IMessage<Spawn, void(NPC* npc, bool spawnUnderCreature, TransactionPtr transaction)> {};
        struct Taunt
            : Common::IMessage<Taunt, void(NPC* npc, Pos tauntTargetPos, TransactionPtr transaction)> {};
    };

    // Whether it leaves the match when it dies.
    virtual bool RemoveOnDeath() const = 0;

    // The creature as a turn taker.

    QuorvelEngine::TurnTakerId Id() const override;
    QuorvelEngine::TurnTakerId TurnTakerId() const override { return Id(); }
    QuorvelEngine::Creature* Creature() const override;
    ITurnTaker* TurnTaker() const override;
    int TurnPriority() const override { return _turnPriority; }
    void SetTurnPriority(int turnPriority) { _turnPriority = turnPriority; }
    const std::vector<PhaseType>& ActivePhases() const override { return _activePhases; }
    void SetActivePhases(std::vector<PhaseType> activePhases) { _activePhases = std::move(activePhases); }
    QuorvelEngine::TurnState TurnState() const override { return _turnState; }
    void SetTurnState(QuorvelEngine::TurnState turnState) override;
    bool IsOnTurn() const override { return ITurnTaker::IsOnTurn(); }
    bool ForcedToEndTurn() const override { return _forcedToEndTurn; }
    void SetForcedToEndTurn(bool forced) override { _forcedToEndTurn = forced; }
    bool IsLocalHosted() const override;
    bool IsLocalNetworkPlayer() const override { return false; }
    bool IsLocalHumanPlayer() const override { return false; }

    void StartTurn(GameFlowTransactionPtr startTurnTransaction) override;
    void ProcessTurnStarted(TileEncounterType encounterType, TileEncounterResult encounterResult) override;
    virtual void ProcessOnTurnSpawnEncounterCompleted(TileEncounterType encounterType,
                                                      TileEncounterResult encounterResult);
    void PrepareToTakeAction(TransactionPtr onCompleteTransaction) override;
    void TakeAction() override;
    // Chooses and begins the creature's next action, alike on every peer.
    virtual void ChooseAction() {}
    void ProcessActionCompleted(TileEncounterType encounterType,
                                TileEncounterResult encounterResult) override;
    // Ends an action that started no encounter. It does nothing but on the authority.
    virtual void PrepareToEndTurn();
    void ProcessTurnEnded(TileEncounterType encounterType, TileEncounterResult encounterResult) override;
    void EndTurn(TransactionPtr completeEndTurnTransaction) override;

    // Coming onto the board.

    bool Spawned() const { return _spawned; }
    void SetSpawned(bool spawned) { _spawned = spawned; }
    const TileEncounterStates::List& SpawnEncounterStates() const { return _spawnEncounterStates; }
    // Without a transaction the spawn has one of its own.
    void BeginSpawn(bool spawnUnderCreature, TransactionPtr spawnCompleteTransaction);
    // Completes the transaction when the spawn is over.
    void SetSpawnCompleteTransaction(TransactionPtr spawnCompleteTransaction);
    void AfterSpawn(std::function<void()> action) override;
    virtual void EndSpawn();

    // The creature's orders.

    // The tile that the creature is sent to. Null when it goes where it likes.
    Tile* FocusTile() const { return _focusTile; }
    void SetFocusTile(Tile* focusTile) { _focusTile = focusTile; }
    // The place of the creature that the next encounter taunts; Pos::InvalidPos for none.
    Pos TauntTarget() const { return _tauntTarget; }
    void SetTauntTarget(Pos tauntTarget) { _tauntTarget = tauntTarget; }
    void Taunt(Pos targetTauntPos, TransactionPtr tauntCompleteTransaction);
    // Scripted steps, one an action. Empty when there are none.
    const std::vector<Pos>& PresetPath() const { return _presetPath; }
    void SetPresetPath(std::vector<Pos> path);
    void ClearPresetPath() { SetPresetPath({}); }
    bool HasPresetPath() const { return size_t(_presetPathPos) < _presetPath.size(); }
    // Uses up the next scripted step; there must be one.
    Pos TakePresetStep();

    // For the validators of its own moves.
    QuorvelEngine::ValidationContext ValidationContext() const;
    const LoadoutItem* DayNightBonus() const { return GetFirstLoadoutItem(LoadoutItemType::DayNightBonus); }
    bool Interactable() const override { return _spawned && QuorvelEngine::Creature::Interactable(); }

    void BeginDeath(bool processEffects, std::function<void()> onComplete,
                    CreatureHealthChangeSource healthChangeSource) override;
    void EndDeath(std::function<void()> onComplete) override;
    void EndTileEncounter() override;
    void OnEndCombat(CombatResult* result) override;
    void AbortCombat() override;
    using QuorvelEngine::Creature::GetRetreatPos;
    Pos GetRetreatPos(Pos preferredPos, Random& random) override;

    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

    std::string ToString() const override { return QuorvelEngine::Creature::ToString(); }

protected:
    NPC() = default;  // for a saved match
    NPC(CreatureType creatureType, const QuorvelEngine::CreatureConfig* creatureConfig,
        QuorvelEngine::InstanceId instanceId, const StatsConfig& statsConfig, Pos startPos, int turnPriority,
        std::vector<PhaseType> activePhases, GameDatabaseAssetId skinAssetId);

    void StepOnto(Tile* tile);

private:
    // Off its turn and out of combat nothing else will remove it.
    bool LeavesAtDeath() const;
    void LeaveOffTurnIfDead();
    void LeaveMatch();
    // Acts again after an encounter that went well; otherwise the turn ends.
    void GoOnAfter(TileEncounterResult encounterResult);

    int _turnPriority = 0;
    std::vector<PhaseType> _activePhases;
    QuorvelEngine::TurnState _turnState = QuorvelEngine::TurnState::OffTurn;
    int _turnActionIndex = 0;
    bool _forcedToEndTurn = false;
    bool _spawned = false;
    TransactionPtr _onSpawnCompleteTransaction;
    TileEncounterStates::List _spawnEncounterStates;
    Pos _serializedFocusTilePos = Pos::InvalidPos;
    Tile* _focusTile = nullptr;
    Pos _tauntTarget = Pos::InvalidPos;
    std::vector<Pos> _presetPath;
    int _presetPathPos = 0;
    GameFlowTransactionPtr _completeStartTurnTransaction;

    SAVED_CLASS(NPC)
};

}  // namespace Veskaran::QuorvelEngine
