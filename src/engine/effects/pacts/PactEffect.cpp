/*
 * Keeps a pact as two creatures, the source for its initiator and the affected one for its target,
 * and works out what it does to either. Stat ticks, thefts, bounties and break effects are carried
 * out when somebody calls ApplyPactEffect; granted flags and a lent stat change nothing here and
 * are only answered on request. Membership rests on OtherHero, which needs both heroes to be
 * there. For a save the creatures and the card become instance ids, which have to be looked up
 * again before the loaded pact is asked anything about its members.
 */
#include "engine/effects/pacts/PactEffect.h"

#include <algorithm>

#include "engine/cards/Card.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/combat/DiceEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/BaseCreatureStats.h"

namespace Veskaran::QuorvelEngine {
namespace {

// Passes null through, so that asking for a member whose creature wasn't found gives null instead
// of a crash.
BaseHero* HeroOf(const BaseCreature* creature) { return creature ? creature->BaseHero() : nullptr; }

}  // namespace

// The base class gets the expiry conditions, while the break conditions stay here for
// CheckForBreakType. When both heroes are affected, both read the initiator's text. The two flags
// must stay declared before the tooltips in the class, because members are initialised in that
// order and the choice of text reads them.
PactEffect::PactEffect(const PactEffectConfig& config, QuorvelEngine::Card* card, BaseHero* initiatingHero,
                       BaseHero* targetHero, const PactEffectOptionalData* optionalData)
    : PersistentEffect(config.Type, config.SimpleEffectType, config.ExpiryConditions),
      _activationTime(config.ActivationTime),
      _breakConditions(config.BreakConditions),
      _affectsInitiatingHero(config.AffectsInitiatingHero),
      _affectsTargetHero(config.AffectsTargetHero),
      _pactBountyLevel(config.PactBountyLevel),
      _breakEffectConfig(config.BreakEffectConfig),
      _initiatorTooltip(config.InitiatorTooltip),
      _targetTooltip(_affectsInitiatingHero && _affectsTargetHero ? config.InitiatorTooltip
                                                                  : config.TargetTooltip) {
    _card = card;
    _affectedBaseCreature = targetHero->BaseCreature();
    _sourceBaseCreature = initiatingHero->BaseCreature();
    // Which stat is borrowed is known only when the card is played, so the config's own changes
    // are ignored for this type. Without optional data the list stays empty and the pact lends
    // nothing.
    if (config.Type != PersistentEffectType::PactBorrowHighestStat)
        _statChanges = config.StatChanges;
    else if (optionalData)
        _statChanges = {{optionalData->StatType, 1}};
}

PactEffect::PactEffect(const PactEffect& real, BaseCreature* simCreature) : PactEffect(real) {
    // Ids are compared because the copy is another object than the creature it stands for. Whoever
    // isn't the initiator takes the target's place, so the caller must pass a copy of one of the
    // two members.
    const bool isInitiator = _sourceBaseCreature->InstanceId() == simCreature->InstanceId();
    (isInitiator ? _sourceBaseCreature : _affectedBaseCreature) = simCreature;
}

// Members of the pact.

DiceSource PactEffect::DiceSource() const { return QuorvelEngine::DiceSource::Pact; }
CardSource PactEffect::CardSource() const { return QuorvelEngine::CardSource::Pact; }

BaseHero* PactEffect::InitiatingBaseHero() const { return HeroOf(_sourceBaseCreature); }
BaseHero* PactEffect::TargetBaseHero() const { return HeroOf(_affectedBaseCreature); }
Hero* PactEffect::InitiatingHero() const { return dynamic_cast<Hero*>(InitiatingBaseHero()); }
Hero* PactEffect::TargetHero() const { return dynamic_cast<Hero*>(TargetBaseHero()); }

// Compares pointers, not ids. If the partner is missing, the answer is null even for a true
// member, so IsMember fails and the pact does nothing to the one who is left.
BaseHero* PactEffect::OtherHero(const BaseHero* us) const {
    if (!us) return nullptr;
    if (us == InitiatingBaseHero()) return TargetBaseHero();
    return us == TargetBaseHero() ? InitiatingBaseHero() : nullptr;
}

// The pact's effects and its end.

bool PactEffect::CheckForBreakType(StatusEffectExpiryType type) const {
    return std::any_of(_breakConditions.begin(), _breakConditions.end(),
                       [type](const StatusEffectExpiry& condition) { return condition.Type == type; });
}

void PactEffect::ApplyPactEffect(BaseHero* hero) {
    if (!IsMember(hero)) return;
    switch (Type()) {
        case PersistentEffectType::StatTickEffect: return ApplyStatChanges(hero);
        case PersistentEffectType::StatStealEffect: return StealStats(hero);
        case PersistentEffectType::PactBounty: return hero->ApplyBounty(_pactBountyLevel);
        case PersistentEffectType::PactBreakStatusEffect: return ApplyBreakStatusEffect(hero);
        default: return;  // other rules ask for the rest
    }
}

void PactEffect::ApplyStatChanges(BaseHero* hero) {
    // These stats serve as receiver and as effecter: the change counts as the hero's own doing,
    // not the partner's.
    BaseCreatureStats* stats = hero->BaseCreature()->BaseCreatureStats();
    for (const StatChangeConfig& change : _statChanges)
        stats->ChangeStatRelative(change.StatsType, change.StatsAmount,
                                  {.HealthSource = HealthChangeSource(),
                                   .ResourceSource = ResourceChangeSource(),
                                   .Effecter = stats,
                                   .Card = _card});
}

// Always from the target, whichever member's time has come.
void PactEffect::StealStats(BaseHero* hero) {
    // The hero only provides the way to both creatures through Counterpart. With an amount of 2,
    // the target is asked for 2 in favour of the initiator, whichever of them was passed in.
    BaseCreature* member = hero->BaseCreature();
    BaseCreatureStats* stealer = member->Counterpart(_sourceBaseCreature)->BaseCreatureStats();
    for (const StatChangeConfig& change : _statChanges)
        member->Counterpart(_affectedBaseCreature)
            ->BaseCreatureStats()
            ->StealStatViaCard(change.StatsAmount, change.StatsType, stealer, _card,
                               CreatureStealType::Steal);
}

void PactEffect::ApplyBreakStatusEffect(BaseHero* hero) {
    if (!_breakEffectConfig) return;
    PlayedCardData playedCardData;
    playedCardData.Card = _card;
    // The partner counts as the one who played the card: if the initiator is struck, the source is
    // the target. OtherHero can't be null here, as ApplyPactEffect has already checked membership.
    playedCardData.SourceBaseCreature = OtherHero(hero)->BaseCreature();
    playedCardData.TargetBaseCreature = hero->BaseCreature();
    hero->BaseCreature()->AddStatusEffect(*_breakEffectConfig, &playedCardData);
}

bool PactEffect::DoesGrantSimplePactEffectTo(const BaseHero* member, SimplePersistentEffectType type) const {
    if (!IsMember(member)) return false;
    const bool isAffected = member == TargetBaseHero() ? _affectsTargetHero : _affectsInitiatingHero;
    return isAffected && DoesGrantSimplePersistentEffect(type);
}

int PactEffect::GetStatChangeForMember(const BaseHero* hero, CreatureStatsType type) const {
    if (Type() != PersistentEffectType::PactBorrowHighestStat || !IsMember(hero)) return 0;
    // The first entry for the stat decides; later ones aren't added. A borrowed stat of amount 1
    // gives the initiator 1 and the target -1.
    for (const StatChangeConfig& change : _statChanges)
        if (change.StatsType == type)
            return hero == InitiatingBaseHero() ? change.StatsAmount : -change.StatsAmount;
    return 0;
}

// Saving.

void PactEffect::OnSaveGamePreSerialize() {
    // Taken down right before writing, since the saved members below hold these ids and not the
    // pointers.
    _serializedTargetHeroInstanceId = IdOf(_affectedBaseCreature);
    _serializedInitiatingHeroInstanceId = IdOf(_sourceBaseCreature);
    _serializedCardInstanceId = IdOf(_card);
}

void PactEffect::OnSaveGameDeserialized() {
    // The match must already have its creatures and cards back, or these lookups have nothing to
    // find.
    _affectedBaseCreature = BaseGame::Instance()->GetCreatureByInstanceId(_serializedTargetHeroInstanceId);
    _sourceBaseCreature = BaseGame::Instance()->GetCreatureByInstanceId(_serializedInitiatingHeroInstanceId);
    _card = BaseGame::Instance()->DeckManager()->GetCardByInstanceId(_serializedCardInstanceId);
}

SAVED_MEMBERS_OF(PactEffect, PersistentEffect, _activationTime, _breakConditions, _affectsInitiatingHero,
                 _affectsTargetHero, _statChanges, _pactBountyLevel, _breakEffectConfig, _initiatorTooltip,
                 _targetTooltip, _serializedTargetHeroInstanceId, _serializedInitiatingHeroInstanceId,
                 _serializedCardInstanceId)

}  // namespace Veskaran::QuorvelEngine
