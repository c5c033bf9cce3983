/*
 * Changes a creature's dice pool through the base class, tallies the changes by source and
 * announces them to the views. While the pool is built, dice are added, removed or locked;
 * afterwards burning and rolling turn them into resolutions, which may set off explode dice. A
 * quick roll only picks symbols and sends them out as events, and the dice are counted when
 * ResolveDie receives the results. Steps that have a result to show carry a transaction, so that
 * what follows can wait for the views.
 */
#include "engine/combat/DiceRollConfig.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

using ConfigConfirmation = DiceRollConfig::ConfigConfirmation;
SAVED_MEMBERS(ConfigConfirmation, DicePile, LockedDice, RemovedDice, ExplodePoolDice)

DiceRollConfig::DiceRollConfig(QuorvelEngine::BaseCreature* creature,
                               std::unique_ptr<DiceRollResolver> rollResolver, bool isRollAuthority)
    : BaseDiceRollConfig(creature, std::move(rollResolver)), _isRollAuthority(isRollAuthority) {}

DiceRollConfig* DiceRollConfig::CreateCombatDiceConfig(QuorvelEngine::BaseCreature* creature,
                                                       CombatConfig* fighter, PhaseType phase,
                                                       bool isRollAuthority) {
    auto resolver = CreateCombatResolver(creature, fighter, phase);
    return BaseGame::Instance()->Objects().New<DiceRollConfig>(creature, std::move(resolver),
                                                               isRollAuthority);
}

DiceRollConfig* DiceRollConfig::CreatePerilsDiceConfig(PerilChallenge* perilChallenge,
                                                       QuorvelEngine::BaseCreature* creature, PhaseType phase,
                                                       bool isRollAuthority) {
    auto resolver = CreatePerilsResolver(creature, perilChallenge, phase);
    return BaseGame::Instance()->Objects().New<DiceRollConfig>(creature, std::move(resolver),
                                                               isRollAuthority);
}

QuorvelEngine::Creature* DiceRollConfig::Creature() const {
    // The cast is not checked, so a config of this class must be made for a Creature and not for
    // another kind of BaseCreature.
    return static_cast<QuorvelEngine::Creature*>(_baseCreature);
}

// Building the pool.

void DiceRollConfig::BeginApplyCard(Card* card, QuorvelEngine::BaseCreature* sourceCreature,
                                    CombatantType sourceCombatant) {
    Message::ApplyCard::Send(static_cast<QuorvelEngine::Creature*>(sourceCreature), card, sourceCombatant);
}

void DiceRollConfig::BeginApplyLoadoutItem(const LoadoutItem* loadoutItem,
                                           QuorvelEngine::BaseCreature* affectedCreature,
                                           CombatantType sourceCombatant) {
    Message::ApplyLoadoutItem::Send(static_cast<QuorvelEngine::Creature*>(affectedCreature), loadoutItem,
                                    sourceCombatant);
}

void DiceRollConfig::BeginApplySpecialStatus(SpecialStatus* specialStatus, CombatantType sourceCombatant) {
    Message::ApplySpecialStatus::Send(specialStatus, sourceCombatant);
}

void DiceRollConfig::AddDice(DiceSource source, CombatantType sourceCombatant, int count) {
    // A count of 0 or less leaves no trace: neither the tally nor the views hear of it.
    if (count < 1) return;
    // The base class goes first, so a listener that reads the config during the message finds the
    // dice already added.
    BaseDiceRollConfig::AddDice(source, sourceCombatant, count);
    _confirmation.DicePile[size_t(source)] += count;
    Message::AddDice::Send(this, sourceCombatant, source, count);
}

void DiceRollConfig::AddRotDice(CombatantType sourceCombatant, int primaryCombatantRot,
                                int secondaryCombatantRot) {
    // The two messages enclose the work of the base class, so listeners can tell that what is
    // announced between them belongs to Rot.
    Message::BeginApplyRot::Send(primaryCombatantRot, secondaryCombatantRot);
    BaseDiceRollConfig::AddRotDice(sourceCombatant, primaryCombatantRot, secondaryCombatantRot);
    Message::EndApplyRot::Send(primaryCombatantRot, secondaryCombatantRot);
}

int DiceRollConfig::RemoveDice(DiceSource source, CombatantType sourceCombatant, int count) {
    if (count < 1) return 0;
    const int removed = BaseDiceRollConfig::RemoveDice(source, sourceCombatant, count);
    // Counts what was really taken, not what was asked for. If 3 dice are asked for and the base
    // class takes 2, the tally grows by 2, and the message and the caller get 2 as well.
    _confirmation.RemovedDice[size_t(source)] += removed;
    Message::RemoveDice::Send(this, sourceCombatant, source, removed);
    return removed;
}

void DiceRollConfig::AddExplodeDice(DiceSource source, CombatantType sourceCombatant, int count) {
    if (count < 1) return;
    BaseDiceRollConfig::AddExplodeDice(source, sourceCombatant, count);
    _confirmation.ExplodePoolDice[size_t(source)] += count;
    Message::AddExplodeDice::Send(this, sourceCombatant, source, count);
}

void DiceRollConfig::AddExtraLockedDice(DiceSource source, const std::vector<DiceSymbol>& symbols) {
    AddLockedDice(source, LockDice(symbols));
}

void DiceRollConfig::AddExtraLockedResolutions(DiceSource source,
                                               const std::vector<DiceResolution>& lockedResolutions) {
    AddLockedDice(source, LockDice(lockedResolutions));
}

