#pragma once

#include "common/core/Enum.h"

// The enumerations of quests, the King, his guard and his declarations. Their values are authored, saved and
// sent.
namespace Veskaran::QuorvelEngine {

ENUM(QuestType, int, ClanQuest, Encounter, RotQuest, PrologueQuest, Merchant)
ENUM(QuestActionType, int, Test, Default, Unlockable, Count)  // Count is the number of types
ENUM(QuestTestRigType, int, None, Succeed, Fail)
ENUM(QuestRewardType, int, None, RandomCard, Stat, PalaceEntry, SpecificCard, FullHeal, LoadoutItem)
ENUM(QuestTestRewardType, int, Follower, Treasure, SpiritStone, Rot, PalaceEntry)
ENUM(QuestOutcomeTestResult, int, None, Failure, Success)
ENUM(QuestActionPrerequisiteType, int, None, EquippedCard)

ENUM(EncounterDisappearCondition, int, None = 0, AfterEncounter = 1, OnPhaseStart = 2, OnTerrorise = 4)
ENUM_FLAGS(EncounterDisappearCondition)
ENUM(EncounterAppearanceRequirementType, int, OnEnterTile, OnPhaseStart)
ENUM(EncounterAppearanceAdditionalRequirement, int, None, OneHealthLeft, AtLeastOneRot)

// Who chooses a declaration: the King himself, the prestige leader, or all players.
ENUM(KingsDecType, int, Invalid, Declaration, Double, Vote)
ENUM(PatrolType, int, World, Palace, PrologueAct1KillPlayer)

// What a declaration of the King does. KingsEffects has one entry for each in its tables.
ENUM(KingsDeclarationEffect, int, None, MagicOnSettlementCapture, PrestigeOnSettlementCapture, Tax2Gold,
     TributeOfSpirit, NoBattle, Night3Banes, ForRoyalEyesOnly, Tax1Item, RewardWeakest, SinisterRituals,
     Healthcare, Gain1Rot, Lose1Follower, KingsMercy, DishonouredDefender, LoseAllCards, Spawn4Banes,
     RotInspection, FugitivesUnleashed, MartialLaw, PerilsOnTileType, CivilUnrest, PalaceLockdown, WarMarch,
     FogOfWar, RoyalInquisition, SupremeCourt, TreasuryVisit, DesperateDefence, Desertion, LifeSupport,
     DarkArmy, PlayCardToAllNonPalacePerils, TotalFamine, PerilsAnywhere, RoyalChallenge, NightManeuvers,
     TheTollBellsSing, RotRain, PawsOfFate, KingsBounties, DarkestNight, TerrorAwakened, RottenChoir,
     RoyalPayoff, StatusEffectsOnTileType, GreenEyedMonsters, SovereignCityState, BurnAfterReading, WarDrums,
     DarkCurse)

// The titles that compare the players' deeds at the end of a match.
ENUM(AccoladeType, int, None, MostHeroesKilledInCombat, MostBanesKilledInCombat, AllQuestsCompleted,
     EquippedThreeOrMoreFollowers, EquippedThreeOrMoreTreasures, MostKingsGuardsKilledInCombat,
     MostSpellKills, MostTrickeryKills, MostSpellPerilsPlayed, MostTrickeryPerilsPlayed, MostGoldEarned,
     MoreThan4SettlementsHeldAtAnyPoint, MostSettlementsCaptured, MostTilesWalkedAcross, MostWoundsHealed,
     MostRotGained, MostRotGainedFromSpells, MostRotGivenToOthers, MostAPSpentInStealth, MostDeaths,
     NoHeroKills, ZeroDeaths, LeastGoldSpent, CooperativeCardsPlayedMoreThanTwice, NoSpellsCast,
     NoTrickeryCardsPlayed, Squire)

}  // namespace Veskaran::QuorvelEngine
