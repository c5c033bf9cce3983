#pragma once

namespace Vantle {

void RegisterAnimationComponents();

}  // namespace Vantle
