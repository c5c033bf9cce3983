#pragma once

#include "common/core/Enum.h"

namespace Veskaran::VantleCommon {

// The stores keep a statistic under its name.
ENUM(UserStatKey, int, None, Rank, RankProgress, TotalWin, TotalLose, TotalAbandon, TotalFinish,
     TotalWinStreak, TotalLoseStreak, TotalAbandonStreak, TotalActions, TotalTurns, TotalGameTime, UNUSED1,
     GameProgress, ThronesAscended, BanesVanquished, SpiritStonesCollected, BecomeCorrupt,
     KingsGuardsMurdered, HeroesDefeatedInBattle, KingsSlainInBattle, DeathsByKingInBattle, WinsWithRot,
     WinsWithPrestige, WinsWithSpiritStones, WinsWithCombat, GamesCompleted, UniqueHeroGamesCompleted,
     WinsWithClanBandit, WinsWithClanBear, WinsWithClanRabbit, WinsWithClanRat, WinsWithClanWolf,
     GamesCompletedWithClanBandit, GamesCompletedWithClanBear, GamesCompletedWithClanRabbit,
     GamesCompletedWithClanRat, GamesCompletedWithClanWolf, GamesCompletedWithHeroBandit01,
     GamesCompletedWithHeroBandit02, GamesCompletedWithHeroBandit03, GamesCompletedWithHeroBandit04,
     GamesCompletedWithHeroBear01, GamesCompletedWithHeroBear02, GamesCompletedWithHeroBear03,
     GamesCompletedWithHeroRabbit01, GamesCompletedWithHeroRabbit02, GamesCompletedWithHeroRabbit03,
     GamesCompletedWithHeroRat01, GamesCompletedWithHeroRat02, GamesCompletedWithHeroRat03,
     GamesCompletedWithHeroWolf01, GamesCompletedWithHeroWolf02, GamesCompletedWithHeroWolf03,
     TotalFinishPublic, GamesCompletedWithHeroWolf04, GamesCompletedWithHeroBear04,
     GamesCompletedWithHeroRabbit04, GamesCompletedWithHeroRat04, UNUSED2, UNUSED3, UNUSED4, UNUSED5,
     UserLanguage, TotalWinPublic, UniqueClanRotVictories, UniqueClanSpiritStoneVictories,
     SpiritStoneVictoriesWithClanBandit, SpiritStoneVictoriesWithClanBear, SpiritStoneVictoriesWithClanRabbit,
     SpiritStoneVictoriesWithClanRat, SpiritStoneVictoriesWithClanWolf, RotVictoriesWithClanBandit,
     RotVictoriesWithClanBear, RotVictoriesWithClanRabbit, RotVictoriesWithClanRat, RotVictoriesWithClanWolf)

ENUM(LeaderboardKey, int, Rank, RankDecimal, Win, Lose, Abandon, Finish, WinStreak, LoseStreak, AbandonStreak)

}  // namespace Veskaran::VantleCommon
