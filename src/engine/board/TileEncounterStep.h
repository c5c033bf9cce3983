#pragma once

#include <functional>
#include <vector>

#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

// One step of a tile encounter, while its event is processed. Each step goes on with the encounter at once,
// as part of the event's completion, or when whoever it has asked is done.
class TileEncounterStep {
public:
    TileEncounterStep(TileEncounter* encounter, Pos tilePos, CreatureMoveType moveType, TransactionPtr event);

    // A state that is no step does nothing; the event is completed all the same.
    void Run(TileEncounterState state);

private:
    using StepFunction = void (TileEncounterStep::*)();
    static StepFunction FunctionOf(TileEncounterState state);

    void Start();
    void PushbackCreatureOnSpawnTile();
    void Spawn();
    void ContinueWhenReady();
    void Misled();
    void DrawCards();
    void ChooseRumour();
    void ConfirmMovement();
    void DeductActionPoints();
    void Banish();
    void PreCombat();
    void SwapTiles();
    void Combat();
    void Routed();
    void MoveOntoTile();
    void AdjacentCreatureMoveReaction();
    void UpdateStatusEffects();
    void Peril();
    void HandleTileEffects();
    void PostSpawnAction();
    void CollectSpiritStone();
    void EncounterSettlement();
    void Explore();
    void ExploreBaneSpawn();
    void Quest();
    void SecretEncounter();
    void UnequipCards();
    void ApplyEndTurnEffects();
    void FickleCardsSwap();
    void Taunt();
    void Complete();

    // The encounter goes on when the step's event is complete.
    void Continue();
    void ContinueUnlessDead();
    // For whoever completes the step in place of the event.
    std::function<void()> Continuation() const;
    // Replaces the steps that are left by these.
    void FinishWith(const std::vector<TileEncounterState>& lastSteps);

    Creature* CreatureOnTile() const;
    // The spirit walker from whom a bane that has pushed a hero off its tile must flee, or null.
    Hero* FindSpiritWalkerToFlee(const Creature* displaced) const;
    void FleeFrom(const Hero* spiritWalker);
    void EncounterQuest(QuorvelEngine::Quest* quest);

    TileEncounter* _encounter;
    Pos _tilePos;
    Tile* _tile;  // null off the board
    CreatureMoveType _moveType;
    TransactionPtr _event;
    // The creature that the step acts on, with its hero and its player. They may be copies.
    BaseCreature* _creature;
    BaseHero* _hero;      // null for creatures that no player controls
    BasePlayer* _player;  // likewise
    // The same three in play. A step of a copy only asks them things and changes nothing of theirs.
    Creature* _realCreature;
    Hero* _realHero;
    Player* _realPlayer;
    NPC* _npc;  // null for heroes and copies
};

}  // namespace Veskaran::QuorvelEngine
