/*
 * Describes each match event as an empty struct whose base class, through its template arguments,
 * fixes the stage it belongs to, the parameters it carries and, for a peer event, its sender. The
 * structs hold no data or logic of their own, so changing an event means changing its declaration
 * together with whoever sends and handles it. Many events form chains: a seat asks with a request,
 * and a synchronised completion then tells all peers the outcome. Others split one step between a
 * turn taker or prompted peer and the authority. Registration has to come before the first match,
 * or events from other peers can't arrive.
 */
#pragma once

#include <optional>
#include <vector>

#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/events/EventEnums.h"
#include "engine/events/NetworkGameEvent.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

// Forward declarations are enough here because the signatures only name these types, even by value
// or inside a vector. Code that builds, sends or handles such an event needs the complete type.
class PreGameConfig;
struct CardNetworkInfo;
struct KingCardPlayInfo;
struct QuestResolution;
struct RumourNetworkInfo;
struct TileInfo;

// The catalogue of match events. Whoever sends or handles one includes its parameter types.
namespace NetworkGameEvents {

// A peer event says who may raise it; of a synchronised one only the authority's copy counts. Each says when.
using By = EventSender;
using In = EventStage;
// TEvent is the derived struct itself, which keeps bases apart even when sender, stage and
// signature are equal, as with PauseTurnTimer and ResumeTurnTimer. A declaration copied without
// changing this argument still compiles, but derives from the other event's base. Signature is a
// function type that only lists parameter types in order. Parameter names aren't part of that
// type, so swapping two arguments of the same type goes unnoticed.
template <class TEvent, By Sender, In Stage, class Signature>
using Peer = PeerNetworkGameEvent<TEvent, Sender, Stage, Signature>;
// Takes no sender, since each peer raises its own copy and matches it with the authority's. A
// received event with a sync id waits at the head of the remote queue until the local copy exists.
// After 70 seconds the stall search reports it as never sent locally, and an own copy still
// waiting after 80 seconds as never returned. Code that raises such an event must therefore run on
// every peer and come to the same decision.
template <class TEvent, In Stage, class Signature>
using Sync = SyncNetworkGameEvent<TEvent, Stage, Signature>;

using CardOrder = std::vector<CardNetworkInfo>;
// Absent for a pile that stays as it is; a draw has one only when the discard pile was shuffled in.
using RecycledOrder = std::optional<CardOrder>;
using Effects = std::vector<PrecalculatedEffect>;

// Setting up a match
struct BeginSetupGame : Peer<BeginSetupGame, By::Authority, In::Lobby, void(int gameSeed)> {};
struct SetupGame : Sync<SetupGame, In::SetUp, void(std::vector<TileInfo> tileInfoArray)> {};
// Both orders are optional on their own, so one pile can be replaced while the other is kept. An
// order that is present but empty differs from an absent one: only the absent one means that the
// pile is left alone.
struct SetupDeck : Sync<SetupDeck, In::Match,
                        void(PlayerId deckPlayerId, CardType cardType, RecycledOrder included,
                             RecycledOrder excluded, bool discardRecycled)> {};
struct SetupKingsDecTier : Sync<SetupKingsDecTier, In::SetUp,
                                void(int rotTier, std::vector<GameDatabaseAssetId> tierKingsDecArray)> {};
struct SetPlayerTurnPriority
    : Sync<SetPlayerTurnPriority, In::SetUp, void(PlayerId playerId, int turnPriority)> {};
struct SetupPlayer : Sync<SetupPlayer, In::SetUp, void(PlayerId playerId, PreGameConfig config)> {};
// The three positions share one type, so the compiler can't catch a mix-up. Senders and handlers
// must keep to castle, start, palace quest.
struct SetupPlayerHero : Sync<SetupPlayerHero, In::SetUp,
                              void(PlayerId playerId, InstanceId heroInstanceId, Pos clanCastlePos,
                                   Pos startPos, Pos palaceQuestPos)> {};
// Lists database assets, not card instances, and as a vector it can hold the same asset more than
// once. Later deck events such as DrawCard name single cards by InstanceId instead.
struct SetupPlayerDeck
    : Sync<SetupPlayerDeck, In::SetUp, void(PlayerId deckPlayerId, std::vector<GameDatabaseAssetId> cards)> {
};
struct CompleteGameSetup : Sync<CompleteGameSetup, In::SetUp, void()> {};
struct StartGame : Sync<StartGame, In::SetUp, void()> {};
// One of three events in this stage, with KingPlayPeril and KingPlayCardOnCreature. The other turn
// loop events belong to Play.
struct ContinueGame : Sync<ContinueGame, In::MatchAlone, void()> {};

// The turn loop
struct ChangePhaseBegin : Sync<ChangePhaseBegin, In::Play, void()> {};
// Of the three phase events only this one names the phase. ChangePhaseBegin and StartNewPhase
// carry nothing, so their handlers have to take the phase from the game's own state.
struct ChangePhaseComplete : Sync<ChangePhaseComplete, In::Play, void(PhaseType newPhase)> {};
struct StartNewPhase : Sync<StartNewPhase, In::Play, void()> {};
struct StartRound : Sync<StartRound, In::Play, void()> {};
struct StartTurn : Sync<StartTurn, In::Play, void()> {};
struct TurnListMoveNext : Sync<TurnListMoveNext, In::Play, void()> {};
// Names the taker outright, whereas TurnListMoveNext carries nothing. The taker need not be a
// person: the stall search allows 90 seconds without progress if the current one isn't human and
// nobody has to decide, and otherwise 180 seconds, provided that the turn timer is enabled.
struct ActivateNewTurnTaker
    : Sync<ActivateNewTurnTaker, In::Play, void(TurnTakerId newTurnTakerId, bool phaseChangeRequired)> {};
struct PrepareToTakeAction
    : Peer<PrepareToTakeAction, By::Authority, In::Play, void(bool newGameFlowTransaction)> {};
// Ending a turn takes two senders: the turn taker announces it here and the authority raises
// EndTurn. Only this first step says whether the turn was interrupted, so a handler of EndTurn
// can't learn that from its parameters.
struct PrepareToEndTurn
    : Peer<PrepareToEndTurn, By::TurnTaker, In::Play, void(TurnTakerId turnTakerId, bool turnInterrupted)> {};
struct EndTurn : Peer<EndTurn, By::Authority, In::Play, void(TurnTakerId turnTakerId)> {};
struct RequestSave : Sync<RequestSave, In::Play, void()> {};
// Stands in the order for what a peer has told the relay, and doesn't travel itself.
struct TakeRelay : Peer<TakeRelay, By::Authority, In::Play, void()> {};

// Prestige, departures and the turn timer
struct RecalculatePlayerPrestigePosition
    : Sync<RecalculatePlayerPrestigePosition, In::Match, void(PlayerId playerId)> {};
// Carries the result that RecalculatePlayerPrestigePosition leaves out. As the event is
// synchronised, the authority's position is the one that counts if a peer has worked out another.
struct ConfirmPlayerPrestigePosition
    : Sync<ConfirmPlayerPrestigePosition, In::Match, void(PlayerId playerId, int newPrestigePosition)> {};
struct DisconnectPlayer
    : Peer<DisconnectPlayer, By::Human, In::Match, void(PlayerId fromPlayerId, PlayerId leftPlayerId)> {};
// Names the new authority as well as the player who left, because synchronised events need an
// authority whose copy counts. After such a loss BeginTurn forgets the earlier turns at each of
// the next eight turn starts, so a copy left over from before the loss is blamed on nobody.
struct DisconnectPlayerRecover
    : Sync<DisconnectPlayerRecover, In::Match, void(PlayerId newAuthorityId, PlayerId leftPlayerId)> {};
struct PlayerSpentTurnAFK : Peer<PlayerSpentTurnAFK, By::Human, In::Play, void(PlayerId playerId)> {};
struct PlayerReturnedFromAFK : Peer<PlayerReturnedFromAFK, By::Human, In::Play, void(PlayerId playerId)> {};
// Only the start and the ticks carry a time. Pausing, resuming and ending send none, so a receiver
// must remember the last value: after a tick of 12 and a pause, resuming gives it no number but
// that 12.
struct StartTurnTimer : Peer<StartTurnTimer, By::TurnTaker, In::Play, void(int startSecondsLeft)> {};
struct TickTurnTimer : Peer<TickTurnTimer, By::TurnTaker, In::Play, void(int secondsLeft)> {};
struct PauseTurnTimer : Peer<PauseTurnTimer, By::TurnTaker, In::Play, void()> {};
struct ResumeTurnTimer : Peer<ResumeTurnTimer, By::TurnTaker, In::Play, void()> {};
struct EndTurnTimer : Peer<EndTurnTimer, By::TurnTaker, In::Play, void()> {};

// Movement and tile encounters
struct StartTileEncounterStartTurn
    : Peer<StartTileEncounterStartTurn, By::Authority, In::Play, void(InstanceId instanceId)> {};
struct StartTileEncounterEndTurn : Peer<StartTileEncounterEndTurn, By::Authority, In::Play,
                                        void(InstanceId instanceId, bool turnInterrupted)> {};
// Here the position stands between the two ids, while the related events put the creature's id
// second. Both ids have the same type, so arguments in the usual order of encounter and creature
// need care.
struct StartTileEncounterAction
    : Peer<StartTileEncounterAction, By::TurnTaker, In::Play,
           void(InstanceId tileEncounterInstanceId, Pos moveToPos, InstanceId creatureInstanceId)> {};
struct StartTileEncounterSpawn : Peer<StartTileEncounterSpawn, By::Authority, In::Play,
                                      void(InstanceId instanceId, InstanceId creatureInstanceId)> {};
// The prompted peer's side of fleeing. StartTileEncounterFlee is the synchronised counterpart,
// with the same parameters in the same order and the controlling encounter added at the end.
struct StartTileEncounterFleeAction
    : Peer<StartTileEncounterFleeAction, By::Prompted, In::Play,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos positionFleeingFrom,
                Pos positionFleeingTo, bool wasRouted)> {};
