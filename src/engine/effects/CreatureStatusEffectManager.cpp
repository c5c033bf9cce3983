/*
 * Ties the status effects of one creature to the match. Messages about turns, combat, exploring,
 * perils and death come in through the register, are compared with _baseCreature, and turn into
 * stat ticks or calls to Manager(). In the other direction, the overrides send a message when an
 * effect is gained, lost or switched, or when effects choose the combat stat. A save holds the
 * creature's instance id, which loading turns back into the pointer before the effects do their
 * own loading step.
 */
#include "engine/effects/CreatureStatusEffectManager.h"

#include "engine/board/ExploreManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Stealth.h"

namespace Veskaran::QuorvelEngine {

// Subscriptions are not saved, so the constructor for loading has to make them as well. The
// creature itself follows in OnSaveGameDeserialized.
CreatureStatusEffectManager::CreatureStatusEffectManager() { InitMessageRegister(); }

CreatureStatusEffectManager::CreatureStatusEffectManager(QuorvelEngine::BaseCreature* creature)
    : BaseCreatureStatusEffectManager(creature) {
    InitMessageRegister();
}

// These join the PhaseStart subscription that the IStatusEffectManager constructor has already put
// into the same register. Reset clears them all together, and nothing here subscribes again
// afterwards.
void CreatureStatusEffectManager::InitMessageRegister() {
    using Self = CreatureStatusEffectManager;
    _messageRegister.Add<Message::ChangeStatusEffect>(this, &Self::OnStatusEffectChanged);
    _messageRegister.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Self::OnTurnTakerStartTurn);
    _messageRegister.Add<TurnManager::Message::TurnTakerEndTurn>(this, &Self::OnTurnTakerEndTurn);
    _messageRegister.Add<SpecialStatusManager::Message::BountyActiveChanged>(this, &Self::OnBountyChanged);
    _messageRegister.Add<SpecialStatusManager::Message::StealthActiveChanged>(this, &Self::OnStealthChanged);
    _messageRegister.Add<ExploreManager::Message::End>(this, &Self::OnExploreEnd);
    _messageRegister.Add<Combat::Message::End>(this, &Self::OnCombatEnd);
    // An aborted combat goes straight to the clean-up and so gives none of the kill ticks of
    // OnCombatEnd.
    _messageRegister.Add<Combat::Message::Abort>(this, &Self::ClearCopiedCombatStatusEffects);
    _messageRegister.Add<PerilChallenge::Message::Resolve>(this, &Self::OnPerilResolved);
    _messageRegister.Add<QuorvelEngine::Creature::Message::DeathBegin>(this, &Self::OnCreatureDeath);
}

// Null if _baseCreature is null or not a QuorvelEngine::Creature; the turn handlers need it to be
// non-null. Inside the class this method hides the type of the same name, which is why the type is
// written out in full there.
Creature* CreatureStatusEffectManager::Creature() const {
    return dynamic_cast<QuorvelEngine::Creature*>(_baseCreature);
}

// Telling the match.

void CreatureStatusEffectManager::OnAddEffect(StatusEffect* effect) {
    // The message goes out before the base class does its part, for a loss as well as for a gain.
    // OnEffectActiveChanged does it the other way round.
    Message::GainStatusEffect::Send(Creature(), effect, LogTag::Gameplay);
    BaseCreatureStatusEffectManager::OnAddEffect(effect);
}

void CreatureStatusEffectManager::OnRemoveEffect(StatusEffect* effect) {
    Message::LoseStatusEffect::Send(Creature(), effect, LogTag::Gameplay);
    BaseCreatureStatusEffectManager::OnRemoveEffect(effect);
}

void CreatureStatusEffectManager::OnEffectActiveChanged(StatusEffect* effect) {
    BaseCreatureStatusEffectManager::OnEffectActiveChanged(effect);
    Message::StatusEffectActiveChanged::Send(Creature(), effect);
}

// The base class picks the effects; this override adds the message, and only if at least one
// effect took part. The caller gets the same list either way.
std::vector<StatusEffect*> CreatureStatusEffectManager::ChangeCombatStat(
    QuorvelEngine::BaseCreature* fighter, QuorvelEngine::BaseCreature* opponent) {
    std::vector<StatusEffect*> effects = BaseCreatureStatusEffectManager::ChangeCombatStat(fighter, opponent);
    if (!effects.empty()) Message::StatusEffectCombatStatChanged::Send(Creature(), effects);
    return effects;
}

