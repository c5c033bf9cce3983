#pragma once

#include <optional>

#include "assets/AssetEnums.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "vantle/math/Vector3.h"

namespace Vantle {
class Transform;
}
namespace Veskaran::QuorvelVantle {

// What the audio director asks of the board's views. One active component of the scene answers; while there
// is none, whatever would sound from the board is silent.
class IAudioBoard {
public:
    struct FocusTile {
        QuorvelEngine::Pos MapPos;
        Vantle::Vector3 Position;
        QuorvelEngine::GameAudioTerrainType Terrain;
    };

    // Both are null without a view.
    virtual Vantle::Transform* CreaturePlace(const QuorvelEngine::Creature& creature) const = 0;
    virtual Vantle::Transform* TilePlace(QuorvelEngine::Pos mapPos) const = 0;

    virtual QuorvelEngine::GameDatabaseAssetId MapAssetId() const = 0;
    // The camera's, from -1 to 1.
    virtual float ZoomLevel() const = 0;
    // The tile nearest to where the middle of the main camera's view meets the ground.
    virtual std::optional<FocusTile> TileInFocus() const = 0;

protected:
    ~IAudioBoard() = default;
};

}  // namespace Veskaran::QuorvelVantle
