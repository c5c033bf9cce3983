/*
 * Hands the event classes of the match to EventClass::Register, one call for each type in a list
 * that is fixed at compile time. Control goes from RegisterEventClasses into a single RegisterAll
 * instantiation, which asks each type for its EventClass through the static Class() and passes
 * that on. No state is kept here and no registration starts by itself: it happens when
 * RegisterEventClasses is called.
 */
#include "engine/events/NetworkGameEvents.h"

#include "engine/board/ExploreOutcome.h"
#include "engine/board/TileInfo.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardInstanceData.h"
#include "engine/cards/CardType.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatRollResult.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilEnums.h"
#include "engine/core/PreGameConfig.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "engine/quests/QuestEventRecords.h"

namespace Veskaran::QuorvelEngine::NetworkGameEvents {
namespace {

// The comma fold turns the type list into one Register call per type, strictly from left to right:
// RegisterAll<DrawCard, ShuffleDeck>() first registers DrawCard::Class(), then
// ShuffleDeck::Class(). Nothing here filters duplicates, so a type listed twice is passed to
// Register twice. An empty list would compile and do nothing. The only demand on a type is a
// static Class() whose result Register accepts; one without it stops the build.
template <class... TEvent>
void RegisterAll() {
    (EventClass::Register(TEvent::Class()), ...);
}

}  // namespace

// Takes no arguments and reports no result, so a caller learns nothing from it about single
// classes. It has no guard against a second call, which would run through the whole list again.
void RegisterEventClasses() {
    // A new event type has to be added here by hand, since defining it doesn't put it into the
    // list. Related events count separately: PlayerEquipCardRequest doesn't bring in
    // PlayerEquipCardComplete, so both stand here. The position in the list decides only when a
    // class is registered, from BeginSetupGame first to SpawnSecretQuest last. Class names should
    // stay distinct, because NetworkGameEventManager numbers synchronised events by
    // EventClass::Name(), and two classes of one name would share a counter.
    RegisterAll<
        BeginSetupGame, SetupGame, SetupDeck, SetupKingsDecTier, SetPlayerTurnPriority, SetupPlayer,
        SetupPlayerHero, SetupPlayerDeck, CompleteGameSetup, StartGame, ContinueGame, ChangePhaseBegin,
        ChangePhaseComplete, StartNewPhase, StartRound, StartTurn, TurnListMoveNext, ActivateNewTurnTaker,
        PrepareToTakeAction, PrepareToEndTurn, EndTurn, RequestSave, RecalculatePlayerPrestigePosition,
        ConfirmPlayerPrestigePosition, DisconnectPlayer, DisconnectPlayerRecover, PlayerSpentTurnAFK,
        PlayerReturnedFromAFK, StartTurnTimer, TickTurnTimer, PauseTurnTimer, ResumeTurnTimer, EndTurnTimer,
        StartTileEncounterStartTurn, StartTileEncounterEndTurn, StartTileEncounterAction,
        StartTileEncounterSpawn, StartTileEncounterFleeAction, StartTileEncounterAttackDuringSpawn,
        StartTileEncounterPushback, StartTileEncounterSpawnOffTurn, StartTileEncounterRouted,
        StartTileEncounterTeleport, StartTileEncounterFlee, ContinueTileEncounter, EndTileEncounter,
        AbortTileEncounter, ProcessPlayerMoveConfirmation, BeginExplore, ResolveExplore, CompleteExplore,
        SpawnSpiritStone, SpawnNightSpiritStone, DrawCard, ShuffleDeck, ExcludeCard, IncludeCard,
        CreateTemporaryCard, SetupDeckAsAuthority, PlayerDrawCard, PlayerDrawNextCard,
        PlayerDrawTemporaryCard, PlayerDrawCardsFromDecksComplete, PlayerStealCardFromPlayer,
        CreatureEquipTemporaryCard, CreatureEquipExcludedCard, PlayerPlayCardOnCreatureRequest,
        PlayerPlayCardOnCreatureComplete, PlayerPlayCardOnTileRequest, PlayerPlayCardOnTileComplete,
        PlayerPlayCardAsPerilRequest, PlayerPlayCardAsPerilComplete, PlayerEquipCardRequest,
        PlayerEquipCardComplete, PlayerBurnCardAttempt, PlayerBurnCardComplete, PlayerDevourCardRequest,
        PlayerDevourCardComplete, PlayerForcedEquipCard, PlayerForcedUnequipCard, BeginFickleSwap,
        AdvanceToNextCombatState, RemoteCombatantReadyToAdvance, CompleteCombatState, FinishDiceConfigSync,
        CombatResolve, CopyItemPreBattle, AdvanceToNextPerilState, PerilChallengeResolve,
        PlayerTakePerilEffect, QuickRollDice, LaunchDice, LaunchExplodeDice, ResolveDie,
        AIPlayerRollDiceEarly, CreatureKill, SpawnKing, SpawnKingsGuard, SpawnKingsGuardAsAuthority,
        AssertKingsGuardWorldPatrolPath, AssertKingsGuardNextPatrolTileIndex, BeginNightManeuvers,
        EndNightManeuvers, KingPlayCardsBegin, KingPlayCardsEnd, KingPlayPeril, KingPlayCardOnCreature,
        KingPlayTemporaryCardAsPerilAsAuthority, KingPlayTemporaryCardAsPeril,
        KingPlayTemporaryCardOnTileAsAuthority, KingPlayTemporaryCardOnTile, KingPlayTemporaryCardOnCreature,
        KingShufflePlayerHands, SetBaneSpawnDungeon, SpawnBane, SpawnBaneAsAuthority, ChooseNPCAction,
        NPCTauntAndEndTurn, RemoveLastKingsDeclarationEffect, StartKingsDeclaration,
        ChooseKingsDeclarationRequest, ChooseKingsDeclarationComplete, ChooseKingsDeclarationEnd,
        EquipKingsDeclarationEffect, StartKingsDeclarationEffectSequence,
        ApplyKingsDeclarationEffectInSequence, CompleteKingsDeclarationEffectInSequence,
        StartKingsDeclarationNightPhase, EquipKingsDeclarationNightPhaseEffect,
        CompleteKingsDeclarationNightPhase, PlayerNewRumoursGenerated, PlayerRumourMoved,
        OffTurnPlayersChooseFirstRumour, PlayerForceChooseRumourComplete, SpawnQuestRequest,
        SpawnQuestComplete, ResolveQuest, CompleteActiveQuest, SpawnSecretQuest>();
}

}  // namespace Veskaran::QuorvelEngine::NetworkGameEvents
