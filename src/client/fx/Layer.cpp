#include "client/fx/Layer.h"

#include "common/logging/Log.h"

namespace Veskaran::QuorvelVantle::Layer {

int FromName(std::string_view layerName) {
    const std::optional<int> layer = Vantle::Layers::FromName(layerName);
    if (!layer) Log::Error("No layer named '{0}' in TagManager.", layerName);
    return layer.value_or(0);
}

Vantle::LayerMask Mask(std::initializer_list<int> layers) {
    Vantle::LayerMask mask;
    for (const int layer : layers) mask = mask | ToMask(layer);
    return mask;
}

bool IsUILayer(int layer) { return Mask({GameUI, WorldOnlyUI, EncounterUI, OverlayUI}).Has(layer); }

}  // namespace Veskaran::QuorvelVantle::Layer