// The explode dice of locked dice wait until these have been shown.
void DiceRollConfig::AddLockedDice(DiceSource source, const std::vector<SymbolResolutionData>& resolutions) {
    // Without resolutions there is nothing to show, so no transaction is started.
    if (resolutions.empty()) return;
    _confirmation.LockedDice[size_t(source)] += int(resolutions.size());

    // The lambda holds its own copy of the resolutions, because the parameter is a reference that
    // may be gone by the time the transaction completes. It also holds this, so the config must
    // still exist then.
    const auto shown = SimpleTransaction::Create([this, resolutions] {
        for (const SymbolResolutionData& data : resolutions) ResolveExplodes(data);
    });
    Message::ResolveExtraLockedDice::Send(this, source, resolutions, shown);
    CompleteUnlessAccepted(shown);
}

// Burning a card instead of rolling a die.

void DiceRollConfig::ReserveDieForBurning() {
    // Only a die that has not been rolled can be set aside. The invalid id says that no particular
    // die was chosen.
    if (_unrolledCount < 1) return;
    BaseDiceRollConfig::ReserveDieForBurning();
    Message::ReserveDieForBurning::Send(Creature(), InstanceId::Invalid);
}

void DiceRollConfig::ResolveBurnDie(Card* card) {
    if (UnresolvedCount() < 1) return;
    const SymbolResolutionData data =
        _rollResolver->ResolveSymbol(card->Symbol(), RollResolveType::Burned, card->Type());
    CompleteDieResolution(data);
    // A reserved die is used up before an unrolled one, and only one count goes down for each
    // card. With 1 reserved and 3 unrolled, the first burn leaves 0 and 3, the second 0 and 2. If
    // both are 0 the result has already been taken in and stays.
    if (_reservedForBurningCount > 0)
        --_reservedForBurningCount;
    else if (_unrolledCount > 0)
        --_unrolledCount;
    else
        Log::Warn(LogTag::Dice,
                  "ResolveBurnDie[{0}] - can't resolve burn die for card: {1} because "
                  "_reservedForBurningCount <= 0 and _unrolledCount <= 0",
                  OwnerName(), card);
    // The explodes follow at once here; only those of locked dice wait for their transaction.
    ResolveExplodes(data);
    // Tested after the counts have changed, and sent also when the burnt die was a reserved one
    // and no unrolled die was left before.
    if (_unrolledCount == 0) Message::BurnResolvedLastUnrolledDie::Send(Creature());

    const auto shown = SimpleTransaction::Create();
    Message::ResolveBurnDie::Send(Creature(), data, shown);
    CompleteUnlessAccepted(shown);
}

// Rolling.

void DiceRollConfig::ResolveDie(InstanceId dieInstanceId, bool, DiceSymbol symbol,
                                TransactionPtr dieResolvedTransaction) {
    const SymbolResolutionData data = _rollResolver->ResolveSymbol(symbol, RollResolveType::Rolled);
    CompleteDieResolution(data);
    // The die should have been counted as rolling before its result arrives. If it was not, the
    // warning is logged but the result still counts, and the count stays at 0 or above.
    if (_rollingCount > 0)
        --_rollingCount;
    else
        Log::Warn(LogTag::Dice,
                  "DiceRollConfig[{0}] ResolveDie - dice count error for die: {1} because _rollingCount == "
                  "{2} (note: _unrolledCount == {3} and _reservedForBurningCount == {4})",
                  OwnerName(), symbol, _rollingCount, _unrolledCount, _reservedForBurningCount);
    ResolveExplodes(data);
    Message::ResolveDie::Send(Creature(), dieInstanceId, data, dieResolvedTransaction);
    CompleteUnlessAccepted(dieResolvedTransaction);
}

void DiceRollConfig::QuickRollDice() { QuickRoll(_unrolledCount, false); }

void DiceRollConfig::QuickRollExplodeDice() {
    // Explodes are turned off before the roll, so that explode dice do not earn more of their
    // kind.
    DisableExplodes();
    // With the explode pool enabled, the pool limits the roll: 5 pending dice and a pool of 3 give
    // 3 rolls. Without it all 5 are rolled.
    QuickRoll(BaseGame::Instance()->ExplodePoolEnabled() ? std::min(_pendingExplodeCount, _explodePoolCount)
                                                         : _pendingExplodeCount,
              true);
}

// The count is passed by value and thus fixed at the start, even if the pool's own counts change
// while results are sent. The announcement goes out before the first result, and is sent for a
// count of 0 too.
void DiceRollConfig::QuickRoll(int count, bool exploded) {
    _isLaunchPending = true;
    const InstanceId creatureId = _baseCreature->InstanceId();
    NetworkGameEvents::QuickRollDice::SendPeer(creatureId, count, exploded);
    for (int i = 0; i < count; ++i) {
        // Preset results are used up first, one for each die. With 2 presets and 5 dice, the last
        // 3 are drawn at random. A preset die makes no random draw, so it leaves the random
        // sequence where it was.
        const std::optional<DiceSymbol> preset = TakePresetRollResult();
        const DiceSymbol symbol = preset ? *preset : DiceRollResolver::InstantRollDie();
        NetworkGameEvents::ResolveDie::SendPeer(creatureId, InstanceId::Invalid, exploded, symbol);
    }
}

}  // namespace Veskaran::QuorvelEngine
