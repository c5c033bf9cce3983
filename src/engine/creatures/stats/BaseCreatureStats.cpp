/*
 * Keeps a creature's base and modified stats in step. Refills, resets, thefts and absorptions all
 * end in SetStat, which lets the creature's statuses alter the change, writes the base value and
 * calls UpdateModifiedStat. That adds the temporary grants, clamps again, stores the result and
 * hands a real change to FollowUpChange, which may kill the creature or call SetStat again for a
 * stat that depends on this one. UpdateAllStats enters halfway and leaves the base values alone.
 */
#include "engine/creatures/stats/BaseCreatureStats.h"

#include <algorithm>
#include <utility>

#include "common/logging/Log.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/BaseHero.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/pacts/HeroPactManager.h"

namespace Veskaran::QuorvelEngine {

using Stat = CreatureStatsType;

namespace {

// Max is the size of the tables and so no valid index; None is no stat either.
bool IsStat(Stat type) { return type > Stat::None && type < Stat::Max; }

}  // namespace

int BaseCreatureStats::GetStat(Stat type) const { return IsStat(type) ? _modifiedStats[size_t(type)] : 0; }

CreatureStatsChange BaseCreatureStats::SetStat(Stat type, int value, const StatChangeCause& cause) {
    if (!IsStat(type)) Log::FatalError("Unknown change type {0}", type);

    // The change is measured against the modified value but applied to the base. With a base of 3
    // and a grant of 2, setting 7 is a change of 2: the base becomes 5 and the modified value 7.
    int change = value - GetStat(type);
    // Health that merely follows a gain of Body is not shown to the statuses, so they can't alter
    // it.
    const bool followsBody = type == Stat::Health && cause.HealthSource == HealthSource::BodyChange;
    if (!followsBody) {
        BaseCreature()->BaseSpecialStatusManager()->OnSetStat(type, change);
        BaseCreature()->BaseCreatureStatusEffectManager()->OnSetStat(type, change);
    }
    const bool revives =
        cause.HealthSource == HealthSource::None || cause.HealthSource == HealthSource::Reset;
    // Gains can't bring back the dead unless the source is None or Reset: at 0 Health, a card's
    // gain of 3 becomes 0. Losses still pass.
    if (type == Stat::Health && IsDead() && !revives) change = std::min(change, 0);

    int32_t& baseValue = _baseStats[size_t(type)];
    // The base is clamped on its own, so an excessive loss leaves no debt. A Fight of 2 that loses
    // 5 ends at 0, and a later gain of 1 makes it 1.
    baseValue = ClampStat(type, baseValue + change);
    return UpdateModifiedStat(type, change, cause);
}

CreatureStatsChange BaseCreatureStats::ChangeStatRelative(Stat type, int change,
                                                          const StatChangeCause& cause) {
    return SetStat(type, GetStat(type) + change, cause);
}

void BaseCreatureStats::SetToStartValues() {
    SetStat(Stat::Health, Body());
    SetStat(Stat::Magic, Spirit());
}

void BaseCreatureStats::ClearActionPoints() {
    SetStat(Stat::ActionPoints, 0, {.ResourceSource = ResourceSource::Death});
}

void BaseCreatureStats::ResetActionPoints() {
    // One-time points are added before they are cleared, so they count for a single refill. With 3
    // refill points and 1 one-time point the creature gets 4 now and 3 the next time.
    SetStat(Stat::ActionPoints, RefillActionPoints() + OneTimeActionPoints(),
            {.ResourceSource = ResourceSource::ActionPointRefill});
    SetStat(Stat::OneTimeActionPoints, 0);
}

void BaseCreatureStats::ResetHealth(HealthSource healthSource) {
    SetStat(Stat::Health, Body(), {.HealthSource = healthSource});
}

void BaseCreatureStats::UpdateAllStats() {
    // The call is virtual, so a derived class can announce what has moved. The 0 says that nobody
    // asked for a change.
    for (int type = int(Stat::Fight); type < int(Stat::Max); ++type) UpdateModifiedStat(Stat(type), 0, {});
}

CreatureStatsChange BaseCreatureStats::UpdateModifiedStat(Stat type, int unclampedChange,
                                                          const StatChangeCause& cause) {
    // Asking for the temporary change may change other stats, so it comes first.
    const int temporaryChange = TemporaryChange(type);
    // Only the modified value feels the grants. A base Fight of 4 under a grant of -6 reads 0, and
    // it reads 4 again once the grant ends.
    const int newValue = ClampStat(type, _baseStats[size_t(type)] + temporaryChange);
    const int change = newValue - GetStat(type);
    // Read before the new value is stored, because FollowUpChange needs it to tell a fresh death
    // from a loss of the already dead.
    const int oldHealth = Health();
    _modifiedStats[size_t(type)] = newValue;

    const CreatureStatsChange report(this, {type, change, unclampedChange}, cause);
    if (change != 0 && HasBounds()) FollowUpChange(report, oldHealth, cause.TriggersDeath);
    return report;
}

// Each follow-up change runs the whole path again and is announced before the change that led to it.
void BaseCreatureStats::FollowUpChange(const CreatureStatsChange& change, int oldHealth, bool triggerDeath) {
    // Only the step from living to dead counts, so later changes to a dead creature don't replace
    // its killer. The cause is recorded and the old toll emptied before Kill, so that whatever
    // Kill sets off finds the data of this death.
    if (change.Type() == Stat::Health && oldHealth > 0 && IsDead()) {
        _healthChangeSource = change.HealthChangeSource();
        _baseKiller = change.EffecterBaseCreature();
        _killingCard = change.Card();
        Toll = {};
        if (triggerDeath) BaseCreature()->Kill(_healthChangeSource);
    }
    // A loss also takes current points at once, in any turn: when the refill drops from 4 to 3,
    // one action point goes too.
    if (change.Type() == Stat::RefillActionPoints) {
        // An amount that is gained during the creature's own turn counts from the next refill on.
        if (change.Change() < 0 || BaseCreature()->TurnState() == TurnState::OffTurn)
            ChangeStatRelative(Stat::ActionPoints, change.Change(),
                               {.ResourceSource = ResourceSource::ActionPointRefill});
    }
    // Health gains as much as Body does, but drops only as far as the new limit forces it. From
    // Body 5 and Health 3, a gain of 2 gives 7 and 5; losing those 2 again gives 5 and 5.
    if (change.Type() == Stat::Body) {
        if (change.Change() > 0)
            ChangeStatRelative(Stat::Health, change.Change(), {.HealthSource = HealthSource::BodyChange});
        if (Body() < Health()) SetStat(Stat::Health, Body(), {.HealthSource = HealthSource::Reset});
    }
    BaseCreature()->UpdateStatusEffects();
}

// Health is limited by the modified Body, so a temporary grant of Body raises the limit as well.
int BaseCreatureStats::ClampStat(Stat type, int value) const {
    if (type == Stat::Health) value = std::min(Body(), value);
    // A creature that lost the last of its Body could never live again.
    const bool keepsSome = type == Stat::Body && _baseStats[size_t(type)] > 0;
    // SetStat clamps before it stores, so the base read above is still the old one. A base Body of
    // 2 that loses 5 stays at 1, while one that is already 0 may stay 0.
    return std::max(keepsSome ? 1 : 0, value);
}

int BaseCreatureStats::TemporaryChange(Stat type) const {
    const QuorvelEngine::BaseCreature* creature = BaseCreature();
    int change = creature->BaseCreatureStatusEffectManager()->GetTemporaryStatChange(type) +
                 creature->BaseSpecialStatusManager()->GetTemporaryStatChange(type);
    // Pacts belong to heroes; other creatures get their grants from the two managers above alone.
    if (const BaseHero* hero = creature->BaseHero())
        change += hero->BaseHeroPactManager()->GetTemporaryStatChange(type);
    return change;
}

CreatureStatsChange BaseCreatureStats::StealStat(int amount, Stat type, StatChangeCause cause,
                                                 const TransactionPtr& transaction) {
    if (amount < 0)
        Log::Warn(LogTag::Gameplay,
                  "Attempting to steal a negative stat value, this is probably not intended.");

    const CreatureStatsChange loss = ChangeStatRelative(type, -amount, cause);
    // From here on the cause describes the gain, in which this creature is the one that brings it
    // about. The stealer must not be null.
    BaseCreatureStats* stealer = std::exchange(cause.Effecter, this);
    // The stealer gets what was really lost, not what was asked for: stealing 5 from a creature
    // that has 2 yields 2. The lambda copies what it needs because a transaction may run it after
    // this function has returned.
    const auto gain = [=, stolen = -loss.Change()] { stealer->ChangeStatRelative(type, stolen, cause); };
    if (transaction)
        transaction->InsertCompleteAction(gain);
    else
        gain();
    return loss;
}

CreatureStatsChange BaseCreatureStats::StealStatViaCard(int amount, Stat type, BaseCreatureStats* stealer,
                                                        Card* card, CreatureStealType,
                                                        TransactionPtr transaction) {
    const StatChangeCause cause{.HealthSource = HealthSource::Card,
                                .ResourceSource = ResourceSource::CardEffect,
                                .Effecter = stealer,
                                .Card = card};
    return StealStat(amount, type, cause, transaction);
}

CreatureStatsChange BaseCreatureStats::StealStatViaLoadoutItem(int amount, Stat type,
                                                               BaseCreatureStats* stealer, const LoadoutItem*,
                                                               TransactionPtr transaction) {
    return StealStat(amount, type, {.ResourceSource = ResourceSource::LoadoutItem, .Effecter = stealer},
                     transaction);
}

CreatureStatsChange BaseCreatureStats::StealStatCumulative(int amount, Stat type, BaseCreatureStats* stealer,
                                                           Card* card, int& cumulativeStolenStat) {
    const CreatureStatsChange loss = ChangeStatRelative(type, -amount,
                                                        {.HealthSource = HealthSource::Card,
                                                         .ResourceSource = ResourceSource::CardEffect,
                                                         .Effecter = stealer,
                                                         .Card = card});
    cumulativeStolenStat += loss.Change();
    return loss;
}

void BaseCreatureStats::AbsorbHealth(int amount, HealthSource source,
                                     QuorvelEngine::BaseCreature* absorbFrom) {
    // The toll is kept by the creature that is absorbed from and holds the gain after clamping. An
    // absorber at Health 4 of 5 that takes 3 records 1.
    absorbFrom->BaseCreatureStats()->Toll.KillersHealth =
        ChangeStatRelative(Stat::Health, amount, {.HealthSource = source}).Change();
}

void BaseCreatureStats::AbsorbRot(int amount, ResourceSource source,
                                  QuorvelEngine::BaseCreature* absorbFrom) {
    absorbFrom->BaseCreatureStats()->Toll.KillersRot =
        ChangeStatRelative(Stat::Rot, amount, {.ResourceSource = source}).Change();
}

}  // namespace Veskaran::QuorvelEngine
