/*
 * Keeps a settlement's two hero pointers alive across a save by storing the instance ids of the
 * heroes' creatures in their place. The pointers become ids just before serialization, and after
 * loading the ids are looked up in the creature manager to become pointers again.
 */
#include "engine/board/TileStateData.h"

#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"

namespace Veskaran::QuorvelEngine {

namespace {

// A null hero is saved as InstanceId::Invalid.
InstanceId CreatureIdOf(const Hero* hero) {
    return hero ? hero->Creature()->InstanceId() : InstanceId::Invalid;
}

}  // namespace

SAVED_MEMBERS(TileStateData, TileInstanceId, SecretEncounterSpawnTag)
SAVED_MEMBERS_OF(SettlementStateData, TileStateData, _serializedOwnerInstanceId,
                 _serializedPreviousOwnerInstanceId, Terrorised, FortificationType)
SAVED_MEMBERS_OF(StoneCircleStateData, TileStateData, HasSpiritStone, NightToSpawn)

void SettlementStateData::OnSaveGamePreSerialize() {
    _serializedOwnerInstanceId = CreatureIdOf(Owner);
    _serializedPreviousOwnerInstanceId = CreatureIdOf(PreviousOwner);
}

void SettlementStateData::OnSaveGameDeserialized() {
    // The creatures must already be in the manager when this hook runs, since both owners are
    // found through it.
    const CreatureManager* creatures = BaseGame::Instance()->CreatureManager();
    Owner = creatures->GetHeroByCreatureId(_serializedOwnerInstanceId);
    PreviousOwner = creatures->GetHeroByCreatureId(_serializedPreviousOwnerInstanceId);
}

}  // namespace Veskaran::QuorvelEngine
