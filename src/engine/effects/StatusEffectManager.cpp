/*
 * Runs the life of the status effects on one holder: making, listing, counting down and ending
 * them, while the holder's own side keeps the list and is told of the changes. The ways to add
 * from a config differ in the source they build and meet in CreateAndAddEffect, which has the
 * holder's side make the effect before AddEffect offers it to the list. Events that end effects
 * pass a condition to RemoveEffectsIf, which leads to RemoveEffect. Durations take two steps,
 * counting down and then removing what has run out, and the turn and round events choose which
 * counts take part.
 */
#include "engine/effects/StatusEffectManager.h"

#include "engine/board/Tile.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/effects/IStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

StatusEffectManager::StatusEffectManager(IStatusEffectManager* specificManager)
    : _specificManager(specificManager) {
    // The two sides point at each other. The holder's side needs this link before it can call
    // back, as a tile does when a creature enters it.
    _specificManager->SetManager(this);
}

EffectView<StatusEffect> StatusEffectManager::StatusEffects() const {
    return _specificManager->StatusEffects();
}

void StatusEffectManager::Reset() { _specificManager->Reset(); }

// Adding and removing.

StatusEffect* StatusEffectManager::AddEffect(const StatusEffectConfig& config,
                                             const PlayedCardData* playedCardData,
                                             const StatusEffectOptionalData* optionalData) {
    StatusEffectSource source;
    // Without card data the source stays empty, and the effect is made all the same.
    if (playedCardData) source = {playedCardData->Card, playedCardData->SourceBaseCreature};
    return CreateAndAddEffect(config, source, optionalData);
}

StatusEffect* StatusEffectManager::AddEffect(const StatusEffectConfig& config, const LoadoutItem* loadoutItem,
                                             const StatusEffectOptionalData* optionalData) {
    StatusEffectSource source;
    source.LoadoutItem = loadoutItem;
    return CreateAndAddEffect(config, source, optionalData);
}

StatusEffect* StatusEffectManager::AddEffect(const StatusEffectConfig& config,
                                             const StatusEffectOptionalData* optionalData) {
    return CreateAndAddEffect(config, {}, optionalData);
}

StatusEffect* StatusEffectManager::CreateAndAddEffect(const StatusEffectConfig& config,
                                                      const StatusEffectSource& source,
                                                      const StatusEffectOptionalData* optionalData) {
    StatusEffect* effect = _specificManager->CreateEffect(config, source, optionalData);
    AddEffect(effect);
    return effect;
}

// An effect that is active at once is announced as active before it is announced as gained.
void StatusEffectManager::AddEffect(StatusEffect* effect) {
    // Both the list and the holder's side have to agree, and the list is asked first. A refused
    // effect drops its messages, because its behaviours may already have subscribed, and it is
    // neither listed nor announced.
    if (!_specificManager->List().CanAddEffect(effect) || !_specificManager->CanAddEffect(effect)) {
        effect->ClearMessages();
        return;
    }
    // The manager and the list entry come before UpdateActive, so that the effect already belongs
    // to its holder when it works out whether it is active.
    effect->SetManager(this);
    _specificManager->List().AddEffect(effect);
    effect->UpdateActive();
    _specificManager->OnAddEffect(effect);
}

void StatusEffectManager::RemoveEffect(StatusEffect* effect) {
    // The effect leaves the list before the holder's side hears of the loss, so a listener that
    // looks through the list no longer finds it. It is marked as removed before the last
    // UpdateActive, which therefore judges it as a removed effect.
    _specificManager->List().RemoveEffect(effect);
    _specificManager->OnRemoveEffect(effect);
    effect->SetRemoved();
    effect->UpdateActive();
}

void StatusEffectManager::EffectActiveChanged(StatusEffect* effect) {
    _specificManager->OnEffectActiveChanged(effect);
}

void StatusEffectManager::UpdateStatuses() {
    for (StatusEffect* effect : StatusEffects()) effect->UpdateActive();
}

// Changes that the effects make.

bool StatusEffectManager::DoesGrantSimplePersistentEffect(SimplePersistentEffectType type) const {
    return _specificManager->List().FindGrantingEffect(type) != nullptr;
}

bool StatusEffectManager::DoesGrantSimplePersistentEffect(SimplePersistentEffectType type,
                                                          StatusEffect*& grantingEffect) const {
    grantingEffect = _specificManager->List().FindGrantingEffect(type);
    return grantingEffect != nullptr;
}

// Adds up what the effects report with their signs kept, so 1 and 2 give 3. A holder without
// effects gives 0.
int StatusEffectManager::GetTemporaryEnemyPenalty(CreatureStatsType type) const {
    int penalty = 0;
    for (StatusEffect* effect : _specificManager->StatusEffects())
        penalty += effect->GetEnemyStatChange(type);
    return penalty;
}

