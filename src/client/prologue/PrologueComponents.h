#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterPrologueComponents();

}  // namespace Veskaran::QuorvelVantle
