#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterEncounterComponents();

}  // namespace Veskaran::QuorvelVantle
