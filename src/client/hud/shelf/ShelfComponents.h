#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterShelfComponents();

}  // namespace Veskaran::QuorvelVantle
