#pragma once

#include <optional>
#include <vector>

#include "data/GameDatabaseAssetId.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/events/EventEnums.h"
#include "engine/events/NetworkGameEvent.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

class PreGameConfig;
struct CardNetworkInfo;
struct CombatRollResult;
struct ExploreOutcome;
struct ExploreResolution;
struct KingCardPlayInfo;
struct NetworkDiceLaunchInfo;
struct PrecalculatedEffect;
struct QuestResolution;
struct RumourNetworkInfo;
struct TileInfo;

// The catalogue of match events. Whoever sends or handles one includes its parameter types.
namespace NetworkGameEvents {

// A peer event says who may raise it; of a synchronised one only the authority's copy counts.
using By = EventSender;
template <class TEvent, EventSender Sender, class Signature>
using Peer = PeerNetworkGameEvent<TEvent, Sender, Signature>;
template <class TEvent, class Signature>
using Sync = SyncNetworkGameEvent<TEvent, Signature>;

using CardOrder = std::vector<CardNetworkInfo>;
// Absent for a pile that stays as it is; a draw has one only when the discard pile was shuffled in.
using RecycledOrder = std::optional<CardOrder>;
using Effects = std::vector<PrecalculatedEffect>;

// Setting up a match
struct BeginSetupGame : Peer<BeginSetupGame, By::Authority, void(int gameSeed)> {};
struct SetupGame : Sync<SetupGame, void(std::vector<TileInfo> tileInfoArray)> {};
struct SetupDeck : Sync<SetupDeck, void(PlayerId deckPlayerId, CardType cardType, RecycledOrder included,
                                        RecycledOrder excluded, bool discardRecycled)> {};
struct SetupKingsDecTier
    : Sync<SetupKingsDecTier, void(int rotTier, std::vector<GameDatabaseAssetId> tierKingsDecArray)> {};
struct SetPlayerTurnPriority : Sync<SetPlayerTurnPriority, void(PlayerId playerId, int turnPriority)> {};
struct SetupPlayer : Sync<SetupPlayer, void(PlayerId playerId, PreGameConfig config)> {};
struct SetupPlayerHero : Sync<SetupPlayerHero, void(PlayerId playerId, InstanceId heroInstanceId,
                                                    Pos clanCastlePos, Pos startPos, Pos palaceQuestPos)> {};
struct SetupPlayerDeck
    : Sync<SetupPlayerDeck, void(PlayerId deckPlayerId, std::vector<GameDatabaseAssetId> cards)> {};
struct CompleteGameSetup : Sync<CompleteGameSetup, void()> {};
struct StartGame : Sync<StartGame, void()> {};
struct ContinueGame : Sync<ContinueGame, void()> {};

// The turn loop
struct ChangePhaseBegin : Sync<ChangePhaseBegin, void()> {};
struct ChangePhaseComplete : Sync<ChangePhaseComplete, void(PhaseType newPhase)> {};
struct StartNewPhase : Sync<StartNewPhase, void()> {};
struct StartRound : Sync<StartRound, void()> {};
struct StartTurn : Sync<StartTurn, void()> {};
struct TurnListMoveNext : Sync<TurnListMoveNext, void()> {};
struct ActivateNewTurnTaker
    : Sync<ActivateNewTurnTaker, void(TurnTakerId newTurnTakerId, bool phaseChangeRequired)> {};
struct PrepareToTakeAction : Peer<PrepareToTakeAction, By::Authority, void(bool newGameFlowTransaction)> {};
struct PrepareToEndTurn
    : Peer<PrepareToEndTurn, By::TurnTaker, void(TurnTakerId turnTakerId, bool turnInterrupted)> {};
struct EndTurn : Peer<EndTurn, By::Authority, void(TurnTakerId turnTakerId)> {};
struct RequestSave : Sync<RequestSave, void()> {};

// Prestige, departures and the turn timer
struct RecalculatePlayerPrestigePosition : Sync<RecalculatePlayerPrestigePosition, void(PlayerId playerId)> {
};
struct ConfirmPlayerPrestigePosition
    : Sync<ConfirmPlayerPrestigePosition, void(PlayerId playerId, int newPrestigePosition)> {};
struct DisconnectPlayer
    : Peer<DisconnectPlayer, By::Human, void(PlayerId fromPlayerId, PlayerId leftPlayerId)> {};
struct DisconnectPlayerRecover
    : Sync<DisconnectPlayerRecover, void(PlayerId newAuthorityId, PlayerId leftPlayerId)> {};
struct PlayerSpentTurnAFK : Peer<PlayerSpentTurnAFK, By::Human, void(PlayerId playerId)> {};
struct PlayerReturnedFromAFK : Peer<PlayerReturnedFromAFK, By::Human, void(PlayerId playerId)> {};
struct StartTurnTimer : Peer<StartTurnTimer, By::TurnTaker, void(int startSecondsLeft)> {};
struct TickTurnTimer : Peer<TickTurnTimer, By::TurnTaker, void(int secondsLeft)> {};
struct PauseTurnTimer : Peer<PauseTurnTimer, By::TurnTaker, void()> {};
struct ResumeTurnTimer : Peer<ResumeTurnTimer, By::TurnTaker, void()> {};
struct EndTurnTimer : Peer<EndTurnTimer, By::TurnTaker, void()> {};

// Movement and tile encounters
struct StartTileEncounterStartTurn
    : Peer<StartTileEncounterStartTurn, By::Authority, void(InstanceId instanceId)> {};
struct StartTileEncounterEndTurn
    : Peer<StartTileEncounterEndTurn, By::Authority, void(InstanceId instanceId, bool turnInterrupted)> {};
struct StartTileEncounterAction
    : Peer<StartTileEncounterAction, By::TurnTaker,
           void(InstanceId tileEncounterInstanceId, Pos moveToPos, InstanceId creatureInstanceId)> {};
struct StartTileEncounterSpawn : Peer<StartTileEncounterSpawn, By::Authority,
                                      void(InstanceId instanceId, InstanceId creatureInstanceId)> {};
struct StartTileEncounterFleeAction
    : Peer<StartTileEncounterFleeAction, By::Authority,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos positionFleeingFrom,
                Pos positionFleeingTo, bool wasRouted)> {};
