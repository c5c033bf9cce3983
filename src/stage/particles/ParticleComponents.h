#pragma once

namespace Vantle {

void RegisterParticleComponents();

}  // namespace Vantle
