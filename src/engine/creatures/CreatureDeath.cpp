/*
 * Carries a creature from a kill order to the end of its death. Kill sends a network event, whose
 * handling leads to OnCreatureKill and then BeginDeath, where the rule effects for victim and
 * killer run at once. The rest waits on two transactions in turn: completing the one sent with
 * DeathBegin runs EndDeath, and completing the one sent with DeathEnd takes the creature out of
 * Dying and calls onComplete.
 */
#include "common/logging/Log.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/events/NetworkGameEvents.h"

// How creatures die: at once for the rules, and at the views' pace for whoever waits for the end.
namespace Veskaran::QuorvelEngine {

void BaseCreature::ProcessSelfDeathEffects() {
    BaseSpecialStatusManager()->BeginDeath();
    if (BaseHero()) BaseHero()->ProcessSelfDeathEffects();
}

void BaseCreature::ProcessKillerEffects(BaseCreature* victim) {
    if (BaseHero()) BaseHero()->ProcessKillerEffects(victim);
    if (victim->BaseHero() && !BaseCreatureStats()->IsDead()) victim->BaseHero()->ClaimBounty(this);
}

void BaseCreature::Banished(QuorvelEngine::BaseHero* hero, TransactionPtr banishTransaction) {
    // Health drops to 0 only when the banish transaction completes, so the creature and the hero
    // must both still exist then.
    banishTransaction->InsertCompleteAction([this, hero] {
        BaseCreatureStats()->SetStat(CreatureStatsType::Health, 0,
                                     {.HealthSource = CreatureHealthChangeSource::Banish,
                                      .Effecter = hero->BaseCreature()->BaseCreatureStats()});
    });
}

void Creature::Kill(CreatureHealthChangeSource healthChangeSource) {
    NetworkGameEvents::CreatureKill::SyncExact(InstanceId(), healthChangeSource);
}

void Creature::OnCreatureKill(TransactionPtr transaction, CreatureHealthChangeSource healthChangeSource) {
    // CreatureManager::OnCreatureKill completes the event's transaction right after this returns
    // unless it was accepted, so without this line the event would end before the death does.
    transaction->Accept();
    BeginDeath(
        true, [transaction] { transaction->Complete(); }, healthChangeSource);
}

void Creature::BeginDeath(bool processEffects, std::function<void()> onComplete,
                          CreatureHealthChangeSource healthChangeSource) {
    if (_creatureState == CreatureState::Dying) {
        Log::Warn("BeginDeath called for Creature {0}, who was already Dying!", this);
        // The second caller has nothing more to wait for.
        if (onComplete) onComplete();
        return;
    }
    // Listeners still see the state from before the death, since Dying is set just after.
    Message::PreDeathBegin::Send(this, LogTag::Gameplay);
    SetCreatureState(CreatureState::Dying);
    if (processEffects) {
        ProcessSelfDeathEffects();
        BaseCreature* killer = _creatureStats->BaseKiller();
        if (killer && killer != this) killer->ProcessKillerEffects(this);
    }
    Stealth()->BreakStealth();

    const auto shown = SimpleTransaction::Create([this, onComplete] { EndDeath(onComplete); });
    Message::DeathBegin::Send(this, healthChangeSource, shown, LogTag::Gameplay);
}

void Creature::EndDeath(std::function<void()> onComplete) {
    _specialStatusManager->EndDeath();
    if (_hero) _hero->EndDeath();
    if (_creatureState != CreatureState::Dying)
        Log::Warn("Creature.EndDeath = CreatureState {0} != Dying", _creatureState);

    const auto ended = SimpleTransaction::Create([this, onComplete] {
        // The source is read from the stats, not from BeginDeath's argument, which only travels
        // with DeathBegin. A death in combat leads back to Combat, one in a peril, for example, to
        // Idle.
        const bool diedInCombat = _creatureStats->HealthChangeSource() == CreatureHealthChangeSource::Combat;
        SetCreatureState(diedInCombat ? CreatureState::Combat : CreatureState::Idle);
        if (onComplete) onComplete();
    });
    Message::DeathEnd::Send(this, ended, LogTag::Gameplay);
    CompleteUnlessAccepted(ended);
}

void Creature::Banished(QuorvelEngine::BaseHero* hero, TransactionPtr banishTransaction) {
    BaseCreature::Banished(hero, banishTransaction);
    Message::Banished::Send(this, dynamic_cast<QuorvelEngine::Hero*>(hero), banishTransaction,
                            LogTag::Gameplay);
}

}  // namespace Veskaran::QuorvelEngine
