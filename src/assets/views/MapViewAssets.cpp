/*
 * Lists the saved members of two map records, both built on GameDatabaseAsset.
 */
#include "assets/views/MapViewAssets.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(MapControllerConfig, GameDatabaseAsset, TileControllerPrefab, CollisionMeshSize)
SAVED_MEMBERS_OF(MapModelAsset, GameDatabaseAsset, OuterBoundaryModel, PalaceModel, PalaceWallsModel)

}  // namespace Veskaran::QuorvelEngine
