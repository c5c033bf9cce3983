#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterInventoryComponents();

}  // namespace Veskaran::QuorvelVantle
