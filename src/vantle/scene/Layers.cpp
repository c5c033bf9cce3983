/*
 * Holds the layer names in one list, where a name's position is its layer number.
 */
#include "vantle/scene/Layers.h"

#include <algorithm>

namespace Vantle {
namespace {

std::vector<std::string> layerNames{"Default"};

}  // namespace

void Layers::Define(std::vector<std::string> names) {
    layerNames = std::move(names);
    // A LayerMask has 32 bits, one for each layer, so further names are dropped.
    if (layerNames.size() > 32) layerNames.resize(32);
}

std::optional<int> Layers::FromName(std::string_view name) {
    const auto found = std::ranges::find(layerNames, name);
    return found == layerNames.end() ? std::nullopt : std::optional(int(found - layerNames.begin()));
}

}  // namespace Vantle
