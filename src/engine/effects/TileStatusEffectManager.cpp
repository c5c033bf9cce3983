/*
 * Gives a tile its side of the status effects: it makes them for the tile, announces gains and
 * losses, and answers whether the tile is blocked and what entering costs. The shared
 * StatusEffectManager drives it through CreateEffect, OnAddEffect and OnRemoveEffect, and is
 * called back when a creature enters.
 */
#include "engine/effects/TileStatusEffectManager.h"

#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/effects/StatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

TileStatusEffectManager::TileStatusEffectManager()
    : IStatusEffectManager({PersistentEffectType::SimpleEffect, PersistentEffectType::StatTickEffect,
                            PersistentEffectType::TileEntryCost}) {}

TileStatusEffectManager::TileStatusEffectManager(Tile* tile) : TileStatusEffectManager() { _tile = tile; }

StatusEffect* TileStatusEffectManager::CreateEffect(const StatusEffectConfig& config,
                                                    const StatusEffectSource& source,
                                                    const StatusEffectOptionalData* optionalData) {
    return BaseGame::Instance()->Objects().New<StatusEffect>(config, source, _tile, optionalData);
}

void TileStatusEffectManager::OnAddEffect(StatusEffect* effect) {
    Message::GainStatusEffect::Send(_tile, effect, LogTag::Gameplay);
}

void TileStatusEffectManager::OnRemoveEffect(StatusEffect* effect) {
    Message::LoseStatusEffect::Send(_tile, effect);
}

// One effect that grants BlockTile is enough.
bool TileStatusEffectManager::IsTileBlocked() const {
    return List().FindGrantingEffect(SimplePersistentEffectType::BlockTile) != nullptr;
}

// The first cost found is the whole price; costs of several effects are not added up. The creature
// must not be null.
const StatusEffectTileEntryCost* TileStatusEffectManager::GetEntryCost(const BaseCreature* creature) const {
    if (!creature->IsHero()) return nullptr;
    for (StatusEffect* effect : StatusEffects())
        if (const StatusEffectTileEntryCost* cost = effect->GetTileEntryCost()) return cost;
    return nullptr;
}

void TileStatusEffectManager::ApplyEnterStatusEffects(BaseCreature* creature) {
    // A multiplier of 1 ticks each effect once; anything below 1 would be ignored.
    Manager()->ApplyStatChangeTicksToCreature(StatTickPersistentEffectType::EnterTileEffect, creature, 1);
}

void TileStatusEffectManager::OnSaveGamePreSerialize() {
    // The pointer itself is not saved, so the id has to be current before the base class does its
    // part.
    _serializedTileInstanceId = IdOf(_tile);
    IStatusEffectManager::OnSaveGamePreSerialize();
}

void TileStatusEffectManager::OnSaveGameDeserialized() {
    // The tile manager must already have its tiles. The tile is found before the base class goes
    // on, so that it is in place from there.
    _tile = BaseGame::Instance()->TileManager()->GetTileByInstanceId(_serializedTileInstanceId);
    IStatusEffectManager::OnSaveGameDeserialized();
}

SAVED_MEMBERS_OF(TileStatusEffectManager, IStatusEffectManager, _serializedTileInstanceId)

}  // namespace Veskaran::QuorvelEngine
