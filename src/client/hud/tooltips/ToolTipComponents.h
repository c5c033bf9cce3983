#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterToolTipComponents();

}  // namespace Veskaran::QuorvelVantle
