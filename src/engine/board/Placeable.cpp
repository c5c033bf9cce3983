/*
 * Carries the identity and place that board objects share, and keeps the creature manager's index
 * in step when one is made, moved or loaded.
 */
#include "engine/board/Placeable.h"

#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/CreatureManager.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(Placeable, _instanceId, _mapPos)

Placeable::Placeable(Pos startPos, QuorvelEngine::InstanceId instanceId, bool isSim)
    : _instanceId(instanceId), _isSim(isSim), _mapPos(startPos) {
    if (!isSim) BaseGame::Instance()->CreatureManager()->AddPlaceableAtPos(this, startPos);
}

void Placeable::SetMapPos(Pos mapPos) {
    if (mapPos == _mapPos) return;
    // The index is told the old position too, so this must come before _mapPos changes.
    if (!_isSim) BaseGame::Instance()->CreatureManager()->UpdatePlaceablePos(this, _mapPos, mapPos);
    _mapPos = mapPos;
}

Tile* Placeable::GetTile() const { return BaseGame::Instance()->TileManager()->GetTile(_mapPos); }

bool Placeable::StandsInPalace() const {
    return BaseGame::Instance()->TileManager()->IsInPalace(_mapPos, true);
}

void Placeable::OnSaveGameDeserialized() {
    // The index entry isn't among the saved members, so loading enters the object anew.
    BaseGame::Instance()->CreatureManager()->AddPlaceableAtPos(this, _mapPos);
}

}  // namespace Veskaran::QuorvelEngine