struct StartTileEncounterAttackDuringSpawn
    : Sync<StartTileEncounterAttackDuringSpawn,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos moveToPos,
                InstanceId controllingTileEncounterInstanceId)> {};
struct StartTileEncounterPushback
    : Sync<StartTileEncounterPushback,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos moveToPos,
                CreatureMoveType moveType, InstanceId controllingTileEncounterInstanceId)> {};
struct StartTileEncounterSpawnOffTurn
    : Sync<StartTileEncounterSpawnOffTurn, void(InstanceId instanceId, InstanceId creatureInstanceId,
                                                InstanceId controllingTileEncounterInstanceId)> {};
struct StartTileEncounterRouted
    : Sync<StartTileEncounterRouted, void(InstanceId instanceId, InstanceId creatureInstanceId,
                                          Pos moveTowardPos, InstanceId controllingTileEncounterInstanceId)> {
};
struct StartTileEncounterTeleport
    : Sync<StartTileEncounterTeleport,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos moveToPos)> {};
struct StartTileEncounterFlee
    : Sync<StartTileEncounterFlee,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos positionFleeingFrom,
                Pos positionFleeingTo, bool wasRouted, InstanceId controllingTileEncounterInstanceId)> {};
struct ContinueTileEncounter
    : Sync<ContinueTileEncounter, void(InstanceId instanceId, TileEncounterState encounterState,
                                       Pos encounterPos, CreatureMoveType moveType)> {};
struct EndTileEncounter
    : Sync<EndTileEncounter, void(InstanceId instanceId, TileEncounterResult encounterResult)> {};
struct AbortTileEncounter : Sync<AbortTileEncounter, void(InstanceId instanceId)> {};
struct ProcessPlayerMoveConfirmation
    : Peer<ProcessPlayerMoveConfirmation, By::Seat, void(PlayerId playerId, bool confirmed)> {};

// Exploration, spirit stones and settlements
struct BeginExplore
    : Sync<BeginExplore, void(InstanceId heroInstanceId, Pos tilePos, InstanceId tileEncounterInstanceId,
                              PhaseType phase, std::vector<ExploreOutcome> outcomeArray)> {};
struct ResolveExplore
    : Sync<ResolveExplore, void(InstanceId heroInstanceId, Pos mapPos, InstanceId tileEncounterInstanceId,
                                ExploreResolution exploreResolution)> {};
