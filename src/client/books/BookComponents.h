#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterBookComponents();

}  // namespace Veskaran::QuorvelVantle
