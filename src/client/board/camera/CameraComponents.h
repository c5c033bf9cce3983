#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterCameraComponents();

}  // namespace Veskaran::QuorvelVantle
