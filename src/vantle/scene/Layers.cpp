#include "vantle/scene/Layers.h"

#include <algorithm>

namespace Vantle {
namespace {

std::vector<std::string> LayerNames{"Default"};

}  // namespace

void Layers::Define(std::vector<std::string> names) {
    LayerNames = std::move(names);
    if (LayerNames.size() > 32) LayerNames.resize(32);
}

std::optional<int> Layers::FromName(std::string_view name) {
    const auto found = std::ranges::find(LayerNames, name);
    return found == LayerNames.end() ? std::nullopt : std::optional(int(found - LayerNames.begin()));
}

}  // namespace Vantle