// Carries two encounter ids: its own first and that of the controlling encounter last. Pushback,
// off-turn spawn, routing and fleeing follow the same pattern, but a teleport has no controlling
// encounter to pass on.
struct StartTileEncounterAttackDuringSpawn
    : Sync<StartTileEncounterAttackDuringSpawn, In::Play,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos moveToPos,
                InstanceId controllingTileEncounterInstanceId)> {};
struct StartTileEncounterPushback
    : Sync<StartTileEncounterPushback, In::Play,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos moveToPos,
                CreatureMoveType moveType, InstanceId controllingTileEncounterInstanceId)> {};
struct StartTileEncounterSpawnOffTurn : Sync<StartTileEncounterSpawnOffTurn, In::Play,
                                             void(InstanceId instanceId, InstanceId creatureInstanceId,
                                                  InstanceId controllingTileEncounterInstanceId)> {};
struct StartTileEncounterRouted
    : Sync<StartTileEncounterRouted, In::Play,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos moveTowardPos,
                InstanceId controllingTileEncounterInstanceId)> {};
struct StartTileEncounterTeleport
    : Sync<StartTileEncounterTeleport, In::Play,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos moveToPos)> {};
struct StartTileEncounterFlee
    : Sync<StartTileEncounterFlee, In::Play,
           void(InstanceId instanceId, InstanceId creatureInstanceId, Pos positionFleeingFrom,
                Pos positionFleeingTo, bool wasRouted, InstanceId controllingTileEncounterInstanceId)> {};
