#pragma once

#include <string>

#include "common/saving/SavedMath.h"
#include "data/GameDatabaseAsset.h"

namespace Veskaran::QuorvelEngine {

// The parts from which the view of the board is built. There is one such record.
class MapControllerConfig : public GameDatabaseAsset {
public:
    std::string TileControllerPrefab;
    Vantle::Vector3 CollisionMeshSize;  // of a tile that has its corners along x

    SAVED_CLASS(MapControllerConfig)
};

// The models around the tiles, in one level of detail.
class MapModelAsset : public GameDatabaseAsset {
public:
    std::string OuterBoundaryModel;
    std::string PalaceModel;
    std::string PalaceWallsModel;

    SAVED_CLASS(MapModelAsset)
};

}  // namespace Veskaran::QuorvelEngine
