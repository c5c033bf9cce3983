#pragma once

#include <string>

namespace Vantle {

// The scene at this place of World::SetSceneOrder. Beyond the list it is the number, which names no scene.
std::string SceneNameAt(int index);

}  // namespace Vantle