struct ContinueTileEncounter : Sync<ContinueTileEncounter, In::Play,
                                    void(InstanceId instanceId, TileEncounterState encounterState,
                                         Pos encounterPos, CreatureMoveType moveType)> {};
struct EndTileEncounter
    : Sync<EndTileEncounter, In::Play, void(InstanceId instanceId, TileEncounterResult encounterResult)> {};
// Unlike EndTileEncounter this carries no result, so nothing that depends on a TileEncounterResult
// can follow from it.
struct AbortTileEncounter : Sync<AbortTileEncounter, In::Play, void(InstanceId instanceId)> {};
// A refusal is sent as well, with confirmed set to false, which lets the others tell a player who
// said no from one who hasn't answered.
struct ProcessPlayerMoveConfirmation
    : Peer<ProcessPlayerMoveConfirmation, By::Seat, In::Play, void(PlayerId playerId, bool confirmed)> {};

// Exploration, spirit stones and settlements
struct BeginExplore : Sync<BeginExplore, In::Play,
                           void(InstanceId heroInstanceId, Pos tilePos, InstanceId tileEncounterInstanceId,
                                PhaseType phase, std::vector<ExploreOutcome> outcomeArray)> {};
// Second of three steps: BeginExplore brings a list of outcomes, this event a single resolution,
// and CompleteExplore closes without parameters. The hero and encounter ids are repeated here, so
// the handler can tell which exploration is resolved.
struct ResolveExplore : Sync<ResolveExplore, In::Play,
                             void(InstanceId heroInstanceId, Pos mapPos, InstanceId tileEncounterInstanceId,
                                  ExploreResolution exploreResolution)> {};
