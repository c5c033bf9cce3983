#pragma once

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelEngine {

// Whatever has a place on the board, tiles and creatures alike. The match's creature manager keeps an index
// of what stands where; it hears of every change of place from here.
class Placeable : public Common::SavedObject {
public:
    QuorvelEngine::InstanceId InstanceId() const { return _instanceId; }
    // Whether this is a copy that a computer player plans with. Copies never touch the index.
    bool IsSim() const { return _isSim; }
    Pos MapPos() const { return _mapPos; }
    void SetMapPos(Pos mapPos);

    // The tile at its position.
    Tile* GetTile() const;
    // The King's own tile counts as well.
    bool StandsInPalace() const;

    virtual void OnSaveGamePreSerialize() {}
    virtual void OnSaveGameDeserialized();

protected:
    Placeable() = default;
    Placeable(Pos startPos, QuorvelEngine::InstanceId instanceId, bool isSim);

private:
    QuorvelEngine::InstanceId _instanceId;
    bool _isSim = false;
    Pos _mapPos;

    SAVED_CLASS(Placeable)
};

}  // namespace Veskaran::QuorvelEngine
