#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterVictoryComponents();

}  // namespace Veskaran::QuorvelVantle