struct CompleteExplore : Peer<CompleteExplore, By::Authority, In::Play, void()> {};
struct SpawnSpiritStone
    : Sync<SpawnSpiritStone, In::Play, void(Pos stoneCirclePos, InstanceId spawningCreatureInstanceId)> {};
struct SpawnNightSpiritStone : Sync<SpawnNightSpiritStone, In::Play, void(Pos stoneCirclePos)> {};
// Names only the new owner; AssertSettlementReleased names only the previous one. A handler that
// needs both sides of a change can't get them from one of these events.
struct AssertSettlementCaptured
    : Sync<AssertSettlementCaptured, In::Play,
           void(InstanceId newOwner, SettlementOwnerChangeSource source, Pos settlement)> {};
struct AssertSettlementReleased
    : Sync<AssertSettlementReleased, In::Play,
           void(InstanceId previousOwner, SettlementOwnerChangeSource source, Pos settlement)> {};
struct AssertSettlementTerrorised
    : Sync<AssertSettlementTerrorised, In::Play,
           void(InstanceId terroriser, SettlementOwnerChangeSource source, Pos settlement)> {};
struct AssertSettlementUnterrorised
    : Sync<AssertSettlementUnterrorised, In::Play, void(InstanceId rescuer, Pos settlement)> {};
struct AssertSettlementFortified
    : Sync<AssertSettlementFortified, In::Play,
           void(InstanceId fortifier, SettlementFortificationType fortification, Pos settlement)> {};
struct AssertSettlementUnfortified
    : Sync<AssertSettlementUnfortified, In::Play, void(InstanceId unfortifier, Pos settlement)> {};
struct AssertMartialLawEnded
    : Sync<AssertMartialLawEnded, In::Play, void(InstanceId kingsGuard, Pos position)> {};

// Decks and draws
struct DrawCard : Peer<DrawCard, By::Authority, In::Match,
                       void(PlayerId deckPlayerId, CardType deckCardType, InstanceId cardInstanceId,
                            RecycledOrder order, PlayerId playerId)> {};
// The order is required here, not optional, since a shuffle always yields one. Sending the full
// order spares the peers from having to reproduce the authority's random numbers.
struct ShuffleDeck : Peer<ShuffleDeck, By::Authority, In::Match,
                          void(PlayerId deckPlayerId, CardType deckCardType, CardOrder order)> {};
struct ExcludeCard : Peer<ExcludeCard, By::Authority, In::Match,
                          void(PlayerId deckPlayerId, CardType cardType, InstanceId cardInstanceId,
                               RecycledOrder order, PlayerId playerId)> {};
struct IncludeCard : Peer<IncludeCard, By::Authority, In::Match,
                          void(PlayerId deckPlayerId, CardType cardType, InstanceId cardInstanceId)> {};
// Needs both ids: the asset says what the card is, and the instance id lets all peers refer to the
// same new card afterwards.
struct CreateTemporaryCard
    : Peer<CreateTemporaryCard, By::Authority, In::Match,
           void(PlayerId deckPlayerId, GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId)> {};
// The peer form of SetupDeck, with an identical signature. SpawnKingsGuard, SpawnBane and the
// King's temporary cards for perils and tiles have such twins too, though those are sent by a
// prompted peer. Change the parameters of both twins together.
struct SetupDeckAsAuthority : Peer<SetupDeckAsAuthority, By::Authority, In::Match,
                                   void(PlayerId deckPlayerId, CardType cardType, RecycledOrder included,
                                        RecycledOrder excluded, bool discardRecycled)> {};
struct PlayerDrawCard : Peer<PlayerDrawCard, By::Prompted, In::Match,
                             void(PlayerId playerId, InstanceId cardInstanceId, CardSource cardSource,
                                  CardDisplayState displayState)> {};
// The drawing seat names a pile, not a card, whereas PlayerDrawCard already carries the card's
// instance id. It is also limited to Play, while the other may occur throughout Match.
struct PlayerDrawNextCard : Peer<PlayerDrawNextCard, By::DrawingSeat, In::Play,
                                 void(PlayerId playerId, CardType deckCardType, CardSource cardSource,
                                      CardDisplayState displayState)> {};
struct PlayerDrawTemporaryCard
    : Peer<PlayerDrawTemporaryCard, By::Prompted, In::Match,
           void(PlayerId playerId, GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                CardSource cardSource, CardDisplayState displayState)> {};
