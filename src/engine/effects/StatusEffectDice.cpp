// What status effects do to pools of dice and to the results of dice.

#include <algorithm>

#include "engine/ai/NewAIConfig.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectDelegates.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Lets a count carry its sign: 2 adds two dice, -2 removes two, because RemoveDice is given the
// positive number. With 0 the pool isn't touched.
void ChangeDiceCount(BaseDiceRollConfig* diceConfig, DiceSource source, CombatantType sourceCombatant,
                     int count) {
    if (count > 0) diceConfig->AddDice(source, sourceCombatant, count);
    if (count < 0) diceConfig->RemoveDice(source, sourceCombatant, -count);
}

}  // namespace

// An empty buff counts as none. IsActive comes last, as it costs more than the other two tests.
bool StatusEffect::DoesHaveDiceBuff() const { return _diceBuff && !_diceBuff->IsEmpty() && IsActive(); }

// Sums the parts of the buff, each times its weight, without asking whether the effect is active.
// With one locked die weighing 1.5 and two extra dice weighing 2 each, the score is 5.5.
float StatusEffect::GetScore(const NewAIConfig& aiConfig) const {
    if (!_diceBuff) return 0;
    const StatusEffectDiceBuff& buff = *_diceBuff;
    float score = 0;
    for (const DiceSymbol symbol : buff.ExtraLockedDice) score += aiConfig.GetExtraLockedSymbolWeight(symbol);
    for (const DiceResolution resolution : buff.ExtraLockedSpecialResolutions)
        score += aiConfig.GetExtraLockedResolutionWeight(resolution);
    score += float(buff.ExtraDiceCount) * aiConfig.GetExtraDiceCountWeight();
    score += float(buff.ExplodingDice.size()) * aiConfig.GetExplodingSymbolCountWeight();
    score += float(buff.LimitedExplodes.size()) * aiConfig.GetLimitedExplodesCountWeight();

    // An entry in uses stands for one use, so the length counts and the symbols in it don't.
    const auto addLimited = [&](const std::vector<DiceSymbolFlag>& uses, RollResolveType resolveType,
                                DiceResolution resolution) {
        score += float(uses.size()) * aiConfig.GetLimitedResolutionWeight(resolveType, resolution);
    };
    addLimited(buff.LimitedRollPierces, RollResolveType::Rolled, DiceResolution::Pierce);
    addLimited(buff.LimitedBurnPierces, RollResolveType::Burned, DiceResolution::Pierce);
    addLimited(buff.LimitedRollReflects, RollResolveType::Rolled, DiceResolution::Reflect);
    addLimited(buff.LimitedBurnReflects, RollResolveType::Burned, DiceResolution::Reflect);
    return score;
}

// The exploding, piercing and reflecting symbols of a dice buff aren't added here: the pool's resolver asks
// the creature for them.
void StatusEffect::ApplyDiceBuffToDiceConfig(BaseDiceRollConfig* diceConfig,
                                             CombatantType sourceCombatant) const {
    // Needs a _diceBuff; both calls are guarded by DoesHaveDiceBuff, which also makes sure that
    // the effect is active.
    ChangeDiceCount(diceConfig, DiceSource(), sourceCombatant, _diceBuff->ExtraDiceCount);
    if (!_diceBuff->ExtraLockedDice.empty())
        diceConfig->AddExtraLockedDice(DiceSource(), _diceBuff->ExtraLockedDice);
    if (!_diceBuff->ExtraLockedSpecialResolutions.empty())
        diceConfig->AddExtraLockedResolutions(DiceSource(), _diceBuff->ExtraLockedSpecialResolutions);
}

void StatusEffect::AnnounceSource(BaseDiceRollConfig* diceConfig, CombatantType sourceCombatant) {
    // A card is announced with the creature it came from, a loadout item with the creature it
    // affects. An effect with both counts as a card's, and one with neither announces nothing.
    // Callers do this before they add dice.
    if (_card)
        diceConfig->BeginApplyCard(_card, _sourceBaseCreature, sourceCombatant);
    else if (_loadoutItem)
        diceConfig->BeginApplyLoadoutItem(_loadoutItem, _affectedBaseCreature, sourceCombatant);
}

void StatusEffect::BeginApplyToDiceConfig(BaseDiceRollConfig* diceConfig, CreatureStatsType stat,
                                          CombatantType sourceCombatant) {
    AnnounceSource(diceConfig, sourceCombatant);
    if (DoesHaveDiceBuff()) ApplyDiceBuffToDiceConfig(diceConfig, sourceCombatant);
    if (SimpleEffectType() == SimplePersistentEffectType::DoubleAffinityBonus && diceConfig->BaseCreature()) {
        // Applies the bonus of the pool's own creature from here, on top of what the bonus effect
        // adds when it's applied itself. AnnounceSource isn't called for the bonus, so this effect
        // stays the announced source.
        StatusEffect* bonus = diceConfig->BaseCreature()->DayNightBonusStatusEffect();
        if (bonus && bonus->DoesHaveDiceBuff()) bonus->ApplyDiceBuffToDiceConfig(diceConfig, sourceCombatant);
    }
    // Outside encounters too, such changes are part of the creature's stats already.
    if (HasAny(Context(), StatusEffectContext::World)) return;
    // Either getter gives 0 unless the effect has its type and is active, so other kinds change
    // nothing here. An EnemyPenalty of -1 on the stat takes one die out of the pool.
    const int change =
        Type() == PersistentEffectType::EnemyPenalty ? GetEnemyStatChange(stat) : GetSelfStatChange(stat);
    ChangeDiceCount(diceConfig, DiceSource(), sourceCombatant, change);
    if (Type() == PersistentEffectType::ChangeCardSymbols) ChangeSymbolsInHand();
}

