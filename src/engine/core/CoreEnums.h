#pragma once

#include "common/core/Enum.h"

namespace Veskaran::QuorvelEngine {

// A seat of the match.
ENUM(PlayerId, int, Invalid, Player1, Player2, Player3, Player4)
ENUM(PlayerType, int, Local, Remote, AI, Bot)
ENUM(PlayerState, int, None, InLobby, InGame)
// How far a seat's peer has come between the lobby and play.
ENUM(PlayerGameState, int, PreGameSetup, PreGameReady, PreGameLoading, Setup, Play, Invalid,
     PreGameHeroSelected, PreGameItemSelected)
ENUM(RemotePlayerState, int, OffTurn, DrawingCards, ChoosingRumour, OnTurn)
ENUM(PlayerActionType, int, EndTurn, EquipCard, PlayCard, DrawCard, KingsDec, Move, Other)

ENUM(GameMode, int, SingleplayerMatch, Prologue, PrivateMultiplayer, CustomSingleplayer, CustomMultiplayer,
     PublicMultiplayer)
ENUM(GameLobbyType, int, None, Public, Private, PublicEvent)
ENUM(GameState, int, PreGame, SetupComplete, Play, End)
ENUM(GameLoadState, int, Fresh, Loading, Loaded)
// The step of the turn loop in progress.
ENUM(GameplayState, int, None, ChangePhaseBeginning, ChangePhaseCompleting, StartingNewPhase, StartingRound,
     TakingTurn, EndingTurn, ActivatingTurnTaker)
ENUM(VictoryType, int, DefeatKing, BanishKing, Prestige, Rot, Count, None, Prologue)
ENUM(PrologueAct, int, None = -1, Act1, Act2, Act3, Act4, Count)

ENUM(PhaseType, int, Night, Day, Both)
ENUM(TurnState, int, OffTurn, PreparingTurn, StartingTurn, TakingTurn)
ENUM(CircadianPeriod, int, Day1, Day2, Day3, Day4, Night1, Night2, Night3, Night4, Count)

ENUM(GameFlowTransactionType, int, None = -1, ChooseRumour, CardDraw, Explore, Peril, Combat, Quest, KingsDec,
     FickleSwap, PlayerStartTurn, PrepareToTakeAction, KingPlayCards)

ENUM(ForceEquipCardSource, int, Explore, EndTurn, Stolen, Unequip)

ENUM(GameplayModifierType, int, HouseRule, GameplayOption)
ENUM(GameplayModifierBooleanType, int, QuickAITurns, DrawFirstHand, TrueRandomFirstHand,
     KingImmuneToRotDamage, StrangerAvailable, DeadMansHand, FuryMode, PrototypeD, ExplodePool, UseNewAI,
     Count)
ENUM(GameplayModifierIntType, int, KingsPerilTopupCount, PalacePerilDifficulty, Count)
ENUM(TakeActionBehaviour, int, ResetTurnTimer, AddTurnTime)

}  // namespace Veskaran::QuorvelEngine
