#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterMatchComponents();

}  // namespace Veskaran::QuorvelVantle