struct CompleteExplore : Peer<CompleteExplore, By::Authority, void()> {};
struct SpawnSpiritStone
    : Sync<SpawnSpiritStone, void(Pos stoneCirclePos, InstanceId spawningCreatureInstanceId)> {};
struct SpawnNightSpiritStone : Sync<SpawnNightSpiritStone, void(Pos stoneCirclePos)> {};
struct AssertSettlementCaptured
    : Sync<AssertSettlementCaptured,
           void(InstanceId newOwner, SettlementOwnerChangeSource source, Pos settlement)> {};
struct AssertSettlementReleased
    : Sync<AssertSettlementReleased,
           void(InstanceId previousOwner, SettlementOwnerChangeSource source, Pos settlement)> {};
struct AssertSettlementTerrorised
    : Sync<AssertSettlementTerrorised,
           void(InstanceId terroriser, SettlementOwnerChangeSource source, Pos settlement)> {};
struct AssertSettlementUnterrorised
    : Sync<AssertSettlementUnterrorised, void(InstanceId rescuer, Pos settlement)> {};
struct AssertSettlementFortified
    : Sync<AssertSettlementFortified,
           void(InstanceId fortifier, SettlementFortificationType fortification, Pos settlement)> {};
struct AssertSettlementUnfortified
    : Sync<AssertSettlementUnfortified, void(InstanceId unfortifier, Pos settlement)> {};
struct AssertMartialLawEnded : Sync<AssertMartialLawEnded, void(InstanceId kingsGuard, Pos position)> {};

// Decks and draws
struct DrawCard : Peer<DrawCard, By::Authority,
                       void(PlayerId deckPlayerId, CardType deckCardType, InstanceId cardInstanceId,
                            RecycledOrder order, PlayerId playerId)> {};
struct ShuffleDeck
    : Peer<ShuffleDeck, By::Authority, void(PlayerId deckPlayerId, CardType deckCardType, CardOrder order)> {
};
struct ExcludeCard : Peer<ExcludeCard, By::Authority,
                          void(PlayerId deckPlayerId, CardType cardType, InstanceId cardInstanceId,
                               RecycledOrder order, PlayerId playerId)> {};
struct IncludeCard : Peer<IncludeCard, By::Authority,
                          void(PlayerId deckPlayerId, CardType cardType, InstanceId cardInstanceId)> {};
struct CreateTemporaryCard
    : Peer<CreateTemporaryCard, By::Authority,
           void(PlayerId deckPlayerId, GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId)> {};
struct SetupDeckAsAuthority : Peer<SetupDeckAsAuthority, By::Authority,
                                   void(PlayerId deckPlayerId, CardType cardType, RecycledOrder included,
                                        RecycledOrder excluded, bool discardRecycled)> {};
struct PlayerDrawCard : Peer<PlayerDrawCard, By::Authority,
                             void(PlayerId playerId, InstanceId cardInstanceId, CardSource cardSource,
                                  CardDisplayState displayState)> {};
struct PlayerDrawNextCard : Peer<PlayerDrawNextCard, By::DrawingSeat,
                                 void(PlayerId playerId, CardType deckCardType, CardSource cardSource,
                                      CardDisplayState displayState)> {};
struct PlayerDrawTemporaryCard
    : Peer<PlayerDrawTemporaryCard, By::Authority,
           void(PlayerId playerId, GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                CardSource cardSource, CardDisplayState displayState)> {};
struct PlayerDrawCardsFromDecksComplete : Peer<PlayerDrawCardsFromDecksComplete, By::TurnTaker, void()> {};
struct PlayerStealCardFromPlayer
    : Peer<PlayerStealCardFromPlayer, By::Thief,
           void(PlayerId stealingPlayerId, InstanceId cardInstanceId, PlayerId targetPlayerId)> {};
struct CreatureEquipTemporaryCard : Peer<CreatureEquipTemporaryCard, By::Authority,
                                         void(InstanceId creatureInstanceId, GameDatabaseAssetId cardAssetId,
                                              Effects precalculatedEffects, InstanceId cardInstanceId)> {};
struct CreatureEquipExcludedCard
    : Peer<CreatureEquipExcludedCard, By::Authority,
           void(InstanceId creatureInstanceId, InstanceId cardInstanceId, Effects precalculatedEffects)> {};

