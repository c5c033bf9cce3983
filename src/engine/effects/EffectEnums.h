#pragma once

#include "common/core/Enum.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// What a lasting effect does.
ENUM(PersistentEffectType, int, None, SimpleEffect, StatTickEffect, StatStealEffect, DrawCardEffect,
     AdjacentCreaturesApplyStatus, AutoMatchPerils, BonusExplode, BonusSettlements, CardCostEffect,
     CardRangeEffect, ChangeCardSymbols, ChangeCombatStat, ChangeStatChange, CharacterStats, DiceBuff,
     DiceResolution, EnemyPenalty, ExploreTable, KeepUnequippedCards, NegateHarmfulTileEffects,
     OpponentSpecialStatusEndTurnEffect, PreCombatOpponentEffect, QuestBonus, RerollOpponentMissedDice,
     ScoutedTiles, SpecialStatus, SpellCardBurnedEffect, TileEntryCost, PactBounty, PactBorrowHighestStat,
     PactBreakStatusEffect)

// The flag that an effect of kind SimpleEffect grants; the rules it changes ask for it by name.
ENUM(SimplePersistentEffectType, int, None, NoExplodes, Berserker, Berserker_alt, BlockTile, BloodCasting,
     BountyImmunity, CombatPoison, CopyItem, DoctorBonus, DoubleAffinityBonus, FaceUpCardDrawCards,
     FailedPerilDamage, Fickle, FortifySettlements, Misleading, NeutralBanes, NeverRetreat, PersistentPeril,
     SettlementGoldBoost, BonusGoldAndPrestigeIncome, Squire, SwapWithKingsGuard, PoisonImmunity,
     SanctifiedWards, StealCardOnEvade, PactScoutTarget, PactStealthAgainstTarget, PactBuffPerils)

// What ends a lasting effect. StartOfTurn, EndOfTurn, EndOfRound and Dawn count down.
ENUM(StatusEffectExpiryType, int, None, StartOfTurn, EndOfTurn, EndOfRound, Unequip, UNUSED, EnterTile,
     UNUSED2, SettlementTerrorized, BreakStealth, Dawn, PactMemberDies, AttackPactMember)

// The moments at which a StatTickEffect changes stats.
ENUM(StatTickPersistentEffectType, int, None, AfterCombatEffect, AfterCombatOpponentSurvivedEffect,
     AfterExploreEffect, CombatWoundInflictedEffect, DawnEffect, DeathEffect, DuskEffect, EnterTileEffect,
     EscapePerilEffect, ExcessActionPointEffect, KillCombatEffect, KilledCombatOpponentEffect, OverkillEffect,
     SpellCardBurnedEffect, StartOfTurnEffect, SurvivedCombatOpponentEffect)

ENUM(StatStealPersistentEffectType, int, None, CombatWoundInflictedStealEffect, SettlementCapturedStealEffect)
ENUM(DrawCardPersistentEffectType, int, None, SettlementUnterrorisedEffect, SpellPerilPlayedEffect)

// The situations in which an effect is active; a creature is in exactly one of Combat, Perils and World.
ENUM(StatusEffectContext, int, None, Combat, Perils, CombatAndPerils, World, CombatAndWorld, PerilsAndWorld,
     All)
ENUM_FLAGS(StatusEffectContext)

ENUM(StatusEffectCombatRole, int, None, Attacking, Defending, All)
ENUM_FLAGS(StatusEffectCombatRole)

// The named behaviours that an effect's configuration may choose, family by family.
ENUM(StatusEffectAdditionalActiveRequirementType, int, None, NoBounty, ScoutedTarget, StatThreshold,
     AtLeastOneLockedDie, HasBounty, ClanAffinityActive)
ENUM(StatusEffectCreatureStatsDelegateType, int, None, DiamondSignet, LordsScepter, MasqueradeMask, Alchemist,
     SerendibiteSignet)
ENUM(StatusEffectDiceBuffDelegateType, int, None, Blacksmith, WarHorn, Butcher, StreetQueen)
ENUM(StatusEffectScoutedTilesDelegateType, int, None, CapturedSettlements, OwnedPerils, WoundedHeroes)
ENUM(StatusEffectPreCombatOpponentEffectDelegateType, int, None, RiverHeroPower)
ENUM(StatusEffectKeepUnequippedCardEffectDelegateType, int, None, KeepItemsAndTreasures)
ENUM(StatusEffectChangeSymbolResolutionDelegateType, int, None, RoyalShield, BurnedSwordsPierce,
     BurnedSunsAlwaysHit, BurnedMoonsAlwaysHit, KingsArmour, BurnedShieldsReflect)
ENUM(StatusEffectChangeCardCostDelegateType, int, None, ReduceSpellsBy1, CapturedSettlementTrickeryDiscount,
     UnequippedCardsAreFree, SpellDiscountLinkedForests, FirstTrickeryCardEachTurn1GoldDiscount)
ENUM(StatusEffectCardInRangeDelegateType, int, None, AllSameTileTypeInRange)
ENUM(StatusEffectChangeCombatStatDelegateType, int, None, UseSpiritAgainstCorruptedCreatures)
ENUM(StatusEffectBonusExplodeDelegateType, int, None, BurnedSpells)

// The named conditions of a creature. Max counts them.
ENUM(SpecialStatusType, int, None = -1, Stealth, Evade, Scout, Infected, Corrupted, HigherGround, Bounty,
     Poisoned, Scarcasting, QuestVision, SpiritWalker, Intimidated, Cannoneer, StreetQueen, CauldronCrone,
     Max)

ENUM(BountyLevel, int, None, Wanted, Fugitive, Traitor)

// When a pact takes effect.
ENUM(PactEffectTime, int, None, StartOfTurn, Dawn, OnBreak, OnPactMemberCombatKill)

}  // namespace Veskaran::QuorvelEngine
