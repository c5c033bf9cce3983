#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterPlayComponents();

}  // namespace Veskaran::QuorvelVantle
