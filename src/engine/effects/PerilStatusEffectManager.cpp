/*
 * Holds the status effects of one peril: it makes them, announces their gain and loss, and carries
 * the link to the peril through a save. Unlike the creature's manager it adds no subscriptions, so
 * the phase start from the base class is its only event.
 */
#include "engine/effects/PerilStatusEffectManager.h"

#include "engine/board/TileManager.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"

namespace Veskaran::QuorvelEngine {

// Any other kind, such as StatTickEffect, is refused with a warning by the list's CanAddEffect.
// The public constructor delegates here, so both ways of construction accept the same kinds.
PerilStatusEffectManager::PerilStatusEffectManager()
    : IStatusEffectManager({PersistentEffectType::SimpleEffect, PersistentEffectType::EnemyPenalty}) {}

PerilStatusEffectManager::PerilStatusEffectManager(Peril* peril) : PerilStatusEffectManager() {
    _peril = peril;
}

StatusEffect* PerilStatusEffectManager::CreateEffect(const StatusEffectConfig& config,
                                                     const StatusEffectSource& source,
                                                     const StatusEffectOptionalData* optionalData) {
    // The effect is created in the game's object store; the list keeps a plain pointer and deletes
    // nothing on removal.
    return BaseGame::Instance()->Objects().New<StatusEffect>(config, source, _peril, optionalData);
}

void PerilStatusEffectManager::OnAddEffect(StatusEffect* effect) {
    Message::GainStatusEffect::Send(_peril, effect, LogTag::Gameplay);
}

void PerilStatusEffectManager::OnRemoveEffect(StatusEffect* effect) {
    Message::LoseStatusEffect::Send(_peril, effect, LogTag::Gameplay);
}

void PerilStatusEffectManager::OnSaveGamePreSerialize() {
    _serializedPerilInstanceId = IdOf(_peril);
    IStatusEffectManager::OnSaveGamePreSerialize();
}

void PerilStatusEffectManager::OnSaveGameDeserialized() {
    // The tile manager must already have its perils, and the lookup comes before the effects run
    // their own loading step.
    _peril = BaseGame::Instance()->TileManager()->GetPerilByInstanceId(_serializedPerilInstanceId);
    IStatusEffectManager::OnSaveGameDeserialized();
}

SAVED_MEMBERS_OF(PerilStatusEffectManager, IStatusEffectManager, _serializedPerilInstanceId)

}  // namespace Veskaran::QuorvelEngine
