/*
 * Keeps the books on one creature's dice during a roll and builds the resolvers that interpret
 * them. Dice wait in the unrolled count, may be set aside for burning, and move to the rolling
 * count when DiceRolled reports a throw. Results go to the resolver until the roll is finished,
 * and explosions add pending dice that are thrown in turn. Where the game uses an explode pool,
 * that pool limits both the earning and the throwing of such dice.
 */
#include "engine/combat/BaseDiceRollConfig.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilsDiceRollResolver.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Far more dice than any roll earns that comes to an end by itself.
constexpr int MaxEarnedDice = 200;

}  // namespace

// Takes over the resolver but only points to the creature, which may be null.
BaseDiceRollConfig::BaseDiceRollConfig(QuorvelEngine::BaseCreature* creature,
                                       std::unique_ptr<DiceRollResolver> rollResolver)
    : _baseCreature(creature), _rollResolver(std::move(rollResolver)) {}

// Defined here, where the resolver's type is complete, as unique_ptr needs that to delete it.
BaseDiceRollConfig::~BaseDiceRollConfig() = default;

std::unique_ptr<DiceRollResolver> BaseDiceRollConfig::CreateCombatResolver(
    const QuorvelEngine::BaseCreature* creature, CombatConfig* fighter, PhaseType phase) {
    // The role and the phase decide which of the creature's explodes and limited resolutions
    // count, so a resolver serves the phase it was made for.
    const auto situation = StatusEffectSituation::InCombat(fighter->CombatRole(), phase);
    const bool isPoisonGranted = creature->StatusEffectManager()->DoesGrantSimplePersistentEffect(
        SimplePersistentEffectType::CombatPoison);
    SymbolResolver symbolResolver(creature->GetExplodes(situation), creature->GetLimitedExplodes(situation),
                                  creature->GetLimitedResolutions(situation), isPoisonGranted);
    // Limited miss resolutions go to the roll resolver itself, not into the symbol resolver like
    // the others.
    return std::make_unique<DiceRollResolver>(creature, fighter, phase, std::move(symbolResolver),
                                              creature->GetLimitedMissResolutions(situation));
}

std::unique_ptr<DiceRollResolver> BaseDiceRollConfig::CreatePerilsResolver(
    const QuorvelEngine::BaseCreature* creature, PerilChallenge* perilChallenge, PhaseType phase) {
    const auto situation = StatusEffectSituation::InPerils(phase);
    // A peril roll is given explodes only: no limited resolutions, poison or miss resolutions as
    // in combat.
    SymbolResolver symbolResolver(creature->GetExplodes(situation), creature->GetLimitedExplodes(situation));
    return std::make_unique<PerilsDiceRollResolver>(creature, perilChallenge, phase,
                                                    std::move(symbolResolver));
}

// The progress of the roll.

bool BaseDiceRollConfig::IsFinished() const {
    // The resolver can end the roll early, with dice still unresolved.
    return UnresolvedCount() <= 0 || _rollResolver->OverrideFinished();
}

// Dice in the unrolled count are left out, but those reserved for burning are counted.
bool BaseDiceRollConfig::CouldHaveExplodes() const {
    return _rollingCount > 0 || _reservedForBurningCount > 0 || _pendingExplodeCount > 0;
}

bool BaseDiceRollConfig::NeedsExplodeRoll() const {
    // With the explode pool in use, a pending die also needs one left in the pool.
    return _readyToExplode && _pendingExplodeCount > 0 &&
           (!BaseGame::Instance()->ExplodePoolEnabled() || _explodePoolCount > 0);
}

// Holds for the King alone, in combat, while he has unrolled dice and his opponent's roll is
// finished. An opponent without a current roll doesn't count as finished.
bool BaseDiceRollConfig::NeedsReroll() const {
    const CombatConfig* fighter = _rollResolver->CombatConfig();
    if (!fighter || !_baseCreature || _baseCreature != BaseGame::Instance()->King() || _unrolledCount == 0)
        return false;
    const BaseDiceRollConfig* opponentDice = fighter->Opponent()->CurrentBaseDiceRollConfig();
    return opponentDice && opponentDice->IsFinished();
}

// Hands out the preset results in their order and uses each one once.
std::optional<DiceSymbol> BaseDiceRollConfig::TakePresetRollResult() {
    if (_presetRollResults.empty()) return std::nullopt;
    const DiceSymbol symbol = _presetRollResults.front();
    _presetRollResults.erase(_presetRollResults.begin());
    return symbol;
}

// Building the pool.

void BaseDiceRollConfig::BeginApplyCard(Card*, QuorvelEngine::BaseCreature*, CombatantType) {}
void BaseDiceRollConfig::BeginApplyLoadoutItem(const LoadoutItem*, QuorvelEngine::BaseCreature*,
                                               CombatantType) {}
void BaseDiceRollConfig::BeginApplySpecialStatus(SpecialStatus*, CombatantType) {}

void BaseDiceRollConfig::AddDice(DiceSource, CombatantType, int count) {
    // A negative count adds nothing; dice are taken away through RemoveDice.
    _unrolledCount += std::max(count, 0);
}

// The more rotten fighter gains as many dice as the other has Rot.
void BaseDiceRollConfig::AddRotDice(CombatantType sourceCombatant, int primaryCombatantRot,
                                    int secondaryCombatantRot) {
    // Who is the more rotten isn't tested here; the caller says so by sourceCombatant. With 1 Rot
    // on the primary and 4 on the secondary fighter, SecondaryCombatant adds 1 die.
    AddDice(
        DiceSource::Rot, sourceCombatant,
        sourceCombatant == CombatantType::SecondaryCombatant ? primaryCombatantRot : secondaryCombatantRot);
}

