#pragma once

namespace Veskaran::QuorvelVantle {

void RegisterMobileComponents();

}  // namespace Veskaran::QuorvelVantle