void StatusEffectManager::ApplyStatChangeTicksToCreature(StatTickPersistentEffectType event,
                                                         BaseCreature* creature, int multiplier) {
    // Nothing happened, or even less: an opponent who lives on has been overkilled by a negative amount.
    if (multiplier < 1) return;
    // Works on a snapshot, since a tick changes a creature's stats and what follows from that may
    // add or remove effects here.
    for (StatusEffect* effect : StatusEffects().Snapshot())
        effect->StatChangeTick(event, creature, multiplier);
}

// Events that end effects.

void StatusEffectManager::RemoveEffectsIf(const std::function<bool(const StatusEffect&)>& shouldRemove) {
    // RemoveEffect changes the list, so the loop needs a snapshot of it. The condition is tested
    // just before each removal, not for all effects beforehand.
    for (StatusEffect* effect : StatusEffects().Snapshot())
        if (shouldRemove(*effect)) RemoveEffect(effect);
}

void StatusEffectManager::UnequipCard(Card* card) {
    RemoveEffectsIf([card](const StatusEffect& effect) {
        // Both parts must hold: an effect from another card stays, and so does one from this card
        // that has no Unequip condition.
        return effect.Card() == card && effect.CheckForExpiryType(StatusEffectExpiryType::Unequip);
    });
}

void StatusEffectManager::ExpireStatus(StatusEffectExpiryType type) {
    RemoveEffectsIf([type](const StatusEffect& effect) { return effect.CheckForExpiryType(type); });
}

void StatusEffectManager::SettlementTerrorised() {
    ExpireStatus(StatusEffectExpiryType::SettlementTerrorized);
}

void StatusEffectManager::OnStealthChanged() { ExpireStatus(StatusEffectExpiryType::BreakStealth); }

void StatusEffectManager::OnEnterTile(Tile* tile) {
    RemoveEffectsIf([tile](const StatusEffect& effect) { return effect.ShouldExpireOnTile(tile->Type()); });
}

void StatusEffectManager::OnCreatureDeath() {
    RemoveEffectsIf([](const StatusEffect& effect) { return effect.ShouldRemoveOnDeath(); });
}

// Only counts down. Nothing is removed here, so the live list will do, and
// CheckExpireStatusDuration has to follow for effects to end.
void StatusEffectManager::UpdateStatusDuration(StatusEffectExpiryType type) {
    for (StatusEffect* effect : StatusEffects()) effect->UpdateDuration(type);
}

void StatusEffectManager::CheckExpireStatusDuration(StatusEffectExpiryType type) {
    RemoveEffectsIf([type](const StatusEffect& effect) { return effect.ShouldExpireDuration(type); });
}

// Counts until the end of a turn go down as the turn starts, so that one given during the turn lasts through
// it.
void StatusEffectManager::OnTurnStart() {
    UpdateStatusDuration(StatusEffectExpiryType::StartOfTurn);
    CheckExpireStatusDuration(StatusEffectExpiryType::StartOfTurn);
    UpdateStatusDuration(StatusEffectExpiryType::EndOfTurn);
    for (StatusEffect* effect : StatusEffects()) effect->ResetPerTurnCardPlay();
}

// Does not count down, because OnTurnStart has already done so for this turn. Counting here as
// well would take two from a count in one turn.
void StatusEffectManager::OnTurnEnd() { CheckExpireStatusDuration(StatusEffectExpiryType::EndOfTurn); }

void StatusEffectManager::OnRoundEnd(PhaseType phase, bool applyGameplayEffects) {
    if (!applyGameplayEffects) return;
    // Dawn counts move only when the phase is Day, while the EndOfRound counts below move in
    // either case. Dawn effects are gone before the round's own counts are touched.
    if (phase == PhaseType::Day) {
        UpdateStatusDuration(StatusEffectExpiryType::Dawn);
        CheckExpireStatusDuration(StatusEffectExpiryType::Dawn);
    }
    UpdateStatusDuration(StatusEffectExpiryType::EndOfRound);
    CheckExpireStatusDuration(StatusEffectExpiryType::EndOfRound);
}

// Saving.

void StatusEffectManager::OnSaveGamePreSerialize() { _specificManager->OnSaveGamePreSerialize(); }

void StatusEffectManager::OnSaveGameDeserialized() {
    // The holder's side restores itself first, because the effects are reached through it. The
    // links back to this manager are then set anew, as the constructor used for loading does not
    // set them.
    _specificManager->OnSaveGameDeserialized();
    _specificManager->SetManager(this);
    for (StatusEffect* effect : StatusEffects()) effect->SetManager(this);
}

SAVED_MEMBERS(StatusEffectManager, _specificManager)

}  // namespace Veskaran::QuorvelEngine
