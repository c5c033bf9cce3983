#pragma once

#include "common/core/Enum.h"

// The area that a log line speaks of.
ENUM(LogTag, int, None = -1, Vantle, AI, Dice, StateMachine, Card, Combat, Game, KingsDec, NetworkGame,
     Matchmaking, Network, Peril, Explore, Player, TileEncounter, GameplayVisualization, TurnManager,
     InputManager, Loading, Camera, Input, Gameplay, Animation, Material, MapMaking, Audio, UI, Analytics,
     Timer, Quest, Deck, Sequence, CommandConsole, Inventory, SaveGame, DLC, QuestVerbose, DeckVerbose,
     CombatVerbose, MatchmakingVerbose, AIVerbose, FMOD, Store, Scheduler, Reader, Count)

ENUM(LogErrorType, int, None, NMA, Exception, Disconnect)