// No draw event says how many more will follow, so the end of the draws needs a signal of its own.
struct PlayerDrawCardsFromDecksComplete
    : Peer<PlayerDrawCardsFromDecksComplete, By::TurnTaker, In::Play, void()> {};
struct PlayerStealCardFromPlayer
    : Peer<PlayerStealCardFromPlayer, By::Thief, In::Play,
           void(PlayerId stealingPlayerId, InstanceId cardInstanceId, PlayerId targetPlayerId)> {};
// The effects stand between the asset id and the instance id here, while the King's temporary card
// events put them last. CreatureEquipExcludedCard needs no asset id, as its card already has an
// instance.
struct CreatureEquipTemporaryCard : Peer<CreatureEquipTemporaryCard, By::Prompted, In::Match,
                                         void(InstanceId creatureInstanceId, GameDatabaseAssetId cardAssetId,
                                              Effects precalculatedEffects, InstanceId cardInstanceId)> {};
struct CreatureEquipExcludedCard
    : Peer<CreatureEquipExcludedCard, By::Prompted, In::Match,
           void(InstanceId creatureInstanceId, InstanceId cardInstanceId, Effects precalculatedEffects)> {};

// Playing cards
struct PlayerPlayCardOnCreatureRequest
    : Peer<PlayerPlayCardOnCreatureRequest, By::Seat, In::Play,
           void(PlayerId playerId, InstanceId cardInstanceId, InstanceId targetCreatureId)> {};
// Answers the request with what the seat couldn't settle alone: the effects, worked out beforehand
// so that peers apply the same ones, and whether the play succeeded. A failed play is answered
// too, with success set to false, so the request doesn't stay open.
struct PlayerPlayCardOnCreatureComplete
    : Sync<PlayerPlayCardOnCreatureComplete, In::Play,
           void(PlayerId playerId, InstanceId cardInstanceId, InstanceId targetCreatureId,
                Effects precalculatedEffects, bool success, bool blockedByStealthedCurrentTurnTaker)> {};
struct PlayerPlayCardOnTileRequest : Peer<PlayerPlayCardOnTileRequest, By::Seat, In::Play,
                                          void(PlayerId playerId, InstanceId cardInstanceId, Pos tilePos)> {};
struct PlayerPlayCardOnTileComplete
    : Sync<PlayerPlayCardOnTileComplete, In::Play,
           void(PlayerId playerId, InstanceId cardInstanceId, Pos tilePos, Effects precalculatedEffects,
                bool success, bool blockedByStealthedCreature)> {};
struct PlayerPlayCardAsPerilRequest : Peer<PlayerPlayCardAsPerilRequest, By::Seat, In::Play,
                                           void(PlayerId playerId, InstanceId cardInstanceId, Pos perilPos)> {
};
// Adds the peril's instance id, which the request lacks, so that all peers know the new peril by
// the same id.
struct PlayerPlayCardAsPerilComplete : Sync<PlayerPlayCardAsPerilComplete, In::Play,
                                            void(PlayerId playerId, InstanceId cardInstanceId, Pos perilPos,
                                                 InstanceId perilInstanceId, bool success)> {};
struct PlayerEquipCardRequest : Peer<PlayerEquipCardRequest, By::Seat, In::Play,
                                     void(PlayerId playerId, InstanceId cardInstanceId, int slotIndex)> {};
// The slot follows the effects here, but directly follows the card in the request.
struct PlayerEquipCardComplete : Sync<PlayerEquipCardComplete, In::Play,
                                      void(PlayerId playerId, InstanceId cardInstanceId,
                                           Effects precalculatedEffects, int slotIndex, bool success)> {};
struct PlayerBurnCardAttempt
    : Peer<PlayerBurnCardAttempt, By::Roller, In::Play, void(PlayerId playerId, InstanceId cardInstanceId)> {
};
struct PlayerBurnCardComplete : Sync<PlayerBurnCardComplete, In::Play,
                                     void(PlayerId playerId, InstanceId cardInstanceId, bool success)> {};
struct PlayerDevourCardRequest
    : Peer<PlayerDevourCardRequest, By::Seat, In::Play, void(PlayerId playerId, InstanceId cardInstanceId)> {
};
struct PlayerDevourCardComplete : Sync<PlayerDevourCardComplete, In::Play,
                                       void(PlayerId playerId, InstanceId cardInstanceId, bool success)> {};
