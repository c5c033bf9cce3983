#pragma once

#include "vantle/core/Device.h"

namespace Vantle {

// Asks the OpenGL context that is current.
Device::GraphicsFacts ReadGraphicsFacts();

}  // namespace Vantle
