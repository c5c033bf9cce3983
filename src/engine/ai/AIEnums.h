#pragma once

#include "common/core/Enum.h"

namespace Veskaran::QuorvelEngine {

// How much of a computer player's reasoning runs. Outside the prologue every one is Normal.
ENUM(AILevel, int, Inactive, PrologueFollowPresetPath, PrologueSimple, Normal)

// Ways to play. Each shifts some of the weights.
ENUM(AITrait, int, Revenge = 1, Helpful = 2, SettlementHunter = 4, DefendSettlements = 8, ProtectPalace = 16,
     StoneCircleUser = 32, DungeonHunter = 64, QuestHunter = 128, BaneHunter = 256, HeroHunter = 512,
     AvoidHeroes = 1024, LikesStealth = 2048, KingsGuardHunter = 4096, TrickeryCards = 8192,
     SpellCards = 16384, RotLover = 32768)
ENUM_FLAGS(AITrait)

}  // namespace Veskaran::QuorvelEngine
