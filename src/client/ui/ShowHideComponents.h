#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterShowHideComponents();

}  // namespace Veskaran::QuorvelVantle
