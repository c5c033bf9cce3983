#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterOverlayComponents();

}  // namespace Veskaran::QuorvelVantle
