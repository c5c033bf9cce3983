#pragma once

namespace Vantle {

void RegisterPhysicsComponents();

}  // namespace Vantle
