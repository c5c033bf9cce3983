/*
 * Conceals a creature in two ways: from everybody through the status itself, and from single
 * partners through a list that pacts fill. One flag, _stealthBroken, suspends both. While it is
 * set, phase starts and tile switches can't bring the status back; the end of a move clears it.
 */
#include "engine/effects/kinds/Stealth.h"

#include <algorithm>

#include "engine/creatures/BaseHero.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/pacts/PactEffect.h"

namespace Veskaran::QuorvelEngine {

void Stealth::BreakStealth() {
    if (!IsActive() && _stealthedAgainstCreatures.empty()) return;
    // Set before the change is announced, so that whoever asks IsStealthedAgainstCreature in
    // response already gets false.
    _stealthBroken = true;
    if (IsActive())
        SetIsActive(false);
    else
        Manager()->OnActiveChanged(this);  // only the partner of a pact couldn't see him
}

bool Stealth::IsStealthedAgainstCreature(const QuorvelEngine::BaseCreature* creature) const {
    return !_stealthBroken && creature &&
           std::find(_stealthedAgainstCreatures.begin(), _stealthedAgainstCreatures.end(),
                     creature->InstanceId()) != _stealthedAgainstCreatures.end();
}

void Stealth::OnPhaseStart(PhaseType phase) {
    if (!_stealthBroken) SpecialStatus::OnPhaseStart(phase);
}

void Stealth::TileSwitched() {
    if (!_stealthBroken) UpdateActive();
}

void Stealth::EndMove() {
    // The base class handles the end of the move while the flag is still set.
    SpecialStatus::EndMove();
    _stealthBroken = false;
}

// The creature that the pact conceals this one from, or null.
const QuorvelEngine::BaseCreature* Stealth::ConcealedFrom(PactEffect* pact) const {
    const BaseHero* hero = BaseCreature()->BaseHero();
    if (!hero ||
        !pact->DoesGrantSimplePactEffectTo(hero, SimplePersistentEffectType::PactStealthAgainstTarget))
        return nullptr;
    return pact->OtherHero(hero)->BaseCreature();
}

// Either is announced although the status itself doesn't change.
void Stealth::GainPact(PactEffect* pact) {
    const QuorvelEngine::BaseCreature* partner = ConcealedFrom(pact);
    if (!partner) return;
    // Two pacts with the same partner enter the id twice. LosePact erases one entry at a time, so
    // the other pact goes on concealing.
    _stealthedAgainstCreatures.push_back(partner->InstanceId());
    Manager()->OnActiveChanged(this);
}

void Stealth::LosePact(PactEffect* pact) {
    // Asks the pact itself, which must still know its heroes and effects although it has already
    // left the list.
    const QuorvelEngine::BaseCreature* partner = ConcealedFrom(pact);
    if (!partner) return;
    const auto found = std::find(_stealthedAgainstCreatures.begin(), _stealthedAgainstCreatures.end(),
                                 partner->InstanceId());
    if (found != _stealthedAgainstCreatures.end()) _stealthedAgainstCreatures.erase(found);
    Manager()->OnActiveChanged(this);
}

SAVED_MEMBERS_OF(Stealth, SpecialStatus, _stealthBroken, _stealthedAgainstCreatures)

}  // namespace Veskaran::QuorvelEngine
