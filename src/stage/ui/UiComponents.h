#pragma once

namespace Vantle {

// The interface's components, and its steps in each frame.
void RegisterUiComponents();

}  // namespace Vantle
