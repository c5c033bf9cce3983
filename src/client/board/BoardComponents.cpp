/*
 * Registers the board's component types with the stage in a single call, grouped by what they
 * belong to: the map and its markers, tiles, picking, highlights, day and night, and scenery. The
 * types are template arguments, so each needs its header among the includes.
 */
#include "client/board/BoardMarkers.h"
#include "client/board/BoardSky.h"
#include "client/board/DayNightControllers.h"
#include "client/board/MapController.h"
#include "client/board/MapVisualizer.h"
#include "client/board/PalaceScenery.h"
#include "client/board/RavenFlock.h"
#include "client/board/highlights/PerimeterLine.h"
#include "client/board/highlights/TileHighlightController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/ForestTileEffects.h"
#include "client/board/tiles/FortificationWalls.h"
#include "client/board/tiles/TileController.h"
#include "client/board/tiles/TileFlags.h"
#include "client/board/tiles/TileModificationEffect.h"
#include "client/board/tiles/TilePickColliders.h"

namespace Veskaran::QuorvelVantle {

void RegisterBoardComponents() {
    // TileLocator, FacesSeat and StepsForward share one source file, BoardMarkers.cpp. A new board
    // component joins one of these lists, together with its include if no header here declares it
    // yet.
    Vantle::RegisterComponents<MapController, MapVisualizer, TileLocator, FacesSeat, StepsForward>();
    Vantle::RegisterComponents<TileController, TileFlags, FortificationWalls, TileModificationEffect>();
    Vantle::RegisterComponents<TilePickCollider>();
    Vantle::RegisterComponents<TileHighlighter, TileHighlightController, PerimeterLine>();
    Vantle::RegisterComponents<DayNightLightController, DayNightMaterialColorController,
                               DayNightParticleSystemController>();
    Vantle::RegisterComponents<PalaceScenery, RavenFlock, Raven, BoardSky, ForestTileEffects>();
}

}  // namespace Veskaran::QuorvelVantle
