#include "client/hud/tooltips/TileToolTipURLController.h"

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/tiles/TileController.h"
#include "common/text/LetterCase.h"
#include "engine/board/Tile.h"

namespace Veskaran::QuorvelVantle {

const TileController* TileToolTipURLController::Find(std::string_view url) const {
    if (!MapController::HasInstance()) return nullptr;
    for (const auto& view : MapController::Instance()->TileControllers())
        if (view && view->Tile() && Common::EqualsIgnoreCase(view->LocalizedDisplayName(), IdOf(url)))
            return view;
    return nullptr;
}

bool TileToolTipURLController::ProcessURL(std::string_view url) {
    const TileController* place = Find(url);
    if (place) UpdateToolTip(place->LocalizedDisplayName(), WayToFind());
    return place;
}

void TileToolTipURLController::OnClick() {
    const std::string_view url = ExtractUrlByHoveredLabel();
    const TileController* place = url.empty() ? nullptr : Find(url);
    if (place && MapCameraController::HasInstance())
        MapCameraController::Instance()->LookAt(place->Tile()->MapPos());
}

}  // namespace Veskaran::QuorvelVantle
