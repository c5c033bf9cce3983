/*
 * Holds the pacts concluded with a hero, applies their effects at set times and ends them when
 * they break or expire. A pact is stored only once, with its target; the initiator's side is found
 * by searching the other heroes' managers. AddPact and RemovePact change that list first and then
 * tell both members, whose statuses may look the pacts up at once. HeroPactManager adds the game's
 * messages: it listens for phases, turns and combats, and announces what happens to a pact.
 */
#include "engine/effects/pacts/HeroPactManager.h"

#include "engine/cards/PlayedCardData.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/SpecialStatusManager.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Calls the given hook on the member's statuses, then refreshes the player's cards, so that they
// are updated with the pact's change already in place. A hero may have no player.
void TellMember(const BaseHero* hero, PactEffect* pact, void (BaseSpecialStatusManager::*hook)(PactEffect*)) {
    (hero->BaseCreature()->BaseSpecialStatusManager()->*hook)(pact);
    if (BasePlayer* player = hero->BasePlayer()) player->UpdateCardData();
}

}  // namespace

BaseHeroPactManager::BaseHeroPactManager()
    : _list({PersistentEffectType::SimpleEffect, PersistentEffectType::PactBounty,
             PersistentEffectType::StatStealEffect, PersistentEffectType::StatTickEffect,
             PersistentEffectType::PactBorrowHighestStat, PersistentEffectType::PactBreakStatusEffect}) {}

BaseHeroPactManager::BaseHeroPactManager(BaseHero* hero) : BaseHeroPactManager() { _baseHero = hero; }

// Adding and removing.

PactEffect* BaseHeroPactManager::AddPact(const PactEffectConfig& config, const PlayedCardData* playedCardData,
                                         const PactEffectOptionalData* optionalData) {
    // The King plays such cards too, but only heroes conclude pacts.
    BaseHero* initiator =
        playedCardData->SourceBaseCreature ? playedCardData->SourceBaseCreature->BaseHero() : nullptr;
    if (!initiator) return nullptr;
    auto* pact = BaseGame::Instance()->Objects().New<PactEffect>(config, playedCardData->Card, initiator,
                                                                 _baseHero, optionalData);
    // A pact that the list refuses is never announced, and the caller gets null, just as when
    // there is no initiating hero.
    if (!_list.CanAddEffect(pact)) return nullptr;
    // Must come before the members are told: Scout, for one, answers GainPact by asking the lists
    // whether a pact lets it see the partner.
    _list.AddEffect(pact);
    TellMember(_baseHero, pact, &BaseSpecialStatusManager::GainPact);
    TellMember(initiator, pact, &BaseSpecialStatusManager::GainPact);
    return pact;
}

void BaseHeroPactManager::RemovePact(PactEffect* pact) {
    // Has to be called on the manager of the pact's target, as the pact is in no other list. It
    // leaves the list before the members hear of it, so that a lookup in LosePact no longer finds
    // it.
    _list.RemoveEffect(pact);
    TellMember(_baseHero, pact, &BaseSpecialStatusManager::LosePact);
    TellMember(pact->InitiatingBaseHero(), pact, &BaseSpecialStatusManager::LosePact);
}

void BaseHeroPactManager::ApplyPact(PactEffect* pact, BaseHero* triggeringHero) {
    pact->ApplyPactEffect(triggeringHero);
}

// All pacts of the hero.

std::vector<PactEffect*> BaseHeroPactManager::PactsOfHero() const {
    // Starts with the pacts that target this hero, then adds those that he initiated from the
    // lists of the others. The result is a separate vector, so callers can end pacts while they
    // loop over it.
    std::vector<PactEffect*> pacts = PactEffects().Snapshot();
    for (const Hero* hero : BaseGame::Instance()->Heroes())
        if (hero != _baseHero)
            for (PactEffect* pact : hero->BaseHeroPactManager()->PactEffects())
                if (pact->InitiatingBaseHero() == _baseHero) pacts.push_back(pact);
    return pacts;
}

