/*
 * Decides from an effect's type, and where needed its subtype, whether it matters in a fight or in
 * a peril. Each of the two public functions first handles the types whose answer differs between
 * the encounters or depends on a subtype. What remains goes to one shared list of types that are
 * of no use in either. The functions keep no state and read only the effect passed in.
 */
#include "assets/EffectRelevance.h"

#include <algorithm>

#include "engine/effects/StatusEffectConfig.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Lists the exceptions, so a new effect type counts as useful in both encounters until it is added
// here.
bool IsOfUseInAnyEncounter(PersistentEffectType type) {
    using enum PersistentEffectType;
    switch (type) {
        case DrawCardEffect:
        case BonusSettlements:
        case CardCostEffect:
        case CardRangeEffect:
        case ChangeStatChange:
        case ExploreTable:
        case KeepUnequippedCards:
        case NegateHarmfulTileEffects:
        case OpponentSpecialStatusEndTurnEffect:
        case QuestBonus:
        case ScoutedTiles:
        case TileEntryCost: return false;
        default: return true;
    }
}

// Also a list of exceptions: an event that isn't named counts for fights. DeathEffect thus counts
// here and in perils, EscapePerilEffect only in perils.
bool ComesOfAFight(StatTickPersistentEffectType event) {
    using enum StatTickPersistentEffectType;
    switch (event) {
        case AfterExploreEffect:
        case DawnEffect:
        case DuskEffect:
        case EnterTileEffect:
        case EscapePerilEffect:
        case ExcessActionPointEffect:
        case StartOfTurnEffect: return false;
        default: return true;
    }
}

// The reverse of the test for fights: an event must be named here to count.
bool ComesOfAPeril(StatTickPersistentEffectType event) {
    using enum StatTickPersistentEffectType;
    return event == EscapePerilEffect || event == DeathEffect || event == SpellCardBurnedEffect;
}

// Simple effects must be named to count. The list for perils is a subset of this one, with three
// of its entries.
bool ChangesAFight(SimplePersistentEffectType type) {
    using enum SimplePersistentEffectType;
    switch (type) {
        case NoExplodes:
        case Berserker:
        case Berserker_alt:
        case CombatPoison:
        case CopyItem:
        case DoubleAffinityBonus:
        case NeverRetreat:
        case Squire:
        case StealCardOnEvade: return true;
        default: return false;
    }
}

bool ChangesAPeril(SimplePersistentEffectType type) {
    using enum SimplePersistentEffectType;
    switch (type) {
        case NoExplodes:
        case DoubleAffinityBonus:
        case Squire: return true;
        default: return false;
    }
}

// A status counts unless it is listed.
bool ChangesAFight(SpecialStatusType status) {
    using enum SpecialStatusType;
    switch (status) {
        case Scout:
        case Poisoned:
        case QuestVision:
        case Cannoneer:
        case CauldronCrone: return false;
        default: return true;
    }
}

}  // namespace

bool IsOfUseInCombat(const StatusEffectConfig& effect) {
    using enum PersistentEffectType;
    switch (effect.Type) {
        case SimpleEffect: return ChangesAFight(effect.SimpleEffectType);
        case StatTickEffect: return ComesOfAFight(effect.StatTickEffectType);
        case StatStealEffect:
            return effect.StatStealEffectType ==
                   StatStealPersistentEffectType::CombatWoundInflictedStealEffect;
        case SpecialStatus:
            // One relevant status is enough: Scout with Poisoned gives false, but Scout with a
            // status that isn't listed gives true. An empty list gives false.
            return std::ranges::any_of(effect.SpecialStatusTypes,
                                       [](SpecialStatusType status) { return ChangesAFight(status); });
        // Has a case only here; for perils the same type reaches the default and counts.
        case AutoMatchPerils: return false;
        default: return IsOfUseInAnyEncounter(effect.Type);
    }
}

bool IsOfUseInPerils(const StatusEffectConfig& effect) {
    using enum PersistentEffectType;
    switch (effect.Type) {
        case SimpleEffect: return ChangesAPeril(effect.SimpleEffectType);
        case StatTickEffect: return ComesOfAPeril(effect.StatTickEffectType);
        case StatStealEffect:
        case ChangeCombatStat:
        case PreCombatOpponentEffect:
        case RerollOpponentMissedDice: return false;
        // A strengthened clan bonus counts in perils, too.
        case SpecialStatus:
            // The count serves as a yes or no, so an effect without this status is left out
            // whatever others it has.
            return std::ranges::count(effect.SpecialStatusTypes, SpecialStatusType::StreetQueen);
        default: return IsOfUseInAnyEncounter(effect.Type);
    }
}

}  // namespace Veskaran::QuorvelEngine
