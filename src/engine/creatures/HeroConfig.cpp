/*
 * Looks up a deck's card limit by symbol and adds a gameplay modifier to a hero's starting values,
 * besides listing the fields that are saved.
 */
#include "engine/creatures/HeroConfig.h"

#include "engine/combat/DiceSymbol.h"
#include "engine/core/GameplayModifiers.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(HeroConfig, AssetId, StatsConfig, Prestige, Spirit, Wits, InitialGold, Gender, ClanAssetId,
              InitialSpiritStones, HeroPowerLoadoutItem, OverrideClanBonusLoadoutItemAssetId,
              WinnerCrownPosition)
SAVED_MEMBERS(HeroDeckConfig, Sword, Shield, Sun, Moon, Wyld, Rot)
SAVED_MEMBERS(ClanConfig, AssetId, AssetIdString, BonusLoadoutItemAssetId)

int HeroDeckConfig::SymbolToValue(DiceSymbol symbol) const {
    switch (symbol) {
        case DiceSymbol::Rot: return Rot;
        case DiceSymbol::Shield: return Shield;
        case DiceSymbol::Moon: return Moon;
        case DiceSymbol::Sun: return Sun;
        case DiceSymbol::Sword: return Sword;
        case DiceSymbol::WyldTree: return Wyld;
        // 0 is a real limit, that of a symbol the deck may not hold, so it cannot stand for an
        // unknown one.
        default: return -1;
    }
}

void HeroConfig::AddGameplayModifierChanges(const GameplayModifierCreatureConfigEngineData& modifier) {
    // The amounts are added, not set, so a modifier applied twice counts twice: Wits 3 with -1
    // becomes 2, then 1.
    StatsConfig.AddGameplayModifierChanges(modifier);
    Wits += modifier.Wits;
    Spirit += modifier.Spirit;
    Prestige += modifier.Prestige;
}

}  // namespace Veskaran::QuorvelEngine