int BaseDiceRollConfig::RemoveDice(DiceSource, CombatantType, int count) {
    // Takes no more than there are: of 3 unrolled dice, a count of 5 removes 3, and 3 is returned.
    // The inner max matters because Launch can leave the count below zero, and clamp requires an
    // upper bound that isn't under the lower one.
    const int removed = std::clamp(count, 0, std::max(_unrolledCount, 0));
    _unrolledCount -= removed;
    return removed;
}

// Fills the pool only. It makes no die pending and has no influence while the pool isn't in use.
void BaseDiceRollConfig::AddExplodeDice(DiceSource, CombatantType, int count) {
    _explodePoolCount += std::max(count, 0);
}

// Locked dice come with their symbols and are resolved directly, without passing through the
// unrolled or rolling counts.
std::vector<SymbolResolutionData> BaseDiceRollConfig::LockDice(const std::vector<DiceSymbol>& symbols) {
    std::vector<SymbolResolutionData> dice;
    for (const DiceSymbol symbol : symbols)
        dice.push_back(_rollResolver->ResolveSymbol(symbol, RollResolveType::Locked));
    return RecordLockedDice(std::move(dice));
}

std::vector<SymbolResolutionData> BaseDiceRollConfig::LockDice(
    const std::vector<DiceResolution>& resolutions) {
    std::vector<SymbolResolutionData> dice;
    // A resolution for which the resolver yields no data adds no die, so the result can be shorter
    // than the input.
    for (const DiceResolution resolution : resolutions)
        if (const auto data = _rollResolver->ResolveFromLockedResolution(resolution)) dice.push_back(*data);
    return RecordLockedDice(std::move(dice));
}

std::vector<SymbolResolutionData> BaseDiceRollConfig::RecordLockedDice(
    std::vector<SymbolResolutionData> dice) {
    for (const SymbolResolutionData& data : dice) {
        // The symbol is noted even if the roll is already finished, in which case the next call
        // pushes nothing to the resolver.
        _extraLockedDice.push_back(data.Symbol);
        CompleteDieResolution(data);
    }
    return dice;
}

// Rolling and resolving.

void BaseDiceRollConfig::ReserveDieForBurning() {
    // The die only changes from one count to the other, so ReleaseReservedDie can undo this
    // exactly. With no unrolled die left, nothing happens.
    if (_unrolledCount < 1) return;
    --_unrolledCount;
    ++_reservedForBurningCount;
}

void BaseDiceRollConfig::ReleaseReservedDie() {
    if (_reservedForBurningCount < 1) return;
    --_reservedForBurningCount;
    ++_unrolledCount;
}

int BaseDiceRollConfig::EarnDice(int count) {
    // The limit covers all the dice earned so far. With 198 earned, a request for 5 yields 2, and
    // later requests yield none, which brings an endless chain of explosions to a stop.
    const int taken = std::min(count, MaxEarnedDice - _earnedCount);
    _earnedCount += taken;
    return taken;
}

void BaseDiceRollConfig::DiceRolled(int count, bool explodeDie) {
    _isLaunchPending = false;
    if (explodeDie) {
        // An exploded die is paid for twice when the pool is in use: once from the pending dice
        // and once from the pool.
        Launch(_pendingExplodeCount, count, "PendingExplodeCount");
        if (BaseGame::Instance()->ExplodePoolEnabled()) Launch(_explodePoolCount, count, "ExplodePoolCount");
    } else {
        _diceLaunched = true;
        Launch(_unrolledCount, count, "UnrolledCount");
    }
    // Raised only after Launch, so that a warning shows how many dice were rolling before this
    // throw.
    _rollingCount += count;
}

void BaseDiceRollConfig::Launch(int& waitingCount, int count, std::string_view countName) const {
    // The count is changed in the caller's field. Falling below zero is logged but not corrected,
    // so readers of these counts must cope with negative numbers.
    waitingCount -= count;
    if (waitingCount < 0)
        Log::Warn(LogTag::Dice, "DiceRollConfig[{0}] DiceRolled - {1} == {2} (while RollingCount == {3})",
                  OwnerName(), countName, waitingCount, _rollingCount);
}

void BaseDiceRollConfig::CompleteDieResolution(const SymbolResolutionData& data) {
    // A result that arrives after the roll has finished is dropped.
    if (!IsFinished()) _rollResolver->PushResolution(data);
}

void BaseDiceRollConfig::ResolveExplodes(const SymbolResolutionData& data) {
    int earned = _rollResolver->ResolveExplode(data);
    if (BaseGame::Instance()->ExplodePoolEnabled())
        earned = std::clamp(_explodePoolCount - _pendingExplodeCount, 0, earned);
    // EarnDice may cut the number further, so add what it returns and not what was asked for.
    _pendingExplodeCount += EarnDice(earned);
}

std::string BaseDiceRollConfig::OwnerName() const {
    // Lets the log texts be written for a roll without a creature.
    return _baseCreature ? _baseCreature->AssetIdString() : "";
}

std::string BaseDiceRollConfig::ToString() const {
    std::string text = Common::Format(
        "[DiceRollConfig[{0}]: UnrolledCount:{1}, PendingExplodeCount:{2}, ReservedForBurningCount:{3}, "
        "RollingCount:{4}; Total Unresolved:{5}",
        OwnerName(), _unrolledCount, _pendingExplodeCount, _reservedForBurningCount, _rollingCount,
        UnresolvedCount());
    if (!_extraLockedDice.empty()) text += " ExtraLockedDice:";
    for (const DiceSymbol symbol : _extraLockedDice) text += Common::Format("{0},", symbol);
    return text + "]";
}

}  // namespace Veskaran::QuorvelEngine