// Playing cards
struct PlayerPlayCardOnCreatureRequest
    : Peer<PlayerPlayCardOnCreatureRequest, By::Seat,
           void(PlayerId playerId, InstanceId cardInstanceId, InstanceId targetCreatureId)> {};
struct PlayerPlayCardOnCreatureComplete
    : Sync<PlayerPlayCardOnCreatureComplete,
           void(PlayerId playerId, InstanceId cardInstanceId, InstanceId targetCreatureId,
                Effects precalculatedEffects, bool success, bool blockedByStealthedCurrentTurnTaker)> {};
struct PlayerPlayCardOnTileRequest : Peer<PlayerPlayCardOnTileRequest, By::Seat,
                                          void(PlayerId playerId, InstanceId cardInstanceId, Pos tilePos)> {};
struct PlayerPlayCardOnTileComplete
    : Sync<PlayerPlayCardOnTileComplete,
           void(PlayerId playerId, InstanceId cardInstanceId, Pos tilePos, Effects precalculatedEffects,
                bool success, bool blockedByStealthedCreature)> {};
struct PlayerPlayCardAsPerilRequest : Peer<PlayerPlayCardAsPerilRequest, By::Seat,
                                           void(PlayerId playerId, InstanceId cardInstanceId, Pos perilPos)> {
};
struct PlayerPlayCardAsPerilComplete
    : Sync<PlayerPlayCardAsPerilComplete, void(PlayerId playerId, InstanceId cardInstanceId, Pos perilPos,
                                               InstanceId perilInstanceId, bool success)> {};
struct PlayerEquipCardRequest : Peer<PlayerEquipCardRequest, By::Seat,
                                     void(PlayerId playerId, InstanceId cardInstanceId, int slotIndex)> {};
struct PlayerEquipCardComplete
    : Sync<PlayerEquipCardComplete, void(PlayerId playerId, InstanceId cardInstanceId,
                                         Effects precalculatedEffects, int slotIndex, bool success)> {};
struct PlayerBurnCardAttempt
    : Peer<PlayerBurnCardAttempt, By::Roller, void(PlayerId playerId, InstanceId cardInstanceId)> {};
struct PlayerBurnCardComplete
    : Sync<PlayerBurnCardComplete, void(PlayerId playerId, InstanceId cardInstanceId, bool success)> {};
struct PlayerDevourCardRequest
    : Peer<PlayerDevourCardRequest, By::Seat, void(PlayerId playerId, InstanceId cardInstanceId)> {};
struct PlayerDevourCardComplete
    : Sync<PlayerDevourCardComplete, void(PlayerId playerId, InstanceId cardInstanceId, bool success)> {};
struct PlayerForcedEquipCard
    : Sync<PlayerForcedEquipCard,
           void(PlayerId playerId, InstanceId cardInstanceId, Effects precalculatedEffects, int slotIndex,
                bool equippingOver, ForceEquipCardSource source)> {};
struct PlayerForcedUnequipCard
    : Sync<PlayerForcedUnequipCard,
           void(PlayerId playerId, InstanceId cardInstanceId, UnequippedCardDestination destination)> {};
struct BeginFickleSwap
    : Sync<BeginFickleSwap, void(InstanceId heroInstanceId, InstanceId fickleCardInstanceId,
                                 std::vector<InstanceId> shuffleHeroInstanceIds)> {};

// Combat, dice and perils
struct AdvanceToNextCombatState : Peer<AdvanceToNextCombatState, By::Fighter, void()> {};
struct RemoteCombatantReadyToAdvance
    : Peer<RemoteCombatantReadyToAdvance, By::Fighter, void(CombatState remoteCombatState)> {};
struct CompleteCombatState : Peer<CompleteCombatState, By::Fighter, void()> {};
struct FinishDiceConfigSync : Sync<FinishDiceConfigSync, void()> {};
struct CombatResolve : Peer<CombatResolve, By::Fighter,
                            void(CombatRollResult attackerRollResult, CombatRollResult defenderRollResult)> {
};
struct CopyItemPreBattle : Sync<CopyItemPreBattle, void(InstanceId copierId, InstanceId targetCreatureId,
                                                        InstanceId itemInstanceId)> {};
