#include "client/board/BoardComponents.h"

#include "client/board/BoardMarkers.h"
#include "client/board/BoardSky.h"
#include "client/board/DayNightControllers.h"
#include "client/board/ForestTileEffects.h"
#include "client/board/FortificationWalls.h"
#include "client/board/MapController.h"
#include "client/board/MapVisualizer.h"
#include "client/board/PalaceScenery.h"
#include "client/board/PerimeterLine.h"
#include "client/board/RavenFlock.h"
#include "client/board/TileController.h"
#include "client/board/TileFlags.h"
#include "client/board/TileHighlightController.h"
#include "client/board/TileHighlighter.h"
#include "client/board/TileModificationEffect.h"

namespace Veskaran::QuorvelVantle {

void RegisterBoardComponents() {
    Vantle::RegisterComponents<MapController, MapVisualizer, TileLocator, FacesSeat>();
    Vantle::RegisterComponents<TileController, TileFlags, FortificationWalls, TileModificationEffect>();
    Vantle::RegisterComponents<TileHighlighter, TileHighlightController, PerimeterLine>();
    Vantle::RegisterComponents<DayNightLightController, DayNightMaterialColorController,
                               DayNightParticleSystemController>();
    Vantle::RegisterComponents<PalaceScenery, RavenFlock, Raven, BoardSky, ForestTileEffects>();
}

}  // namespace Veskaran::QuorvelVantle