// Listening to it. Nobody here holds up the transactions of the messages.

void CreatureStatusEffectManager::OnStatusEffectChanged(QuorvelEngine::Creature* creature) {
    // The null test keeps a message without a creature from matching a manager whose own
    // _baseCreature is null. The message also names the effect, but the handler takes only the
    // creature, since the whole creature is updated.
    if (creature && creature == _baseCreature) _baseCreature->UpdateStatusEffects();
}

// Compares turn takers, not creatures, so the message reaches the effects of whichever creatures
// belong to the one whose turn starts.
void CreatureStatusEffectManager::OnTurnTakerStartTurn(ITurnTaker* turnTaker) {
    if (Creature()->TurnTaker() == turnTaker) OnTurnStart();
}

void CreatureStatusEffectManager::OnTurnTakerEndTurn(ITurnTaker* turnTaker) {
    if (Creature()->TurnTaker() == turnTaker) OnTurnEnd();
}

// Effects may require HasBounty or NoBounty, so a changed bounty can switch them on or off.
void CreatureStatusEffectManager::OnBountyChanged(QuorvelEngine::Creature* creature) {
    if (creature == _baseCreature) _baseCreature->UpdateStatusEffects();
}

void CreatureStatusEffectManager::OnStealthChanged(QuorvelEngine::Creature* creature, Stealth* stealth) {
    // Only the end of stealth is passed on; a message about stealth that is active is ignored.
    if (creature == _baseCreature && !stealth->IsActive()) Manager()->OnStealthChanged();
}

void CreatureStatusEffectManager::OnExploreEnd(Hero* hero) {
    if (hero->Creature() == _baseCreature)
        ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::AfterExploreEffect, 1);
}

// Copied effects are cleared first, even if this creature did not fight, so they are gone before
// the kill ticks. Suppose A kills B: A's manager applies one KillCombatEffect tick to A, then one
// KilledCombatOpponentEffect tick to B. If B is a king, only the first happens. Whether A survived
// is not asked.
void CreatureStatusEffectManager::OnCombatEnd(CombatResult* result) {
    ClearCopiedCombatStatusEffects();
    if (!result->WasInCombat(_baseCreature)) return;
    QuorvelEngine::BaseCreature* opponent = result->Opponent(_baseCreature);
    // The opponent may be null, so that is tested before the result is asked about it.
    if (!opponent || !result->WasCreatureKilled(opponent)) return;
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::KillCombatEffect, 1);
    if (!opponent->IsKing())
        Manager()->ApplyStatChangeTicksToCreature(StatTickPersistentEffectType::KilledCombatOpponentEffect,
                                                  opponent, 1);
}

void CreatureStatusEffectManager::OnPerilResolved(PerilChallenge* challenge, PerilChallengeResult result) {
    // Only a win counts as an escape; with any other result the creature gets no tick.
    if (result == PerilChallengeResult::Win && challenge->BasePlayer()->BaseCreature() == _baseCreature)
        ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::EscapePerilEffect, 1);
}

// The DeathEffect tick is applied before the manager handles the death, so it does not depend on
// what that handling does to the effects.
void CreatureStatusEffectManager::OnCreatureDeath(QuorvelEngine::Creature* creature,
                                                  CreatureHealthChangeSource, TransactionPtr) {
    if (creature != _baseCreature) return;
    ApplyStatChangeTicksToSelf(StatTickPersistentEffectType::DeathEffect, 1);
    Manager()->OnCreatureDeath();
}

// Saving.

void CreatureStatusEffectManager::OnSaveGamePreSerialize() {
    _serializedCreatureInstanceId = IdOf(Creature());
    IStatusEffectManager::OnSaveGamePreSerialize();
}

// The creature must already be known to the game under its id. The pointer is restored first so
// that it is in place when the effects run their own step.
void CreatureStatusEffectManager::OnSaveGameDeserialized() {
    _baseCreature = BaseGame::Instance()->GetCreatureByInstanceId(_serializedCreatureInstanceId);
    IStatusEffectManager::OnSaveGameDeserialized();
}

SAVED_MEMBERS_OF(CreatureStatusEffectManager, BaseCreatureStatusEffectManager, _serializedCreatureInstanceId)

}  // namespace Veskaran::QuorvelEngine