// Has no request before it and no success flag: it states a fact that every peer carries out.
struct PlayerForcedEquipCard
    : Sync<PlayerForcedEquipCard, In::Play,
           void(PlayerId playerId, InstanceId cardInstanceId, Effects precalculatedEffects, int slotIndex,
                bool equippingOver, ForceEquipCardSource source)> {};
struct PlayerForcedUnequipCard
    : Sync<PlayerForcedUnequipCard, In::Play,
           void(PlayerId playerId, InstanceId cardInstanceId, UnequippedCardDestination destination)> {};
// The order of the heroes is itself the random result, so it has to be passed on as received and
// not sorted.
struct BeginFickleSwap : Sync<BeginFickleSwap, In::Play,
                              void(InstanceId heroInstanceId, InstanceId fickleCardInstanceId,
                                   std::vector<InstanceId> shuffleHeroInstanceIds)> {};

// Combat, dice and perils
struct AdvanceToNextCombatState : Peer<AdvanceToNextCombatState, By::FightLeader, In::Play, void()> {};
// Sends the state the opponent has reached, which lets the fight leader tell a report about the
// current state from a late one about an earlier state.
struct RemoteCombatantReadyToAdvance
    : Peer<RemoteCombatantReadyToAdvance, By::Opponent, In::Play, void(CombatState remoteCombatState)> {};
struct CompleteCombatState : Peer<CompleteCombatState, By::FightLeader, In::Play, void()> {};
struct FinishDiceConfigSync : Sync<FinishDiceConfigSync, In::Play, void()> {};
// Both results have the same type, so only their order, attacker first, tells them apart.
struct CombatResolve : Peer<CombatResolve, By::FightLeader, In::Play,
                            void(CombatRollResult attackerRollResult, CombatRollResult defenderRollResult)> {
};
struct CopyItemPreBattle
    : Sync<CopyItemPreBattle, In::Play,
           void(InstanceId copierId, InstanceId targetCreatureId, InstanceId itemInstanceId)> {};
// The authority advances a peril, whereas the fight leader advances a combat. If a human other
// than the authority is in peril, AwaitedPlayers names nobody, unless an own copy from this turn
// is still waiting for its match.
struct AdvanceToNextPerilState : Peer<AdvanceToNextPerilState, By::Authority, In::Play, void()> {};
struct PerilChallengeResolve : Sync<PerilChallengeResolve, In::Play, void(PerilChallengeResult result)> {};
struct PlayerTakePerilEffect
    : Sync<PlayerTakePerilEffect, In::Play,
           void(PlayerId playerId, InstanceId cardInstanceId, InstanceId creatureInstanceId,
                InstanceId tileEncounterInstanceId, int failAmount, Effects precalculatedEffects)> {};
struct QuickRollDice : Peer<QuickRollDice, By::Roller, In::Play,
                            void(InstanceId creatureInstanceId, int quickRollCount, bool exploded)> {};
struct LaunchDice
    : Peer<LaunchDice, By::Roller, In::Play,
           void(InstanceId creatureInstanceId, Side originalSide, std::vector<NetworkDiceLaunchInfo> list)> {
};
// Has the same signature as LaunchDice, so only the event type tells a receiver that these are
// exploding dice.
struct LaunchExplodeDice
    : Peer<LaunchExplodeDice, By::Roller, In::Play,
           void(InstanceId creatureInstanceId, Side originalSide, std::vector<NetworkDiceLaunchInfo> list)> {
};
// The roller sends the symbol itself, so receivers needn't read it off their own dice, which might
// come to rest differently.
struct ResolveDie : Peer<ResolveDie, By::Roller, In::Play,
                         void(InstanceId creatureInstanceId, InstanceId dieInstanceId, bool exploded,
                              DiceSymbol dieSymbol)> {};
struct AIPlayerRollDiceEarly : Peer<AIPlayerRollDiceEarly, By::Roller, In::Play, void(PlayerId playerId)> {};
struct CreatureKill
    : Sync<CreatureKill, In::Play,
           void(InstanceId creatureInstanceId, CreatureHealthChangeSource healthChangeSource)> {};

// The King, his guard and banes
struct SpawnKing : Sync<SpawnKing, In::SetUp, void(InstanceId instanceId, Pos spawnPos)> {};
struct SpawnKingsGuard : Sync<SpawnKingsGuard, In::Match,
                              void(InstanceId instanceId, Pos spawnPos, PatrolType patrolType,
                                   int nextPatrolTileIndex, bool lowBody)> {};