void StatusEffect::ChangeSymbolsInHand() {
    const BaseHero* hero = _affectedBaseCreature ? _affectedBaseCreature->BaseHero() : nullptr;
    // ChangeSymbolTemporarily works on the cards themselves, so the hand of a simulated player is
    // left alone.
    if (!hero || !hero->BasePlayer() || hero->BasePlayer()->IsSim()) return;
    for (QuorvelEngine::Card* card : hero->BasePlayer()->Cards())
        if (const DiceSymbol* symbol = FindSymbolChange(card->Symbol()))
            card->ChangeSymbolTemporarily(*symbol);
}

// BeginAutoMatchPerils uses the same number without checking that the effect is active, so a count
// of 0 here means that it mustn't be called.
int StatusEffect::GetAutoMatchPerilCount() const {
    return IsActiveOfType(PersistentEffectType::AutoMatchPerils) ? _config.AutoPerilMatchCount : 0;
}

void StatusEffect::BeginAutoMatchPerils(BaseDiceRollConfig* diceConfig, PerilChallenge* perilChallenge) {
    AnnounceSource(diceConfig, CombatantType::PrimaryCombatant);
    const std::vector<PerilChallenge::PerilDieSlot>& slots = perilChallenge->DieSlots();
    const std::vector<DiceSymbol>& symbols = perilChallenge->Peril()->PerilSymbols();
    std::vector<DiceSymbol> matched;
    // Slot and symbol with the same index belong together, and the shorter list sets the end. With
    // a count of 1 and slots done, open, open for Sword, Moon, Sun, only Moon is matched.
    for (size_t i = 0; i < std::min(slots.size(), symbols.size()); ++i)
        if (int(matched.size()) < _config.AutoPerilMatchCount &&
            slots[i] == PerilChallenge::PerilDieSlot::Unfulfilled)
            matched.push_back(symbols[i]);
    // The slots themselves stay as they are; the match is made by locked dice with the missing
    // symbols.
    if (!matched.empty()) diceConfig->AddExtraLockedDice(DiceSource(), matched);
}

// Answers that the resolver of a pool asks for in advance, for the phase and the situation of its encounter.

bool StatusEffect::IsDiceBuffActive(StatusEffectSituation situation) const {
    if (!_diceBuff || _diceBuff->IsEmpty()) return false;
    // The situation is a copy, so moving it to the effect's own tile leaves the caller's
    // untouched, while the other details still come from the caller.
    situation.MoveTo(CurrentTile());
    return IsActive(situation);
}

std::vector<DiceSymbol> StatusEffect::GetExplodes(const StatusEffectSituation& situation) const {
    if (!IsDiceBuffActive(situation)) return {};
    return _diceBuff->ExplodingDice;
}

std::vector<DiceSymbol> StatusEffect::GetLimitedExplodes(const StatusEffectSituation& situation) const {
    if (!IsDiceBuffActive(situation)) return {};
    return _diceBuff->LimitedExplodes;
}

std::vector<DiceSymbolFlag> StatusEffect::GetLimitedResolutions(
    RollResolveType resolveType, DiceResolution resolution, const StatusEffectSituation& situation) const {
    const bool isRolled = resolveType == RollResolveType::Rolled;
    // Limited resolutions exist for rolled and burned dice alone; other kinds are turned away
    // before the dearer question whether the buff is active.
    if ((!isRolled && resolveType != RollResolveType::Burned) || !IsDiceBuffActive(situation)) return {};
    if (resolution == DiceResolution::Pierce)
        return isRolled ? _diceBuff->LimitedRollPierces : _diceBuff->LimitedBurnPierces;
    if (resolution == DiceResolution::Reflect)
        return isRolled ? _diceBuff->LimitedRollReflects : _diceBuff->LimitedBurnReflects;
    return {};
}

std::vector<DiceSymbolFlag> StatusEffect::GetLimitedMissResolutions(
    RollResolveType resolveType, DiceResolution resolution, const StatusEffectSituation& situation) const {
    // Uses that turn a miss are listed for rolled dice alone, so a burned die gets none.
    if (resolveType != RollResolveType::Rolled || !IsDiceBuffActive(situation)) return {};
    if (resolution == DiceResolution::Block) return _diceBuff->LimitedRollMissBlocks;
    if (resolution == DiceResolution::Reflect) return _diceBuff->LimitedRollMissReflects;
    return {};
}

// While dice resolve.

void StatusEffect::ChangeSymbolResolution(DiceResolution& resolution, DiceSymbol symbol,
                                          RollResolveType resolveType) {
    if (IsActiveOfType(PersistentEffectType::DiceResolution))
        StatusEffectDelegates::ChangeSymbolResolution(_config.ChangeSymbolResolutionDelegateType, resolution,
                                                      symbol, resolveType);
}

void StatusEffect::ChangeOpponentSymbolResolution(DiceResolution& resolution, DiceSymbol,
                                                  RollResolveType resolveType) {
    // Only rolled misses can be stolen; a burned miss stays a miss. The symbol doesn't matter, so
    // the parameter has no name.
    if (resolution == DiceResolution::Miss && resolveType == RollResolveType::Rolled &&
        IsActiveOfType(PersistentEffectType::RerollOpponentMissedDice))
        resolution = DiceResolution::Stolen;
}

bool StatusEffect::ResolveBonusExplode(CardType burnedCardType) const {
    if (!IsActiveOfType(PersistentEffectType::BonusExplode)) return false;
    // May be null, for a configuration that names no behaviour; then there is no bonus.
    auto* grantsExplode = StatusEffectDelegates::Find(_config.BonusExplodeDelegateType);
    return grantsExplode && grantsExplode(burnedCardType);
}

}  // namespace Veskaran::QuorvelEngine