void BaseHeroPactManager::ApplyPactEffects(PactEffectTime effectTime, bool toPartners) {
    for (PactEffect* pact : PactsOfHero()) {
        if (pact->ActivationTime() != effectTime) continue;
        // The initiator of a pact has a share at its own times whatever the pact says, and also when the
        // target kills.
        const bool applies = pact->TargetBaseHero() == _baseHero
                                 ? toPartners || pact->AffectsTargetHero()
                                 : !toPartners || pact->AffectsInitiatingHero();
        if (applies) pact->ApplyPactEffect(toPartners ? pact->OtherHero(_baseHero) : _baseHero);
    }
}

bool BaseHeroPactManager::DoesGrantSimplePactEffectWithHero(const BaseHero* otherHero,
                                                            SimplePersistentEffectType type) const {
    for (PactEffect* pact : PactsOfHero())
        if (pact->OtherHero(_baseHero) == otherHero && pact->DoesGrantSimplePactEffectTo(_baseHero, type))
            return true;
    return false;
}

bool BaseHeroPactManager::DoesGrantSimplePactEffectWithAnyHero(SimplePersistentEffectType type) const {
    for (PactEffect* pact : PactsOfHero())
        if (pact->DoesGrantSimplePactEffectTo(_baseHero, type)) return true;
    return false;
}

int BaseHeroPactManager::GetTemporaryStatChange(CreatureStatsType type) const {
    int change = 0;
    // Changes from several pacts add up, so +2 from one and -1 from another give +1.
    for (const PactEffect* pact : PactsOfHero()) change += pact->GetStatChangeForMember(_baseHero, type);
    return change;
}

// Breaking and expiring.

void BaseHeroPactManager::PreCombat(const QuorvelEngine::BaseCreature* defender) {
    // Null for a defender that is no hero, and then no pact is touched.
    const BaseHero* partner = defender->BaseHero();
    for (PactEffect* pact : PactsOfHero())
        if (partner && pact->OtherHero(_baseHero) == partner)
            EndPactBy(StatusEffectExpiryType::AttackPactMember, pact);
}

void BaseHeroPactManager::DeathBegin() {
    // Covers pacts on both sides, those the hero initiated as well as those that target him.
    for (PactEffect* pact : PactsOfHero()) EndPactBy(StatusEffectExpiryType::PactMemberDies, pact);
}

BaseHeroPactManager* BaseHeroPactManager::HolderOf(const PactEffect* pact) {
    return pact->TargetBaseHero()->BaseHeroPactManager();
}

void BaseHeroPactManager::EndPactBy(StatusEffectExpiryType type, PactEffect* pact) {
    // A break takes precedence over an expiry. If neither applies to this event, the pact stays.
    const bool isBroken = pact->CheckForBreakType(type);
    if (!isBroken && !pact->CheckForExpiryType(type)) return;
    QuorvelEngine::BaseHeroPactManager* holder = HolderOf(pact);
    // The effect is applied while the pact is still listed, with this manager's hero as the one
    // who triggered it. A pact that merely expires skips this step. Both steps go through the
    // holder, because this hero may be only the initiator and then doesn't have the pact in his
    // list.
    if (isBroken && pact->ActivationTime() == PactEffectTime::OnBreak) holder->ApplyPact(pact, _baseHero);
    holder->RemovePact(pact);
}

SAVED_MEMBERS(BaseHeroPactManager, _list)

// A hero in play.

HeroPactManager::HeroPactManager() { InitMessageRegister(); }
HeroPactManager::HeroPactManager(QuorvelEngine::Hero* hero) : BaseHeroPactManager(hero) {
    InitMessageRegister();
}

// Null if no hero is set or if it is not a hero in play.
Hero* HeroPactManager::Hero() const { return dynamic_cast<QuorvelEngine::Hero*>(_baseHero); }