struct SpawnKingsGuardAsAuthority : Peer<SpawnKingsGuardAsAuthority, By::Prompted, In::Match,
                                         void(InstanceId instanceId, Pos spawnPos, PatrolType patrolType,
                                              int nextPatrolTileIndex, bool lowBody)> {};
struct AssertKingsGuardWorldPatrolPath
    : Sync<AssertKingsGuardWorldPatrolPath, In::Match, void(std::vector<Pos> path)> {};
// An index means something only together with the path from AssertKingsGuardWorldPatrolPath, so a
// new path calls for checking that the index still fits.
struct AssertKingsGuardNextPatrolTileIndex
    : Sync<AssertKingsGuardNextPatrolTileIndex, In::Match, void(int tileIndex)> {};
struct BeginNightManeuvers : Sync<BeginNightManeuvers, In::Play, void()> {};
struct EndNightManeuvers : Sync<EndNightManeuvers, In::Play, void()> {};
// Lists the plays in advance; KingPlayCardsEnd closes the sequence. Both belong to Play, but
// KingPlayPeril and KingPlayCardOnCreature use MatchAlone.
struct KingPlayCardsBegin
    : Peer<KingPlayCardsBegin, By::Authority, In::Play, void(std::vector<KingCardPlayInfo> cardPlayInfo)> {};
struct KingPlayCardsEnd : Peer<KingPlayCardsEnd, By::Authority, In::Play, void()> {};
struct KingPlayPeril : Peer<KingPlayPeril, By::Authority, In::MatchAlone,
                            void(InstanceId cardInstanceId, Pos perilPos, InstanceId perilInstanceId)> {};
struct KingPlayCardOnCreature
    : Peer<KingPlayCardOnCreature, By::Authority, In::MatchAlone,
           void(InstanceId cardInstanceId, InstanceId targetCreatureId, Effects precalculatedEffects)> {};
struct KingPlayTemporaryCardAsPerilAsAuthority
    : Peer<KingPlayTemporaryCardAsPerilAsAuthority, By::Prompted, In::Match,
           void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId, Pos perilPos,
                InstanceId perilInstanceId)> {};
struct KingPlayTemporaryCardAsPeril : Sync<KingPlayTemporaryCardAsPeril, In::Match,
                                           void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                                Pos perilPos, InstanceId perilInstanceId)> {};
struct KingPlayTemporaryCardOnTileAsAuthority
    : Peer<KingPlayTemporaryCardOnTileAsAuthority, By::Prompted, In::Match,
           void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId, Pos tilePos,
                Effects precalculatedEffects)> {};
struct KingPlayTemporaryCardOnTile : Sync<KingPlayTemporaryCardOnTile, In::Match,
                                          void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId,
                                               Pos tilePos, Effects precalculatedEffects)> {};
struct KingPlayTemporaryCardOnCreature
    : Peer<KingPlayTemporaryCardOnCreature, By::Prompted, In::Play,
           void(GameDatabaseAssetId cardAssetId, InstanceId cardInstanceId, InstanceId targetInstanceId,
                Effects precalculatedEffects)> {};
// Carries the original order along with the shuffled one, so a receiver needn't assume that its
// own list of players is arranged like the sender's.
struct KingShufflePlayerHands
    : Peer<KingShufflePlayerHands, By::Prompted, In::Play,
           void(std::vector<PlayerId> originalOrder, std::vector<PlayerId> shuffledOrder)> {};
struct SetBaneSpawnDungeon : Sync<SetBaneSpawnDungeon, In::Play, void(Pos spawnPos)> {};
struct SpawnBane : Sync<SpawnBane, In::Play,
                        void(InstanceId instanceId, Pos spawnPos, bool spawnOffTurn,
                             InstanceId controllingTileEncounterInstanceId)> {};
struct SpawnBaneAsAuthority : Peer<SpawnBaneAsAuthority, By::Prompted, In::Play,
                                   void(InstanceId instanceId, Pos spawnPos, bool spawnOffTurn,
                                        InstanceId controllingTileEncounterInstanceId)> {};
struct ChooseNPCAction : Peer<ChooseNPCAction, By::Authority, In::Play, void(InstanceId npcInstanceId)> {};
struct NPCTauntAndEndTurn
    : Peer<NPCTauntAndEndTurn, By::Prompted, In::Play, void(InstanceId npcInstanceId, Pos targetTauntPos)> {};