struct AdvanceToNextPerilState : Peer<AdvanceToNextPerilState, By::Authority, void()> {};
struct PerilChallengeResolve : Sync<PerilChallengeResolve, void(PerilChallengeResult result)> {};
struct PlayerTakePerilEffect
    : Sync<PlayerTakePerilEffect,
           void(PlayerId playerId, InstanceId cardInstanceId, InstanceId creatureInstanceId,
                InstanceId tileEncounterInstanceId, int failAmount, Effects precalculatedEffects)> {};
struct QuickRollDice : Peer<QuickRollDice, By::Roller,
                            void(InstanceId creatureInstanceId, int quickRollCount, bool exploded)> {};
struct LaunchDice
    : Peer<LaunchDice, By::Roller,
           void(InstanceId creatureInstanceId, Side originalSide, std::vector<NetworkDiceLaunchInfo> list)> {
};
struct LaunchExplodeDice
    : Peer<LaunchExplodeDice, By::Roller,
           void(InstanceId creatureInstanceId, Side originalSide, std::vector<NetworkDiceLaunchInfo> list)> {
};
struct ResolveDie : Peer<ResolveDie, By::Roller,
                         void(InstanceId creatureInstanceId, InstanceId dieInstanceId, bool exploded,
                              DiceSymbol dieSymbol)> {};
struct AIPlayerRollDiceEarly : Peer<AIPlayerRollDiceEarly, By::Roller, void(PlayerId playerId)> {};
struct CreatureKill
    : Sync<CreatureKill, void(InstanceId creatureInstanceId, CreatureHealthChangeSource healthChangeSource)> {
};

// The King, his guard and banes
struct SpawnKing : Sync<SpawnKing, void(InstanceId instanceId, Pos spawnPos)> {};
struct SpawnKingsGuard
    : Sync<SpawnKingsGuard, void(InstanceId instanceId, Pos spawnPos, PatrolType patrolType,
                                 int nextPatrolTileIndex, bool lowBody)> {};
struct SpawnKingsGuardAsAuthority : Peer<SpawnKingsGuardAsAuthority, By::Authority,
                                         void(InstanceId instanceId, Pos spawnPos, PatrolType patrolType,
                                              int nextPatrolTileIndex, bool lowBody)> {};
struct AssertKingsGuardWorldPatrolPath : Sync<AssertKingsGuardWorldPatrolPath, void(std::vector<Pos> path)> {
};
struct BeginNightManeuvers : Sync<BeginNightManeuvers, void()> {};
struct EndNightManeuvers : Sync<EndNightManeuvers, void()> {};
struct KingPlayCardsBegin
    : Peer<KingPlayCardsBegin, By::Authority, void(std::vector<KingCardPlayInfo> cardPlayInfo)> {};
struct KingPlayCardsEnd : Peer<KingPlayCardsEnd, By::Authority, void()> {};
struct KingPlayPeril : Peer<KingPlayPeril, By::Authority,
                            void(InstanceId cardInstanceId, Pos perilPos, InstanceId perilInstanceId)> {};
struct KingPlayCardOnCreature
    : Peer<KingPlayCardOnCreature, By::Authority,
           void(InstanceId cardInstanceId, InstanceId targetCreatureId, Effects precalculatedEffects)> {};
struct KingPlayTemporaryCardAsPerilAsAuthority
    : Peer<KingPlayTemporaryCardAsPerilAsAuthority, By::Authority,
           void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId, Pos perilPos,
                InstanceId perilInstanceId)> {};
struct KingPlayTemporaryCardAsPeril
    : Sync<KingPlayTemporaryCardAsPeril, void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                              Pos perilPos, InstanceId perilInstanceId)> {};
struct KingPlayTemporaryCardOnTileAsAuthority
    : Peer<KingPlayTemporaryCardOnTileAsAuthority, By::Authority,
           void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId, Pos tilePos,
                Effects precalculatedEffects)> {};
struct KingPlayTemporaryCardOnTile
    : Sync<KingPlayTemporaryCardOnTile, void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                             Pos tilePos, Effects precalculatedEffects)> {};
struct KingPlayTemporaryCardOnCreature
    : Peer<KingPlayTemporaryCardOnCreature, By::Authority,
           void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId, InstanceId targetInstanceId,
                Effects precalculatedEffects)> {};
