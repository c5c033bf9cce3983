#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterFxComponents();

}  // namespace Veskaran::QuorvelVantle
