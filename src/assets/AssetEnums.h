#pragma once

#include "common/core/Enum.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

// Cards.
ENUM(CardRarity, int, Unique, Rare, Uncommon, Common)
ENUM(CardAnimationScrollMode, int, None, Linear, Sine)
ENUM(CardAnimationScrollLayer, int, Background, Midground, Foreground)

// Creatures.
ENUM(CreatureWeaponSwapType, int, MeshRenderer, SkinnedMeshRenderer)
ENUM(WeaponTrailType, int, None, Strike, BattleCharge, HeroPower)

// Dice.
ENUM(DieParticleType, int, SettleRot, SettleShield, SettleMoon, SettleSun, SettleSword, SettleWyld,
     SettleStolen, SettlePierce, SettleReflect, SettlePoison, OutcomePierce, OutcomeReflectBlock,
     OutcomeReflectRetaliate, OutcomePoison, Trail, Collide, Count)
ENUM(DieStatEffectStatRange, int, None, Range, GreaterThanOrEqual, LessThanOrEqual)
ENUM(DieStatParticleEffectType, int, Always, Collision, Movement)

// Buffs.
ENUM(BuffType, int, None, SpecialStatus, LoadoutItem, CardType, ClanGrounds, Bounty, Pact)
ENUM(BuffToolTipTextDelegate, int, None, ClanBonusStreetQueen)

// The board.
ENUM(GameAudioTerrainType, int, None = -1, Plains, Forest, Mountains, Swamp, StoneCircle, Dungeon, Settlement,
     Palace, ClanCastle)
ENUM(TileHighlightType, int, None, Movement, Combat, Card)
ENUM(TileHighlightState, int, None, Valid, ValidSelected, Invalid)
ENUM(TileFlagSet, int, PerilsFlags, ScoutFlags, SettlementFlags, ClanCastleFlags, SecretEncounterFlags)
ENUM(TileVisualEffectTriggerType, int, CardEffect)
ENUM(TileVisualEffectType, int, UNUSED, TileModification)

// The inventory. The kinds of item stand in the catalogue of the back end.
ENUM(InventoryItemType, int, Bundle = 1, Generator, PlayTimeGenerator, Item, VirtualCurrency, Drop)
ENUM(InventoryItemRarity, int, None, Common, Uncommon, Rare, Epic, Legendary, Classic, Elite, Special,
     Celebratory)
ENUM(InventoryBarrelItemType, int, None, Special, Regular)
ENUM(InventoryDisplayType, int, None, DiceSkin, Chest, Key, Coin, Badge, HeroSkinPiece, HeroSkin, GiftBarrel,
     ChestKey, VirtualCurrency, Hero, Amulet, Signet, Achievement, AchievementReward, Novella)
ENUM(StatTrackType, int, GiftBarrelsOpened)

ENUM(ShadowCascades, int, NoCascades, TwoCascades = 2, FourCascades = 4)

}  // namespace Veskaran::QuorvelEngine