struct KingShufflePlayerHands
    : Peer<KingShufflePlayerHands, By::Authority,
           void(std::vector<PlayerId> originalOrder, std::vector<PlayerId> shuffledOrder)> {};
struct SetBaneSpawnDungeon : Sync<SetBaneSpawnDungeon, void(Pos spawnPos)> {};
struct SpawnBane : Sync<SpawnBane, void(InstanceId instanceId, Pos spawnPos, bool spawnOffTurn,
                                        InstanceId controllingTileEncounterInstanceId)> {};
struct SpawnBaneAsAuthority : Peer<SpawnBaneAsAuthority, By::Authority,
                                   void(InstanceId instanceId, Pos spawnPos, bool spawnOffTurn,
                                        InstanceId controllingTileEncounterInstanceId)> {};
struct NPCTauntAndEndTurn
    : Peer<NPCTauntAndEndTurn, By::Authority, void(InstanceId npcInstanceId, Pos targetTauntPos)> {};

// The King's declarations
struct RemoveLastKingsDeclarationEffect : Peer<RemoveLastKingsDeclarationEffect, By::Authority, void()> {};
struct StartKingsDeclaration : Peer<StartKingsDeclaration, By::Authority, void()> {};
struct ChooseKingsDeclarationRequest
    : Peer<ChooseKingsDeclarationRequest, By::Chooser,
           void(GameDatabaseAssetId chosenDecId, PrecalculatedEffect precalculatedEffect)> {};
struct ChooseKingsDeclarationComplete : Sync<ChooseKingsDeclarationComplete, void(bool success)> {};
struct ChooseKingsDeclarationEnd : Peer<ChooseKingsDeclarationEnd, By::Authority, void()> {};
struct EquipKingsDeclarationEffect : Sync<EquipKingsDeclarationEffect, void()> {};
struct StartKingsDeclarationEffectSequence : Sync<StartKingsDeclarationEffectSequence, void(int count)> {};
struct ApplyKingsDeclarationEffectInSequence : Sync<ApplyKingsDeclarationEffectInSequence, void()> {};
struct CompleteKingsDeclarationEffectInSequence : Sync<CompleteKingsDeclarationEffectInSequence, void()> {};
struct StartKingsDeclarationNightPhase : Peer<StartKingsDeclarationNightPhase, By::Authority, void()> {};
struct EquipKingsDeclarationNightPhaseEffect : Sync<EquipKingsDeclarationNightPhaseEffect, void()> {};
struct CompleteKingsDeclarationNightPhase : Sync<CompleteKingsDeclarationNightPhase, void()> {};

// Quests and rumours
struct PlayerNewRumoursGenerated
    : Peer<PlayerNewRumoursGenerated, By::Authority,
           void(PlayerId playerId, std::vector<RumourNetworkInfo> rumourNetworkInfoArray)> {};
struct PlayerRumourMoved
    : Peer<PlayerRumourMoved, By::Authority,
           void(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos currentPos, Pos newPos)> {};
struct OffTurnPlayersChooseFirstRumour : Sync<OffTurnPlayersChooseFirstRumour, void()> {};
struct PlayerForceChooseRumourComplete
    : Peer<PlayerForceChooseRumourComplete, By::Seat, void(PlayerId playerId)> {};
struct SpawnQuestRequest : Peer<SpawnQuestRequest, By::Seat,
                                void(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos questTilePos)> {
};
struct SpawnQuestComplete : Sync<SpawnQuestComplete, void(PlayerId playerId, GameDatabaseAssetId questAssetId,
                                                          Pos questTilePos, bool success)> {};
struct ResolveQuest : Peer<ResolveQuest, By::Quester, void(QuestResolution questResolution)> {};
struct CompleteActiveQuest
    : Peer<CompleteActiveQuest, By::Quester, void(int actionIndex, QuestOutcomeTestResult testResult)> {};
struct SpawnSecretQuest
    : Peer<SpawnSecretQuest, By::Authority, void(GameDatabaseAssetId questAssetId, Pos questTilePos)> {};

// Lets events of every kind arrive from other peers; called once, before the first match.
void RegisterEventClasses();

}  // namespace NetworkGameEvents

}  // namespace Veskaran::QuorvelEngine
