#pragma once

namespace Vantle {

// The tweeners, and the ways in which curves and gradients are written.
void RegisterTweenComponents();

}  // namespace Vantle