// Called by both constructors, so a manager that gets its hero only in OnSaveGameDeserialized
// listens as well.
void HeroPactManager::InitMessageRegister() {
    _messageRegister.Add<TurnManager::Message::PhaseStart>(this, &HeroPactManager::EndOfRound);
    _messageRegister.Add<TurnManager::Message::TurnTakerStartTurn>(this, &HeroPactManager::StartOfTurn);
    _messageRegister.Add<Creature::Message::CombatEnd>(this, &HeroPactManager::HandleCreatureCombatEnd);
}

PactEffect* HeroPactManager::AddPact(const PactEffectConfig& config, const PlayedCardData* playedCardData,
                                     const PactEffectOptionalData* optionalData) {
    PactEffect* pact = BaseHeroPactManager::AddPact(config, playedCardData, optionalData);
    // Sent last, when the pact is listed and both members have been told; a refused pact sends
    // nothing.
    if (pact) Message::GainPact::Send(pact->InitiatingHero(), Hero(), pact);
    return pact;
}

void HeroPactManager::RemovePact(PactEffect* pact) {
    BaseHeroPactManager::RemovePact(pact);
    Message::LosePact::Send(pact->InitiatingHero(), Hero(), pact);
}

void HeroPactManager::ApplyPact(PactEffect* pact, BaseHero* triggeringHero) {
    BaseHeroPactManager::ApplyPact(pact, triggeringHero);
    Message::ApplyEffect::Send(pact->InitiatingHero(), Hero(),
                               dynamic_cast<QuorvelEngine::Hero*>(triggeringHero), pact);
}

void HeroPactManager::Reset() {
    // Empties the list without going through RemovePact, so neither member is told and no LosePact
    // is sent. Clearing the register also ends the listening for turns and combats.
    _list.Reset();
    _messageRegister.Clear();
}

void HeroPactManager::EndOfRound(PhaseType phase, bool applyGameplayEffects) {
    // The start of the day closes the round. Without applyGameplayEffects the phase start leaves
    // the pacts alone.
    if (phase == PhaseType::Day && applyGameplayEffects) ApplyPactEffects(PactEffectTime::Dawn, false);
}

void HeroPactManager::StartOfTurn(ITurnTaker* turnTaker) {
    // The message comes for each turn taker, so the others are filtered out here.
    if (Hero()->TurnTaker() == turnTaker) ApplyPactEffects(PactEffectTime::StartOfTurn, false);
}

void HeroPactManager::HandleCreatureCombatEnd(Creature* creature, CombatResult* result) {
    // Only a kill by this hero's own creature counts, and the effects then go to the partners, not
    // to the killer.
    if (creature == _baseHero->BaseCreature() && result->WasCreatureKilled(result->Opponent(creature)))
        ApplyPactEffects(PactEffectTime::OnPactMemberCombatKill, true);
}

void HeroPactManager::OnSaveGamePreSerialize() {
    for (PactEffect* pact : PactEffects()) pact->OnSaveGamePreSerialize();
    // The hero is saved as the id of his creature, since _baseHero is not among the saved members.
    // Without a hero the id is Invalid.
    _serializedHeroInstanceId = Hero() ? Hero()->Creature()->InstanceId() : InstanceId::Invalid;
}

void HeroPactManager::OnSaveGameDeserialized() {
    for (PactEffect* pact : PactEffects()) pact->OnSaveGameDeserialized();
    // Finds the hero again by the saved id, so the game's creatures must be available by then. If
    // none has that id, the manager is left without a hero.
    const Creature* creature = BaseGame::Instance()->GetCreatureByInstanceId(_serializedHeroInstanceId);
    _baseHero = creature ? creature->Hero() : nullptr;
}

SAVED_MEMBERS_OF(HeroPactManager, BaseHeroPactManager, _serializedHeroInstanceId)

}  // namespace Veskaran::QuorvelEngine