// The King's declarations
struct RemoveLastKingsDeclarationEffect
    : Peer<RemoveLastKingsDeclarationEffect, By::Authority, In::Play, void()> {};
struct StartKingsDeclaration : Peer<StartKingsDeclaration, By::Prompted, In::Play, void()> {};
// While a human is choosing, DecidingPlayers returns that player alone, ahead of anyone a combat
// waits for. AwaitedPlayers then holds the delay against the chooser and not the authority.
struct ChooseKingsDeclarationRequest
    : Peer<ChooseKingsDeclarationRequest, By::Chooser, In::Play,
           void(GameDatabaseAssetId chosenDecId, PrecalculatedEffect precalculatedEffect)> {};
// Reports only success, not what was chosen, so the declaration and its effect must be kept from
// the request until this arrives.
struct ChooseKingsDeclarationComplete : Sync<ChooseKingsDeclarationComplete, In::Play, void(bool success)> {};
struct ChooseKingsDeclarationEnd : Peer<ChooseKingsDeclarationEnd, By::Authority, In::Play, void()> {};
struct EquipKingsDeclarationEffect : Sync<EquipKingsDeclarationEffect, In::Play, void()> {};
// Only the start gives a count. The apply and complete events carry no index, so peers must keep
// their own place: a count of 3 calls for three such pairs, in order.
struct StartKingsDeclarationEffectSequence
    : Sync<StartKingsDeclarationEffectSequence, In::Play, void(int count)> {};
struct ApplyKingsDeclarationEffectInSequence : Sync<ApplyKingsDeclarationEffectInSequence, In::Play, void()> {
};
struct CompleteKingsDeclarationEffectInSequence
    : Sync<CompleteKingsDeclarationEffectInSequence, In::Play, void()> {};
struct StartKingsDeclarationNightPhase
    : Peer<StartKingsDeclarationNightPhase, By::Authority, In::Play, void()> {};
struct EquipKingsDeclarationNightPhaseEffect : Sync<EquipKingsDeclarationNightPhaseEffect, In::Play, void()> {
};
struct CompleteKingsDeclarationNightPhase : Sync<CompleteKingsDeclarationNightPhase, In::Play, void()> {};

// Quests and rumours
struct PlayerNewRumoursGenerated
    : Peer<PlayerNewRumoursGenerated, By::Prompted, In::Match,
           void(PlayerId playerId, std::vector<RumourNetworkInfo> rumourNetworkInfoArray)> {};
// Both positions travel because the asset id says what the rumour is, while the current position
// says where it is to be taken from.
struct PlayerRumourMoved
    : Peer<PlayerRumourMoved, By::Prompted, In::Play,
           void(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos currentPos, Pos newPos)> {};
struct OffTurnPlayersChooseFirstRumour : Sync<OffTurnPlayersChooseFirstRumour, In::Play, void()> {};
// One event per player, since OffTurnPlayersChooseFirstRumour is a single call to all of them and
// names nobody.
struct PlayerForceChooseRumourComplete
    : Peer<PlayerForceChooseRumourComplete, By::Seat, In::Play, void(PlayerId playerId)> {};
struct SpawnQuestRequest : Peer<SpawnQuestRequest, By::Seat, In::Play,
                                void(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos questTilePos)> {
};
// Repeats the whole request along with the outcome, so a handler can act on it, or undo what was
// shown for a refused quest, without having kept the request.
struct SpawnQuestComplete
    : Sync<SpawnQuestComplete, In::Play,
           void(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos questTilePos, bool success)> {};
struct ResolveQuest : Peer<ResolveQuest, By::Quester, In::Play, void(QuestResolution questResolution)> {};
struct CompleteActiveQuest : Peer<CompleteActiveQuest, By::Quester, In::Play,
                                  void(int actionIndex, QuestOutcomeTestResult testResult)> {};
// Has no player, no request and no success flag, unlike the ordinary quest spawn: a prompted peer
// announces it directly.
struct SpawnSecretQuest : Peer<SpawnSecretQuest, By::Prompted, In::Play,
                               void(GameDatabaseAssetId questAssetId, Pos questTilePos)> {};

// Lets events of every kind arrive from other peers; called once, before the first match.
void RegisterEventClasses();

}  // namespace NetworkGameEvents

}  // namespace Veskaran::QuorvelEngine
